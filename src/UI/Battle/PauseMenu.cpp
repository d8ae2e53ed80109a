#include "UI/Battle/PauseMenu.h"

#include <utility>

#include "UI/Look/HudLayout.h"

namespace Ordovan::UI {

using namespace Engine;

PauseMenu::PauseMenu(const BattleDesk& desk)
    : desk_(desk),
      canvas_(desk.Look.AddCanvas("Pause", Layer::Notices)),
      panel_(desk.Look.AddPanel(canvas_->SafeArea(), Placement::Fill())) {
    canvas_->OnResize = [this] { panel_.SetPlacement(HudLayout::For(desk_.Look, *canvas_).PauseMenu()); };
    canvas_->OnResize();
    panel_.SetFit(false, true);
    // Others don't wait.
    desk.Look.AddPhrase(panel_, Type::Heading, desk.Match.CanPause() ? "gamePaused" : "act_menu")
        .SetAlign(Anchor::Center);
    Element& buttons = desk.Look.Touch ? panel_.Add("Buttons") : panel_;
    if (desk.Look.Touch) {
        // Phones are low, and have other panels everywhere.
        panel_.SetColor(Palette::Solid);
        buttons.SetLayout(GridLayout{.Cell = {185, FingerSize}, .Spacing = {6, 6}, .Columns = 2});
    }
    resume_ = &desk.Look.AddButton(
        buttons, "pause_resume", [this] { desk_.OpenMenu(false); }, ButtonKind::Primary);
    desk.Look.AddButton(buttons, "help_title", [this] { help_.emplace(desk_.Look); });
    desk.Look.AddButton(buttons, "hub_settings", [this] { desk_.OpenSettings(); });
    restart_ = &desk.Look.AddButton(buttons, "training_menu_restart", [this] { AskToRestart(); });
    desk.Look.AddButton(buttons, "hub_leave_match", [this] { AskToLeave(); });
    panel_.SetActive(false);
    canvas_->OnKey = [this](Key key) { return Hear(key); };
}

void PauseMenu::Update() {
    // Who goes back to the battle by gamepad wants it to go on.
    const bool hasGamepad = desk_.IsMenuOpen() && desk_.Look.Ui.GamepadFocused();
    if (std::exchange(hadGamepad_, hasGamepad) && !hasGamepad && desk_.Look.Ui.GamepadInUse()) {
        desk_.OpenMenu(false);
    }
    if (panel_.IsSelfActive() == desk_.IsMenuOpen()) {
        return;
    }
    panel_.SetActive(desk_.IsMenuOpen());
    restart_->SetActive(desk_.CanRestart());
    if (desk_.IsMenuOpen()) {
        desk_.Look.Ui.BringGamepad(*resume_);
    } else {
        desk_.Look.Ui.ReleaseGamepad();
    }
}

bool PauseMenu::Hear(Key key) {
    if (key == Key::O) {
        // The match waits behind them, if it can.
        desk_.OpenMenu(true);
        desk_.OpenSettings();
        return true;
    }
    Input::SelectionState& selection = desk_.Controls.Selection;
    // A gamepad has a button of its own for that.
    if (key == Key::Escape && !desk_.IsMenuOpen() && !selection.IsEmpty() && !desk_.Look.Ui.GamepadInUse()) {
        selection.Clear();
        return true;
    }
    const bool isMeant = key == Key::Escape && desk_.Match.Picture()->Phase == Match::MatchPhase::Running;
    if (isMeant) {
        desk_.OpenMenu(!desk_.IsMenuOpen());
    }
    return isMeant;
}

void PauseMenu::AskToRestart() {
    question_.emplace(desk_.Look, "restart_confirm",
                      std::vector<Question::Answer>{{"training_confirm_no", {}},
                                                    {"training_confirm_yes", [this] { desk_.Restart(); }}});
}

void PauseMenu::AskToLeave() {
    const bool isContest =
        Match::IsContest(desk_.Match.Picture()->Kind) && desk_.Match.Connection() != Match::ConnectionState::Elsewhere;
    question_.emplace(desk_.Look, isContest ? "hub_leave_confirm_forfeit" : "hub_leave_confirm",
                      std::vector<Question::Answer>{{"training_confirm_no", {}},
                                                    {"training_confirm_yes", [this] { desk_.Leave(); }}});
}

}  // namespace Ordovan::UI
