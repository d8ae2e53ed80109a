#pragma once

#include "Bootstrap/WindowlessGame.h"

namespace Ordovan::Bootstrap {

/// The panels of a game's battle once more, on an interface of their own: what they do is seen without all the rest.
///
///     PanelsApart panels(game);
///     panels.Present();       // the newest picture of the match
///     panels.Frame();         // time goes on, and they are drawn where they changed
class PanelsApart {
public:
    explicit PanelsApart(WindowlessGame& game)
        : game_(game),
          icons_(game.Backend),
          look_(WithScreen(), icons_),
          sites_(game.Fight().Match().Map()),
          desk_{.Look = look_,
                .Match = game.Fight().Match(),
                .Sites = sites_,
                .Scene = game.Fight().Scene,
                .Controls = game.Fight().Controls,
                .FirstPerson = game.Fight().FirstPerson,
                .Audio = *game.Game.GetNode().FindAll<Presentation::AudioManager>().front(),
                .Spawning = spawning_,
                .Memory = memory_,
                .IsMenuOpen = [] { return false; },
                .OpenMenu = [](bool) {},
                .CanRestart = [] { return false; },
                .Restart = [] {},
                .OpenSettings = [] {},
                .SaveTrouble = [] { return std::string_view(); },
                .Leave = [] {}},
          panels_(UI::AddBattlePanels(desk_)) {}

    void Present() { Present(game_.Picture()); }
    void Present(const Match::PlayerPicture& picture) {
        for (const auto& panel : panels_) {
            panel->Present(picture);
        }
    }
    void Frame() {
        constexpr double Seconds = 1.0 / 60;
        game_.Scene.Time().UnscaledNow += Seconds;
        Ui.Update(game_.Devices, WindowlessGame::Screen, static_cast<float>(Seconds));
        for (const auto& panel : panels_) {
            panel->Update();
        }
        Ui.Draw();
    }

    Engine::UserInterface Ui;

private:
    Engine::UserInterface& WithScreen() {
        Ui.Update(game_.Devices, WindowlessGame::Screen, 0);
        return Ui;
    }

    WindowlessGame& game_;
    UI::Icons icons_;
    UI::Look look_;
    Match::PlacementPreview sites_;
    UI::SpawnChoice spawning_;
    UI::PanelMemory memory_;
    UI::BattleDesk desk_;
    std::vector<std::unique_ptr<UI::BattlePanel>> panels_;
};

}  // namespace Ordovan::Bootstrap
