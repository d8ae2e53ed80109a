#pragma once

#include <memory>
#include <vector>

#include "Bootstrap/Stage.h"
#include "Presentation/Sound/Battle/BattleSound.h"
#include "UI/Battle/BattlePanels.h"
#include "UI/Look/InterfaceKit.h"

namespace Ordovan::Bootstrap {

/// One match and everything that belongs to it: what shows it, what is heard of it, the controls and the panels. All of
/// it goes with the battle's node.
///
///     Node& node = shell.AddChild("Battle");
///     node.SetActive(false);                                   // until it is built
///     auto& battle = node.Add<Battle>(stage, kit, audio, std::move(match));
///     for (Gradual building = battle.Build(); !building.Advance();) ShowProgress(building.Share());
///     node.SetActive(true);
class Battle final : public Engine::Component {
    std::unique_ptr<Match::PlayedMatch> match_;

public:
    /// The controls act before it, everything that is shown follows it.
    static constexpr int Order = -10;

    using AddPanels = UI::BattlePanelList (*)(const UI::BattleDesk& desk);

    Battle(Engine::Node& node, const Stage& stage, UI::InterfaceKit& kit, Presentation::AudioManager& audio,
           std::unique_ptr<Match::PlayedMatch> match, AddPanels addPanels = UI::AddBattlePanels);

    /// Whether the player is offered to play the same again.
    bool CanRestart = false;
    /// The text on why the player's progress can't be kept; empty when it is.
    std::function<std::string_view()> SaveTrouble = [] { return std::string_view(); };
    /// The settings lie over it: the match waits, as behind its menu.
    std::function<bool()> AreSettingsOpen = [] { return false; };
    /// Not below the result.
    bool ShowsPanels = true;
    Event<> RestartWanted;
    Event<> SettingsWanted;
    /// The player wants to go back to the lobby.
    Event<> LeaveWanted;

    Match::PlayedMatch& Match() const { return *match_; }
    Gradual Build() { return Scene.Build(); }
    /// The panels anew, for fingers.
    void UseTouch(UI::InterfaceKit& kit);
    /// Or closes it. Meanwhile the match stands still if it can; the player can look around and give orders.
    void OpenMenu(bool open) { isMenuOpen_ = open; }
    bool IsMenuOpen() const { return isMenuOpen_; }
    /// It is on, and nobody else plays.
    bool CanWait() const;

    Presentation::BattleScene Scene;
    Input::PlayerControls& Controls;
    Presentation::FpsCameraRig& FirstPerson;

    void Update() override;
    void Destroyed() override;

private:
    void WireControls(Engine::Window* window);
    void RenewPanels();
    /// Hands a new picture to all who show it.
    void Present();
    void LookAtBase();
    /// Also when a phone is turned in the middle of a battle.
    void FitViewToScreen();

    Presentation::PlayerSelection Selected() const;

    UI::Look look_;
    Match::PlacementPreview sites_;
    Presentation::BattleSound& sound_;
    UI::PanelMemory memory_;
    UI::BattleDesk desk_;
    AddPanels addPanels_;
    UI::BattlePanelList panels_;
    std::vector<Subscription> listening_;
    std::shared_ptr<const Match::PlayerPicture> shown_;
    bool isMenuOpen_ = false;
    bool isUpright_ = false;
};

}  // namespace Ordovan::Bootstrap
