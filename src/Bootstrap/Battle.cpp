#include "Bootstrap/Battle.h"

#include <algorithm>
#include <utility>

#include "Engine/Scene/Scene.h"
#include "UI/Language/Language.h"

namespace Ordovan::Bootstrap {

Battle::Battle(Engine::Node& node, const Stage& stage, UI::InterfaceKit& kit, Presentation::AudioManager& audio,
               std::unique_ptr<Match::PlayedMatch> match, AddPanels addPanels)
    : Component(node),
      match_(std::move(match)),
      Scene(
          node, stage.Graphics, match_->Map(), match_->Picture()->Player, [this] { return Selected(); },
          [this] { return Controls.PointedAt(); }),
      Controls(node.AddChild("Controls")
                   .Add<Input::PlayerControls>(stage.Input, stage.Ui,
                                               Input::PlayerBinding{.Player = match_->Picture()->Player,
                                                                    .Match = *match_,
                                                                    .Entities = Scene.Entities,
                                                                    .Camera = Scene.Camera})),
      FirstPerson(node.AddChild("First person").Add<Presentation::FpsCameraRig>(stage.Input, *match_, Scene)),
      look_(kit.LookOf(match_->Picture()->Player.Faction)),
      sites_(match_->Map()),
      sound_(node.AddChild("Sound").Add<Presentation::BattleSound>(audio, *match_->Map(), match_->Picture()->Player)),
      desk_{.Look = look_,
            .Match = *match_,
            .Sites = sites_,
            .Scene = Scene,
            .Controls = Controls,
            .FirstPerson = FirstPerson,
            .Audio = audio,
            .Spawning = kit.Spawning,
            .Memory = memory_,
            .Window = stage.Window,
            .IsMenuOpen = [this] { return isMenuOpen_; },
            .OpenMenu = [this](bool open) { OpenMenu(open); },
            .CanRestart = [this] { return CanRestart; },
            .Restart = [this] { RestartWanted.Raise(); },
            .OpenSettings = [this] { SettingsWanted.Raise(); },
            .SaveTrouble = [this] { return SaveTrouble(); },
            .Leave = [this] { LeaveWanted.Raise(); }},
      addPanels_(addPanels),
      panels_(addPanels(desk_)) {
    WireControls(stage.Window);
    LookAtBase();
}

void Battle::WireControls(Engine::Window* window) {
    if (window) {
        Controls.Selecting.Dpi = window->Dpi();
        FirstPerson.LockPointer = [window](bool locked) { window->SetCursorLocked(locked); };
    }
    Controls.InputSuppressed = [this] { return FirstPerson.HoldsControls(); };
    Controls.LastAlertPosition = [this] {
        return desk_.Now() < memory_.AlertUntil ? std::optional(memory_.Alert) : Scene.LastAlert();
    };
    Controls.Orders.GroundOrderIssued = [this](const Match::WorldPosition& point, bool attack) {
        Scene.Markers.NotifyOrder(point, attack);
    };
    listening_.push_back(
        match_->Answered.Subscribe([this](const Match::CommandAnswer& answer) { sound_.Report(answer); }));
    // Many panels keep names and numbers as they were last written.
    listening_.push_back(UI::LanguageChanged().Subscribe([this] { RenewPanels(); }));
    listening_.push_back(match_->Salvaged.Subscribe([this](double) { sound_.ReportSalvage(); }));
}

void Battle::LookAtBase() {
    const Match::PlayerPicture& picture = *match_->Picture();
    // Allies share a site, and each has their base somewhere around it.
    std::vector<Match::WorldPosition> places;
    for (const auto& entity : *picture.View->Entities) {
        if (entity->Key.Kind == Match::EntityKind::Building && entity->Owner == picture.Player.Owner) {
            places.push_back(entity->Position);
        }
    }
    for (const Match::BaseSite& site : match_->Map()->BaseSites()) {
        if (places.empty() && site.TeamId == picture.Player.Team) {
            places.push_back(site.Position);
        }
    }
    Match::WorldPosition middle;
    for (const Match::WorldPosition& place : places) {
        middle.X += place.X / static_cast<double>(places.size());
        middle.Z += place.Z / static_cast<double>(places.size());
    }
    if (!places.empty()) {
        Scene.Camera.SetTarget(middle);
    }
    if (const Match::TrainingLesson* lesson = match_->Lesson(); lesson && lesson->Anchors()) {
        Scene.Camera.SetTarget(lesson->Anchors()->Squad);
    }
}

void Battle::FitViewToScreen() {
    const Engine::Vector2 screen = look_.Ui.ScreenSize();
    const bool isUpright = screen.y > screen.x;
    // Whoever drives a unit sees through its eyes.
    if (Scene.Camera.IsRunning() && std::exchange(isUpright_, isUpright) != isUpright) {
        // An upright phone would show half of the base.
        constexpr float Farther = 1.6f;
        Scene.Camera.Approach(isUpright ? 1 / Farther : Farther);
    }
}

void Battle::Update() {
    const bool isUnseen = desk_.Window && desk_.Window->IsPaused();
    GetScene().Time().Scale = (isMenuOpen_ || AreSettingsOpen() || isUnseen) && CanWait() ? 0 : 1;
    FitViewToScreen();
    FirstPerson.Rest(look_.Ui.HasModal() || isMenuOpen_);
    match_->Advance(GetScene().Time().Delta);
    Present();
    Controls.Selecting.Reconcile();
    sound_.Select(Selected());
    if (!ShowsPanels) {
        panels_.clear();
    }
    for (const auto& panel : panels_) {
        panel->Update();
    }
}

void Battle::Present() {
    const auto picture = match_->Picture();
    if (picture == shown_) {
        return;
    }
    shown_ = picture;
    Scene.Present(*picture);
    FirstPerson.Present(*picture);
    sound_.Present(*picture);
    for (const auto& panel : panels_) {
        panel->Present(*picture);
    }
}

void Battle::UseTouch(UI::InterfaceKit& kit) {
    panels_.clear();
    kit.UseTouch(look_);
    RenewPanels();
}

void Battle::RenewPanels() {
    panels_.clear();
    panels_ = addPanels_(desk_);
    if (shown_) {
        for (const auto& panel : panels_) {
            panel->Present(*shown_);
        }
    }
}

void Battle::Destroyed() {
    // While all that they work with is still there.
    panels_.clear();
    GetScene().Time().Scale = 1;
}

bool Battle::CanWait() const {
    return !match_->IsOnline() && match_->Picture()->Phase == Match::MatchPhase::Running;
}

Presentation::PlayerSelection Battle::Selected() const {
    const Match::PlayerSeat& player = match_->Picture()->Player;
    return {player.Owner, player.Team, Controls.Selection.SelectedUnits(), Controls.Selection.SelectedBuilding()};
}

}  // namespace Ordovan::Bootstrap
