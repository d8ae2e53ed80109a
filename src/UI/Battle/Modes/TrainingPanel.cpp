#include "UI/Battle/Modes/TrainingPanel.h"

#include <algorithm>
#include <utility>

#include "Base/Text.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

LessonStep StepOf(const Match::TrainingSnapshot& lesson) {
    return static_cast<LessonStep>(lesson.CurrentStep());
}

}  // namespace

TrainingPanel::TrainingPanel(const BattleDesk& desk)
    : desk_(desk),
      lesson_(desk.Match.Lesson()),
      canvas_(desk.Look.AddCanvas("Training", Layer::Lesson)),
      shownStep_(desk.Memory.Step) {
    if (!lesson_) {
        return;
    }
    const Look& look = desk.Look;
    card_ = &look.AddPanel(canvas_->SafeArea(), Placement::Fill());
    card_->SetFit(false, true);
    Element& head = look.AddRow(*card_);
    progress_ = &look.AddLabel(head, Type::Figure);
    progress_->SetColor(look.Accent);
    title_ = &look.AddPhrase(head, Type::Heading, "");
    title_->SetSizeHint({.FlexibleWidth = 1});
    body_ = &look.AddPhrase(*card_, Type::Body, "");
    more_ = &look.AddPhrase(*card_, Type::Caption, "");
    status_ = &look.AddPhrase(*card_, Type::Body, "");
    status_->SetColor(Palette::Warning);
    camera_ = &look.AddPhrase(*card_, Type::Caption, "");
    row_ = &look.AddRow(*card_);
    look.AddButton(*row_, "training_menu_showMe", [this] { pointer_->ShowPlace(); }).Share();
    look.AddButton(*row_, "training_menu_retry", [this] { lesson_->RequestRetry(lesson_->Snapshot().Attempt); })
        .Share();
    if (!look.Touch) {
        // Phones have room for it in the pause menu only.
        look.AddButton(*row_, "training_menu_restart", [this] { AskToRestart(); }).Share();
    }
    canvas_->KeepPlaced([this] {
        card_->SetPlacement(desk_.LayoutOn(*canvas_).Mode(320));
        if (shownStep_) {
            Explain(*shownStep_);
        }
    });
    pointer_.emplace(desk, *lesson_, *canvas_, *card_);
}

void TrainingPanel::AskToRestart() {
    question_.emplace(desk_.Look, "training_confirm_restart",
                      std::vector<Question::Answer>{{"training_confirm_no", {}},
                                                    {"training_confirm_yes", [this] { desk_.Restart(); }}});
}

void TrainingPanel::Update() {
    if (!lesson_) {
        return;
    }
    const Match::TrainingSnapshot lesson = lesson_->Snapshot();
    if (lesson.Completed()) {
        Congratulate();
        return;
    }
    const bool isOn = lesson.Valid && lesson.HasScenario &&
                      // Phones need its place for the menu, and whoever steers a unit needs it to aim.
                      !(desk_.Look.Touch && desk_.IsMenuOpen()) && !desk_.FirstPerson.HoldsControls();
    card_->SetActive(isOn);
    if (!isOn) {
        pointer_->Hide();
        return;
    }
    ReportSelection(lesson);
    ShowStep(lesson);
    ShowStatus(lesson);
    pointer_->Update(*shownStep_);
}

void TrainingPanel::Congratulate() {
    card_->SetActive(true);
    if (std::exchange(isPraised_, true)) {
        return;
    }
    desk_.Audio.PlayCue("YouWin", desk_.Look.Side);
    pointer_->Hide();
    title_->SetKey("training_final_title");
    body_->SetKey("training_final_body");
    title_->SetActive(true);
    for (Element* done : std::initializer_list<Element*>{progress_, more_, status_, camera_, row_}) {
        done->SetActive(false);
    }
}

void TrainingPanel::ReportSelection(const Match::TrainingSnapshot& lesson) {
    const auto& selected = desk_.Controls.Selection.SelectedUnits();
    if (StepOf(lesson) == LessonStep::Select && std::ranges::count(selected, lesson.Scenario.MarkedUnit)) {
        lesson_->ReportSelection(lesson.Attempt, lesson.Scenario.MarkedUnit);
    }
}

void TrainingPanel::ShowStep(const Match::TrainingSnapshot& lesson) {
    const LessonStep step = StepOf(lesson);
    const bool isPad = desk_.Look.Ui.GamepadInUse();
    if (step == shownStep_ && isPad == isForPad_ && lesson.NeedAttack == needsAttack_) {
        return;
    }
    isForPad_ = isPad;
    needsAttack_ = lesson.NeedAttack;
    Explain(step);
    if (step == shownStep_) {
        return;
    }
    if (shownStep_ && step > *shownStep_) {
        desk_.Audio.PlayCue("UiClick");
    }
    shownStep_ = step;
    if (step == LessonStep::Conquer) {
        // Or else the button that selects a soldier would train another.
        desk_.Look.Ui.ReleaseGamepad();
    }
}

void TrainingPanel::Explain(LessonStep step) {
    const std::string number = ToText(static_cast<int>(step));
    const std::string key = "training_step" + number;
    const std::string more = desk_.Look.ForHands(key + "_more");
    progress_->SetText(Text("training_progress", {number}));
    title_->SetKey(key + "_title");
    // Small phones have room for a few words only.
    const bool isShort = desk_.LayoutOn(*canvas_).IsLow();
    const bool isBuilt = step == LessonStep::Harvest && !isShort && !FindRisingBarracks(*desk_.Match.Picture());
    body_->SetKey(isBuilt        ? "training_step4_built"
                  : needsAttack_ ? desk_.Look.ForHands("training_step2_needAttack")
                                 : desk_.Look.ForHands(key + (isShort ? "_short" : "")));
    title_->SetActive(!isShort);
    camera_->SetKey(desk_.Look.ForHands("training_camera"));
    camera_->SetActive(!isShort);
    more_->SetActive(!isShort && HasText(more));
    more_->SetKey(more);
}

void TrainingPanel::ShowStatus(const Match::TrainingSnapshot& lesson) {
    std::string key;
    if (lesson.Retrying) {
        key = "training_retrying";
    } else if (lesson.ResetFailed) {
        key = "training_resetFailed";
    } else if (StepOf(lesson) == LessonStep::Build && FindRisingBarracks(*desk_.Match.Picture())) {
        key = "training_building";
    } else if (StepOf(lesson) == LessonStep::Build && HoldsSomethingElse(desk_)) {
        key = desk_.Look.ForHands("training_step3_other");
    } else if (StepOf(lesson) == LessonStep::Recruit && IsSoldierComing(*desk_.Match.Picture())) {
        key = "training_recruiting";
    }
    status_->SetActive(!key.empty());
    status_->SetKey(key);
}

}  // namespace Ordovan::UI
