#include "UI/Battle/Modes/TrainingPanel.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "Base/Text.h"
#include "UI/Battle/Modes/ClearView.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

/// None in steps that take place in the menus, or anywhere.
std::optional<Match::WorldPosition> BeaconFor(const std::optional<Match::TrainingAnchors>& anchors,
                                              const Match::TrainingSnapshot& lesson) {
    if (!anchors || lesson.Completed()) {
        return std::nullopt;
    }
    switch (lesson.CurrentStep()) {
        case 1:
            return anchors->Squad;
        case 2:
            return anchors->Target;
        case 6:
            return anchors->Outpost;
        default:
            return std::nullopt;
    }
}

}  // namespace

TrainingPanel::TrainingPanel(const BattleDesk& desk)
    : desk_(desk), lesson_(desk.Match.Lesson()), canvas_(desk.Look.AddCanvas("Training", Layer::Lesson)) {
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
    status_ = &look.AddPhrase(*card_, Type::Body, "");
    status_->SetColor(Palette::Warning);
    row_ = &look.AddRow(*card_);
    look.AddButton(*row_, "training_menu_retry", [this] { lesson_->RequestRetry(lesson_->Snapshot().Attempt); })
        .Share();
    if (!look.Touch) {
        // Phones have room for it in the pause menu only.
        look.AddButton(*row_, "training_menu_restart", [this] { AskToRestart(); }).Share();
    }
    canvas_->KeepPlaced([this] { card_->SetPlacement(desk_.LayoutOn(*canvas_).Mode(320)); });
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
    desk_.Scene.Beacon.Show(lesson.CurrentStep() == 4 ? HarvesterOrRefinery() : BeaconFor(lesson_->Anchors(), lesson));
    if (lesson.Completed()) {
        Congratulate();
        return;
    }
    const bool isOn = lesson.Valid && lesson.HasScenario &&
                      // Phones need its place for the menu and for a building, and whoever steers a unit to aim.
                      !(desk_.Look.Touch && desk_.IsMenuOpen()) && !desk_.IsFingerPlacing() &&
                      !desk_.FirstPerson.HoldsControls();
    card_->SetActive(isOn);
    if (isOn) {
        ReportSelection(lesson);
        ShowStep(lesson);
        ShowStatus(lesson);
        LookAtPlaces(lesson);
    }
}

void TrainingPanel::LookAtPlaces(const Match::TrainingSnapshot& lesson) {
    if (desk_.Controls.Tool() || desk_.Look.Ui.IsAtWork()) {
        // What is being placed or pressed stays where it is held.
        atWorkAt_ = desk_.Now();
        return;
    }
    constexpr double ReturnSeconds = 1;
    if (atWorkAt_ && desk_.Now() < *atWorkAt_ + ReturnSeconds) {
        // A calm hand is just coming back.
        return;
    }
    PanelMemory& memory = desk_.Memory;
    if (memory.SeenAttempt != lesson.Attempt.Number && LookAt(PlacesOf(lesson))) {
        memory.SeenAttempt = lesson.Attempt.Number;
    }
    if (const auto barracks = PlaceOf("Barracks"); barracks && !memory.HasSeenBarracks) {
        // The card is back, and might lie over them.
        memory.HasSeenBarracks = LookAt({*barracks});
    }
}

bool TrainingPanel::LookAt(const std::vector<Match::WorldPosition>& places) const {
    if (desk_.Look.Touch && !places.empty() && !std::exchange(desk_.Memory.IsFolded, true)) {
        // The menu makes room first.
        return false;
    }
    // From farther away, a finger couldn't tell one soldier from the next.
    const bool mayRecede = !desk_.Look.Touch || lesson_->Snapshot().CurrentStep() > 1;
    return ClearView(desk_, *canvas_).Bring(places, mayRecede);
}

std::vector<Match::WorldPosition> TrainingPanel::PlacesOf(const Match::TrainingSnapshot& lesson) const {
    const Match::TrainingAnchors& anchors = *lesson_->Anchors();
    switch (lesson.CurrentStep()) {
        case 1:
            return {anchors.Squad, anchors.Target};
        case 2:
            return {anchors.Target, NearestSoldier(anchors.Target)};
        case 3:
            return {desk_.Controls.Selecting.HomePosition().value_or(anchors.Squad)};
        case 4:
            return {PlaceOf("Refinery").value_or(anchors.Squad), HarvestingGround().value_or(anchors.Squad)};
        case 6:
            return {anchors.Outpost, NearestSoldier(anchors.Outpost)};
        default:
            return {};
    }
}

std::optional<Match::WorldPosition> TrainingPanel::PlaceOf(Name building) const {
    const std::vector<Match::BuildingSnapshot>& buildings = *desk_.Match.Picture()->Buildings;
    const auto own = std::ranges::find(buildings, building, &Match::BuildingSnapshot::DefinitionId);
    return own == buildings.end() ? std::nullopt : std::optional(own->Footprint.Centre(desk_.Match.Map()->GridSize()));
}

Match::WorldPosition TrainingPanel::NearestSoldier(const Match::WorldPosition& goal) const {
    const auto own = desk_.Controls.Selecting.OwnUnits();
    auto soldiers = own | std::views::values | std::views::filter([](const Input::VisibleEntity* unit) {
                        return UnitDefinitions::Get(unit->DefinitionId).Category == UnitCategory::Infantry;
                    });
    const auto nearest = std::ranges::min_element(soldiers, {}, [&](const Input::VisibleEntity* soldier) {
        return Match::GroundDistance(soldier->Position, goal);
    });
    return nearest == soldiers.end() ? goal : (*nearest)->Position;
}

std::optional<Match::WorldPosition> TrainingPanel::HarvesterOrRefinery() const {
    const std::vector<Input::VisibleEntity>& entities = desk_.Scene.Entities.GetVisibleEntities();
    const auto own = std::ranges::find_if(entities, [this](const Input::VisibleEntity& entity) {
        const bool isMeant = entity.DefinitionId == "Harvester" && desk_.Controls.Selecting.IsOwn(entity);
        const auto pixel = isMeant ? desk_.Scene.Camera.TryWorldToScreen(entity.Position) : std::nullopt;
        return pixel && desk_.Look.Ui.SafeArea().Contains(*pixel) && !desk_.Look.Ui.IsOverInterface(*pixel);
    });
    return own == entities.end() ? PlaceOf("Refinery") : own->Position;
}

std::optional<Match::WorldPosition> TrainingPanel::HarvestingGround() const {
    const Match::PlayerPicture& picture = *desk_.Match.Picture();
    for (const Match::HarvesterSnapshot& harvester : *picture.Harvesters) {
        if (const auto& cell = harvester.TargetCell) {
            return Match::CellRectangle{cell->X, cell->Z, 1, 1}.Centre(desk_.Match.Map()->GridSize());
        }
        if (const auto unit = picture.View->Find(harvester.Key)) {
            return unit->Position;
        }
    }
    return PlaceOf("Refinery");
}

void TrainingPanel::Congratulate() {
    card_->SetActive(true);
    if (std::exchange(isPraised_, true)) {
        return;
    }
    desk_.Audio.PlayCue("YouWin", desk_.Look.Side);
    title_->SetKey("training_final_title");
    body_->SetKey("training_final_body");
    for (Element* done : std::initializer_list<Element*>{progress_, status_, row_}) {
        done->SetActive(false);
    }
}

void TrainingPanel::ReportSelection(const Match::TrainingSnapshot& lesson) {
    const auto& selected = desk_.Controls.Selection.SelectedUnits();
    if (lesson.CurrentStep() == 1 && std::ranges::count(selected, lesson.Scenario.MarkedUnit)) {
        lesson_->ReportSelection(lesson.Attempt, lesson.Scenario.MarkedUnit);
    }
}

void TrainingPanel::ShowStep(const Match::TrainingSnapshot& lesson) {
    const std::string number = ToText(lesson.CurrentStep());
    const std::string key = "training_step" + number;
    progress_->SetText(Text("training_progress", {number}));
    title_->SetKey(key + "_title");
    body_->SetKey(desk_.Look.ForHands(lesson.NeedAttack ? key + "_needAttack" : key));
}

void TrainingPanel::ShowStatus(const Match::TrainingSnapshot& lesson) {
    status_->SetActive(lesson.Retrying || lesson.ResetFailed);
    status_->SetKey(lesson.Retrying ? "training_retrying" : "training_resetFailed");
}

}  // namespace Ordovan::UI
