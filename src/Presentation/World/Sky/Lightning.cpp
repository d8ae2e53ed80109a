/*
 * Draws one bolt at a time with a light near its foot, and times flashes of the whole sky. Strike
 * shapes the bolt and restarts its clock; Advance ages bolt and sky on separate clocks, through
 * the same curve of brightness. Its result is the sky's share alone, while the bolt's goes
 * straight to the line and the light.
 */
#include "Presentation/World/Sky/Lightning.h"

#include "Engine/Scene/Scene.h"
#include "Presentation/World/Sky/Weather.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr float FlashSeconds = 0.45f;
constexpr float BoltHeight = 70;
constexpr int BoltCorners = 14;
constexpr float GlareIntensity = 60;

/// Two strokes, each dying away.
float BrightnessAfter(float seconds) {
    // It starts at 1, sinks to 0.2 by 0.16 seconds, jumps to 0.7 and reaches 0 at FlashSeconds.
    constexpr float SecondStroke = 0.16f;
    if (seconds >= FlashSeconds) {
        return 0;
    }
    return seconds < SecondStroke ? 1 - 0.8f * seconds / SecondStroke
                                  : 0.7f * (FlashSeconds - seconds) / (FlashSeconds - SecondStroke);
}

}  // namespace

// The sky's clock starts at the end of a flash, so that a new sky is dark.
Lightning::Lightning(Node& node)
    : glow_("Lightning", MaterialRole::Unlit),
      bolt_(node.AddChild("Bolt").Add<LineRenderer>(LineSettings{.StartWidth = 1.1f, .EndWidth = 0.4f})),
      glare_(node.AddChild("Glare").Add<Light>(LightKind::Point)),
      sinceFlicker_(FlashSeconds) {
    glow_.SetBlend(BlendMode::Additive);
    glow_.Queue = RenderQueue::Transparent + 60;
    // Beyond white, so that it blooms.
    glow_.BaseColor = {2.2f, 2.4f, 3.4f};
    bolt_.Surface = glow_;
    glare_.Tint = {0.7f, 0.8f, 1};
    glare_.Range = 45;
    bolt_.SetEnabled(false);
    glare_.SetEnabled(false);
}

void Lightning::Strike(const Vector3& at) {
    const auto aside = [&] { return static_cast<float>(random_.Fraction() * 2 - 1); };
    bolt_.Points.clear();
    Vector3 corner = at + Vector3(12 * aside(), BoltHeight, 12 * aside());
    for (int left = BoltCorners; left > 0; --left) {
        bolt_.Points.push_back(corner);
        // It staggers, but it gets there.
        corner += (at - corner) / static_cast<float>(left);
        // The last step covers all that is left and must not be pushed aside, or the bolt would
        // miss. Sidesteps are level, so each step comes down 5 units.
        if (left > 1) {
            corner += Vector3(2.6f * aside(), 0, 2.6f * aside());
        }
    }
    bolt_.Points.push_back(at);
    bolt_.SetEnabled(true);
    glare_.GetNode().SetLocalPosition(at + Vector3(0, 5, 0));
    glare_.SetEnabled(true);
    sinceBolt_ = 0;
}

float Lightning::Advance(float seconds, bool flickers) {
    if (bolt_.IsEnabled()) {
        sinceBolt_ += seconds;
        const float brightness = BrightnessAfter(sinceBolt_);
        bolt_.Tint = Color{}.WithAlpha(brightness);
        glare_.Intensity = GlareIntensity * brightness;
        bolt_.SetEnabled(brightness > 0);
        glare_.SetEnabled(brightness > 0);
    }
    sinceFlicker_ += seconds;
    // It also runs while nothing flickers: lightning that returns after a long calm flashes at
    // once, and then every 45 to 75 seconds.
    untilFlicker_ -= seconds;
    if (flickers && untilFlicker_ <= 0) {
        sinceFlicker_ = 0;
        untilFlicker_ = 45 + 30 * static_cast<float>(random_.Fraction());
        ++bolt_.GetScene().Shared<Weather>().Flashes;
    }
    return BrightnessAfter(sinceFlicker_);
}

}  // namespace Ordovan::Presentation
