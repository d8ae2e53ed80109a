#pragma once

// The panels of a battle. One is built with the match and gone with it; BattlePanels.cpp lists them all.
//
//     class CreditsPanel final : public BattlePanel {
//     public:
//         explicit CreditsPanel(const BattleDesk& desk)
//             : canvas_(desk.Look.AddCanvas("Credits", Layer::Hud)),
//               credits_(desk.Look.AddLabel(canvas_->SafeArea(), Type::Figure)) {}
//         void Present(const Match::PlayerPicture& picture) override {
//             credits_.SetText(CreditsText(picture.Economy.Credits));
//         }
//
//     private:
//         OwnedCanvas canvas_;
//         Engine::Label& credits_;
//     };

#include <deque>
#include <functional>

#include "Engine/Scene/Scene.h"
#include "Input/PlayerControls.h"
#include "Match/Economy/PlacementPreview.h"
#include "Match/PlayedMatch.h"
#include "Presentation/BattleScene.h"
#include "Presentation/FirstPerson/FpsCameraRig.h"
#include "Presentation/Sound/AudioManager.h"
#include "UI/Battle/Base/Offers.h"
#include "UI/Look/HudLayout.h"
#include "UI/Look/InterfaceKit.h"

namespace Ordovan::Engine {
class Window;
}

namespace Ordovan::UI {

/// What panels still know when they are made anew in the middle of a match, as for another language.
struct PanelMemory {
    /// Of the sidebar.
    Menu OpenMenu = Menu::Buildings;
    /// A lesson folds it as well.
    bool IsFolded = false;
    /// The player wants to see more than the battle.
    bool ShowsHud = true;
    struct Earnings {
        double Time;
        double SoFar;
    };
    /// What the player had earned in each second of the last minute.
    std::deque<Earnings> Earned;
    /// Of a sandbox.
    bool ShowsTools = false;
    /// The attempt of a lesson whose places the view has been turned to.
    std::int64_t SeenAttempt = 0;
    /// It has been turned to the barracks that the lesson asked for, too.
    bool HasSeenBarracks = false;
    /// Where the last alarm leads, and until when Space does the same.
    Match::WorldPosition Alert{};
    double AlertUntil = 0;
};

/// What lies before the panels. All of it outlives them.
struct BattleDesk {
    const UI::Look& Look;
    Match::PlayedMatch& Match;
    /// Where the player may build, as far as they know.
    Match::PlacementPreview& Sites;
    Presentation::BattleScene& Scene;
    /// Selection, orders and the keys of the battlefield.
    Input::PlayerControls& Controls;
    /// Steers a unit from within.
    Presentation::FpsCameraRig& FirstPerson;
    Presentation::AudioManager& Audio;
    SpawnChoice& Spawning;
    PanelMemory& Memory;
    /// Null in a test.
    Engine::Window* Window = nullptr;

    // What only the application can do
    std::function<bool()> IsMenuOpen;
    /// Or closes it. A match that can pause stands still meanwhile.
    std::function<void(bool open)> OpenMenu;
    /// Only where the match was made here.
    std::function<bool()> CanRestart;
    /// The same again, on the same map.
    std::function<void()> Restart;
    std::function<void()> OpenSettings;
    /// The text on why the player's progress can't be kept; empty when it is.
    std::function<std::string_view()> SaveTrouble;
    /// Back to the lobby. A match that is not over yet is lost.
    std::function<void()> Leave;

    /// Where the panels of this match go.
    HudLayout LayoutOn(Engine::Canvas& canvas) const {
        HudLayout layout(canvas.SafeArea().Size(), Look.Touch);
        const bool hasLine = Match.Sandbox() || Match.Picture()->RemainingSeconds;
        layout.Shown = Match.Lesson() ? HudLayout::ModePanel::Lesson
                       : hasLine      ? HudLayout::ModePanel::Line
                                      : HudLayout::ModePanel::None;
        return layout;
    }
    /// A finger places or aims something. Panels that it doesn't need then make room, so that the whole place is seen.
    bool IsFingerPlacing() const { return Look.Touch && Controls.Tool(); }
    // A sandbox holds only so many of each, whoever owns them.
    bool HasRoomForUnits() const {
        return !Match.Sandbox() || Match.Sandbox()->UnitCount() < ModeDefinitions::Sandbox.UnitLimit;
    }
    bool HasRoomForBuildings() const {
        return !Match.Sandbox() || Match.Sandbox()->BuildingCount() < ModeDefinitions::Sandbox.BuildingLimit;
    }
    /// Seconds on the clock that never pauses.
    double Now() const { return Scene.Camera.GetScene().Time().UnscaledNow; }
};

class BattlePanel {
public:
    BattlePanel() = default;
    BattlePanel(const BattlePanel&) = delete;
    BattlePanel& operator=(const BattlePanel&) = delete;
    virtual ~BattlePanel() = default;

    /// Each new picture of the match, once. What did not change in it is the same object as before.
    virtual void Present(const Match::PlayerPicture&) {}
    /// Each frame, for what moves or follows the hands of the player.
    virtual void Update() {}
};

}  // namespace Ordovan::UI
