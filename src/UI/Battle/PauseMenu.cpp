#include "UI/Battle/PauseMenu.h"

#include <algorithm>
#include <utility>

#include "Engine/System/Window.h"
#include "Match/Entities/McvConfig.h"
#include "Match/Progress/OnlineRewardRules.h"
#include "UI/Look/HudLayout.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

/// Whether the match is lost for who leaves it now. Whoever is beaten while their team fights on shares its result.
bool IsLostByLeaving(const Match::PlayerPicture& picture) {
    return Match::IsContest(picture.Kind) &&
           picture.ElapsedSeconds >= Match::OnlineRewardRules::LeastSecondsOfForfeit &&
           std::ranges::any_of(*picture.View->Entities, [&](const auto& entity) {
               return entity->Owner == picture.Player.Owner && Match::McvConfig::IsYardOrMcv(entity->DefinitionId);
           });
}

}  // namespace

PauseMenu::PauseMenu(const BattleDesk& desk)
    : desk_(desk),
      canvas_(desk.Look.AddCanvas("Pause", Layer::Notices)),
      ground_(canvas_->Add("Ground", Placement::Fill())),
      panel_(desk.Look.AddPanel(canvas_->SafeArea(), Placement::Fill())),
      // Others don't wait.
      title_(desk.Look.AddPhrase(panel_, Type::Heading, desk.Match.IsOnline() ? "act_menu" : "gamePaused")) {
    title_.SetAlign(Anchor::Center);
    Element& buttons = desk.Look.Touch ? panel_.Add("Buttons") : panel_;
    if (desk.Look.Touch) {
        // Phones have other panels everywhere.
        panel_.SetColor(Palette::Solid);
    }
    resume_ = &desk.Look.AddButton(
        buttons, "pause_resume", [this] { desk_.OpenMenu(false); }, ButtonKind::Primary);
    desk.Look.AddButton(buttons, "help_title", [this] { help_.emplace(desk_.Look); });
    desk.Look.AddButton(buttons, "hub_settings", [this] { desk_.OpenSettings(); });
    if (desk.Look.Touch && desk.Window && desk.Window->CanFullscreen()) {
        desk.Look.AddButton(buttons, "settings_fullscreen",
                            [this] { desk_.Window->SetFullscreen(!desk_.Window->IsFullscreen()); });
    }
    restart_ = &desk.Look.AddButton(buttons, "training_menu_restart", [this] { AskToRestart(); });
    desk.Look.AddButton(buttons, "hub_leave_match", [this] { AskToLeave(); });
    ground_.SetPointerTarget(true);
    ground_.SetActive(false);
    panel_.SetActive(false);
    canvas_->KeepPlaced([this, &buttons] { Place(buttons); });
    canvas_->OnKey = [this](Key key) { return Hear(key); };
}

void PauseMenu::Place(Element& buttons) {
    const HudLayout layout = desk_.LayoutOn(*canvas_);
    const Placement place = layout.PauseMenu();
    panel_.SetPlacement(place);
    panel_.SetFit(false, true);
    if (desk_.Look.Touch) {
        // Phones are low, unless they are held upright.
        const int columns = layout.IsUpright() ? 2 : 3;
        constexpr float Gap = 6;
        const Padding margin = std::get<StackLayout>(panel_.GetLayout()).Padding;
        const float room = place.Size.x - margin.Left - margin.Right + Gap;
        buttons.SetLayout(GridLayout{.Cell = {room / static_cast<float>(columns) - Gap, FingerSize},
                                     .Spacing = Vector2(Gap),
                                     .Columns = columns});
        // The smallest phones have room for the buttons only.
        title_.SetActive(true);
        title_.SetActive(panel_.PreferredHeight(place.Size.x) <= layout.Size.y / 2 + place.Position.y);
    }
}

void PauseMenu::Update() {
    // Who goes back to the battle by gamepad wants it to go on.
    const bool hasGamepad = desk_.IsMenuOpen() && desk_.Look.Ui.HoldsGamepad();
    if (std::exchange(hadGamepad_, hasGamepad) && !hasGamepad && desk_.Look.Ui.GamepadInUse()) {
        desk_.OpenMenu(false);
    }
    ground_.SetActive(desk_.IsMenuOpen() && desk_.IsFingerPlacing());
    if (panel_.IsSelfActive() == desk_.IsMenuOpen()) {
        return;
    }
    panel_.SetActive(desk_.IsMenuOpen());
    restart_->SetActive(desk_.CanRestart());
    if (desk_.IsMenuOpen()) {
        desk_.Look.Ui.BringGamepad(*resume_);
        // It may leave in the next frame.
        hadGamepad_ = desk_.Look.Ui.HoldsGamepad();
    } else {
        desk_.Look.Ui.ReleaseGamepad();
    }
}

bool PauseMenu::Hear(Key key) {
    // A gamepad has a button of its own for that.
    if (key == Key::Escape && !desk_.Look.Ui.GamepadInUse() && desk_.Controls.LetGo()) {
        return true;
    }
    const bool isMeant = key == Key::Escape && desk_.Match.Picture()->Phase == Match::MatchPhase::Running;
    if (isMeant) {
        desk_.OpenMenu(!desk_.IsMenuOpen());
    }
    return isMeant;
}

void PauseMenu::AskToRestart() {
    question_.emplace(desk_.Look, desk_.Match.Lesson() ? "training_confirm_restart" : "restart_confirm",
                      std::vector<Question::Answer>{{"training_confirm_no", {}},
                                                    {"training_confirm_yes", [this] { desk_.Restart(); }}});
}

void PauseMenu::AskToLeave() {
    const bool isLost =
        IsLostByLeaving(*desk_.Match.Picture()) && desk_.Match.Connection() != Match::ConnectionState::Elsewhere;
    question_.emplace(desk_.Look,
                      desk_.Match.Lesson() ? "training_confirm_exit"
                      : isLost             ? "hub_leave_confirm_forfeit"
                                           : "hub_leave_confirm",
                      std::vector<Question::Answer>{{"training_confirm_no", {}},
                                                    {"training_confirm_yes", [this] { desk_.Leave(); }}});
}

}  // namespace Ordovan::UI
