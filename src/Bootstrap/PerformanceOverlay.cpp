#include "Bootstrap/PerformanceOverlay.h"

#include <algorithm>
#include <cmath>

#include "Base/Enums.h"
#include "Base/Text.h"
#include "Engine/Scene/Scene.h"
#include "Engine/System/Window.h"

namespace Ordovan::Bootstrap {

using namespace Engine;

namespace {

constexpr const char* StoredName = "ov.perfOverlay";
constexpr double WindowSeconds = 0.5;
/// The screen's height at which the box has its own size.
constexpr float PlainHeight = 810;
constexpr Rectangle Box{0, 60, 280, 60};
constexpr float Margin = 10;
constexpr TextStyle Letters{.Size = 11, .Color = {0.92f, 0.92f, 0.92f}, .Align = Anchor::TopLeft};

}  // namespace

PerformanceOverlay::PerformanceOverlay(Node& node, const Stage& stage, std::function<void()> changed)
    : Component(node),
      stage_(stage),
      changed_(std::move(changed)),
      shown_(stage.ShowsPerformance || stage.Graphics.Stored.GetInt(StoredName, 0) == 1) {
    Tell();
}

void PerformanceOverlay::Toggle() {
    shown_ = !shown_;
    stage_.Graphics.Stored.SetInt(StoredName, shown_);
    changed_();
    Reset();
    Tell();
}

void PerformanceOverlay::Update() {
    if (stage_.Input.Keyboard.WentDown(Key::F9)) {
        Toggle();
    }
    if (!shown_) {
        return;
    }
    const double frame = GetScene().Time().UnscaledDelta;
    ++frames_;
    seconds_ += frame;
    longest_ = std::max(longest_, frame);
    if (seconds_ >= WindowSeconds) {
        Tell();
    }
}

void PerformanceOverlay::Tell() {
    constexpr EnumTable<RenderQuality, std::string_view> Tiers{{"Low", "Medium", "High"}};
    const double rate = seconds_ > 0 ? frames_ / seconds_ : 0;
    const double average = frames_ > 0 ? seconds_ / frames_ : 0;
    const Vector2 screen = stage_.Ui.ScreenSize();
    text_ = FormatText("FPS {0}  avg {1} ms  worst {2} ms\nTier {3}  scale {4}\nScreen {5}x{6}  DPR {7}",
                       {ToText(rate, 1), ToText(average * 1000, 1), ToText(longest_ * 1000, 1),
                        Tiers[Presentation::CurrentTier(GetScene())], ToText(stage_.Graphics.Settings.Scale, 2),
                        ToText(std::lround(screen.x)), ToText(std::lround(screen.y)),
                        ToText(stage_.Window ? stage_.Window->PixelScale() : 1, 1)});
    Reset();
}

void PerformanceOverlay::Reset() {
    frames_ = 0;
    seconds_ = longest_ = 0;
}

void PerformanceOverlay::DrawOverlay() {
    if (!shown_) {
        return;
    }
    ImmediateLayer& gui = stage_.Ui.Immediate();
    const Vector2 screen = stage_.Ui.ScreenSize();
    const float scale = std::max(1.0f, screen.y / PlainHeight);
    const auto scaled = gui.Scale(Vector2(scale));
    Rectangle box = Box;
    box.X = std::max(0.0f, screen.x / scale - box.Width - Margin);
    gui.Box(box, {0, 0, 0, 0.72f});
    gui.Label({box.X + 8, box.Y + 5, box.Width - 16, box.Height - 10}, text_, Letters);
}

}  // namespace Ordovan::Bootstrap
