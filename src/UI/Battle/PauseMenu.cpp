#include "UI/Battle/PauseMenu.h"

namespace Ordovan::UI {

using namespace Engine;

PauseMenu::PauseMenu(const BattleDesk& desk)
    : desk_(desk),
      canvas_(desk.Look.AddCanvas("Pause", Layer::Notices)),
      panel_(desk.Look.AddPanel(canvas_->SafeArea(), Placement::At(Anchor::Top, {0, -192}, {230, 0}))) {
    desk.Look.AddPhrase(panel_, Type::Heading, "gamePaused").SetAlign(Anchor::Center);
    desk.Look.AddButton(
        panel_, "pause_resume", [this] { desk_.SetPaused(false); }, ButtonKind::Primary);
    desk.Look.AddButton(panel_, "help_title", [this] { help_.emplace(desk_.Look); });
    desk.Look.AddButton(panel_, "hub_settings", [this] { desk_.OpenSettings(); });
    desk.Look.AddButton(panel_, "hub_leave_match", [this] { AskToLeave(); });
    panel_.SetActive(false);
    canvas_->OnKey = [this](Key key) { return Hear(key); };
}

bool PauseMenu::Hear(Key key) {
    Input::SelectionState& selection = desk_.Controls.Selection;
    if (key == Key::Escape && !desk_.IsPaused() && !selection.IsEmpty()) {
        selection.Clear();
        return true;
    }
    const bool isMeant = key == Key::Escape && desk_.Match.Picture()->Phase == Core::MatchPhase::Running;
    if (isMeant) {
        desk_.SetPaused(!desk_.IsPaused());
    }
    return isMeant;
}

void PauseMenu::AskToLeave() {
    const bool isContest = Core::IsContest(desk_.Match.Picture()->Kind);
    question_.emplace(desk_.Look, isContest ? "hub_leave_confirm_forfeit" : "hub_leave_confirm",
                      std::vector<Question::Answer>{{"training_confirm_no", {}},
                                                    {"training_confirm_yes", [this] { desk_.Leave(); }}});
}

}  // namespace Ordovan::UI
