#pragma once

#include "Presentation/Camera/CameraShake.h"
#include "Presentation/Quality/RenderQualityController.h"
#include "Presentation/Sound/AudioManager.h"
#include "UI/Look/Pieces/ChoiceRow.h"
#include "UI/Look/Pieces/Window.h"
#include "UI/Look/ScreenEdges.h"
#include "UI/Look/UiScale.h"
#include "UI/Screens/Website.h"

namespace Ordovan::Engine {
class Window;
}

namespace Ordovan::UI {

/// What the settings change. All of it outlives them.
struct SettingsDesk {
    Presentation::RenderQualityController& Quality;
    UiScale& Scale;
    ScreenEdges& Edges;
    Presentation::AudioManager& Audio;
    /// Null in a test.
    Engine::Window* Window = nullptr;
    /// A browser decides that for a page.
    bool ChoosesSize = false;
    /// For choices that nothing else looks after.
    Engine::StoredSettings& Stored;
    UI::Website Website;
    /// Whether a match stands still behind them.
    std::function<bool()> IsPausing = [] { return false; };
    /// After each change, which counts at once: the moment to keep it.
    std::function<void()> Changed;
};

/// Picture, interface, language, sound and credits, over the lobby or a battle. Escape closes them, and so does O,
/// which opens them.
///
///     settings.emplace(look, desk);
///     settings->Open();
class SettingsWindow {
public:
    /// Whether the player wants to tell servers how the game runs is stored under this name.
    static constexpr std::string_view ReportsKey = "ov.telemetry";

    SettingsWindow(const Look& look, const SettingsDesk& desk);
    SettingsWindow(const SettingsWindow&) = delete;

    void Open();
    bool IsOpen() const { return window_.IsOpen(); }
    /// Each frame: the player may also pull at the game's window, and music goes on by itself.
    void Update();

private:
    /// A caption, and room for its control beside it, or below it on narrow screens.
    Engine::Element& AddLine(std::string_view key);
    /// A phone may be turned while they are open.
    void Arrange();
    void AddPicture();
    void AddDisplay(Engine::Window& display);
    /// A value that two buttons change.
    struct Steps {
        PushButton* Down = nullptr;
        Engine::Label* Value = nullptr;
        PushButton* Up = nullptr;
    };
    Steps AddSteps(Engine::Element& row, std::pair<Glyph, std::string_view> down, std::pair<Glyph, std::string_view> up,
                   const std::function<void(int)>& step);
    void AddInterface();
    void AddVolumes();
    /// Silence for a moment; the volume stays as it was.
    void AddMute(Engine::Element& row, AudioGroup group);
    void AddMusic();
    void AddReports();
    /// Buttons that lead to the web.
    void AddPages();
    void ChangeScale(int steps);
    void ShowValues();

    const Look& look_;
    SettingsDesk desk_;
    Window window_;
    Window credits_;
    struct Line {
        Engine::Element& Whole;
        Phrase& Caption;
    };
    std::vector<Line> lines_;
    /// How the lines are arranged now.
    std::optional<bool> isNarrow_;
    ChoiceRow* mode_ = nullptr;
    Engine::Label* size_ = nullptr;
    Steps scale_;
    /// Only on touchscreens.
    Steps edges_;
    std::vector<std::pair<AudioGroup, Engine::Label*>> levels_;
    Engine::Label* piece_ = nullptr;
    PushButton* playing_ = nullptr;
    /// Of all music.
    std::string titles_;
    Engine::Label* musicCredits_ = nullptr;
};

}  // namespace Ordovan::UI
