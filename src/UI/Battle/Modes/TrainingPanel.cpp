#include "UI/Battle/Modes/TrainingPanel.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Base/Text.h"
#include "Definitions/BuildingDefinitions.h"
#include "Match/Map/FindAround.h"
#include "UI/Battle/Base/Offers.h"
#include "UI/Look/HudLayout.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

// The steps, by what they are about.
constexpr int Select = 1;
constexpr int Attack = 2;
constexpr int Build = 3;
constexpr int Harvest = 4;
constexpr int Recruit = 5;
constexpr int Conquer = 6;

constexpr std::string_view Barracks = "Barracks";
constexpr std::string_view Soldier = "Minigunner";
/// What needs no hands must be read before the next step begins.
constexpr double ReadingSeconds = 10;
/// In cells, around the construction yard.
constexpr int SiteReach = 12;
constexpr float ArrowSize = 44;
constexpr float RingSize = 36;
/// Kept free around the arrow, so that it is seen in full.
constexpr float ArrowMargin = 60;
/// What is closer than this fits into one picture.
constexpr double OnePicture = 90;

/// The menu in which the step's card is.
std::string_view TabFor(const Match::TrainingSnapshot& lesson) {
    return TabOf(lesson.CurrentStep() == Build ? Menu::Buildings : Menu::Infantry);
}

}  // namespace

TrainingPanel::TrainingPanel(const BattleDesk& desk)
    : desk_(desk), lesson_(desk.Match.Lesson()), canvas_(desk.Look.AddCanvas("Training", Layer::Notices)) {
    if (!lesson_) {
        return;
    }
    const Look& look = desk.Look;
    card_ = &look.AddPanel(canvas_->SafeArea(), Placement::Fill());
    card_->SetFit(false, true);
    canvas_->KeepPlaced([this] {
        card_->SetPlacement(HudLayout::For(desk_.Look, *canvas_).Mode(320));
        if (shownStep_ > 0) {
            Explain(shownStep_);
        }
    });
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
    Element& row = look.AddRow(*card_);
    row_ = &row;
    look.AddButton(row, "training_menu_showMe", [this] { ShowPlace(); }).Share();
    look.AddButton(row, "training_menu_retry", [this] { Retry(); }).Share();
    if (!look.Touch) {
        // Phones have room for it in the pause menu only.
        look.AddButton(row, "training_menu_restart", [this] { AskToRestart(); }).Share();
    }
    Placement turning = Placement::At(Anchor::BottomLeft, {0, 0}, Vector2(ArrowSize));
    turning.Pivot = Anchor::Center;
    arrow_ = &canvas_->Add<Image>("Arrow", turning, SpriteOf(Glyph::Down), Palette::Warning, ImageMode::KeepAspect);
    arrow_->SetPointerTarget(false);
    ring_ = &AddRing();
    frame_ = &AddRing();
}

Image& TrainingPanel::AddRing() {
    const Placement place = Placement::At(Anchor::BottomLeft, {0, 0}, Vector2(RingSize));
    Image& ring = canvas_->Add<Image>("Ring", place, Color{0, 0, 0, 0});
    ring.SetShape({.Radius = RingSize / 2, .Line = Palette::Warning, .LineWidth = 3});
    ring.SetPointerTarget(false);
    return ring;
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
    arrow_->SetActive(isOn);
    ring_->SetActive(false);
    frame_->SetActive(false);
    if (isOn) {
        ReportSelection(lesson);
        ShowStep(lesson);
        ShowStatus(lesson);
        Ring(lesson);
        Point(lesson);
    }
}

void TrainingPanel::Ring(const Match::TrainingSnapshot& lesson) {
    const auto head = lesson.CurrentStep() == Select ? PlaceOf(lesson.Scenario.MarkedUnit) : std::nullopt;
    const auto pixel = head ? desk_.Scene.Camera.TryWorldToScreen({head->X, head->Y / 2, head->Z}) : std::nullopt;
    ring_->SetActive(pixel.has_value());
    if (pixel) {
        ring_->SetPosition(canvas_->FromScreen(*pixel) - Vector2(RingSize / 2));
    }
    const bool isBuilding = lesson.CurrentStep() == Build && !desk_.Look.Touch && !RisingBarracks();
    const auto site = isBuilding ? Site() : std::nullopt;
    if (site) {
        const BuildingDefinition& barracks = BuildingDefinitions::Get(Barracks);
        RingCells({site_->X, site_->Z, barracks.FootprintX, barracks.FootprintZ});
        const auto middle = desk_.Scene.Camera.TryWorldToScreen(*site);
        Rectangle free = HudLayout::For(desk_.Look, *canvas_).Free();
        // Its upper half has to be seen as well.
        free.Height -= ArrowMargin;
        if (desk_.Controls.Tool() && !isSiteShown_ && !(middle && free.Contains(canvas_->FromScreen(*middle)))) {
            desk_.Scene.Camera.SetTarget(*site);
        }
    }
    isSiteShown_ = site && desk_.Controls.Tool();
}

void TrainingPanel::RingCells(const Match::CellRectangle& cells) {
    const double size = desk_.Match.Map()->GridSize();
    Vector2 low(INFINITY);
    Vector2 high(-INFINITY);
    for (const Match::CellCoordinate corner : {Match::CellCoordinate{0, 0}, {1, 0}, {0, 1}, {1, 1}}) {
        const auto pixel = desk_.Scene.Camera.TryWorldToScreen(
            {(cells.X + corner.X * cells.Width) * size, 0, (cells.Z + corner.Z * cells.Height) * size});
        if (!pixel) {
            return;
        }
        low = glm::min(low, canvas_->FromScreen(*pixel));
        high = glm::max(high, canvas_->FromScreen(*pixel));
    }
    ring_->SetActive(true);
    ring_->SetPosition(low);
    ring_->SetSize(high - low);
}

void TrainingPanel::Frame(const Selectable& control, float distance) {
    const Rectangle bounds = control.ScreenBounds();
    frame_->SetActive(true);
    frame_->SetPosition(canvas_->FromScreen({bounds.X, bounds.Y}) - distance);
    frame_->SetSize(Vector2(bounds.Width, bounds.Height) / canvas_->Scale() + 2 * distance);
}

void TrainingPanel::Congratulate() {
    if (!std::exchange(isPraised_, true)) {
        desk_.Audio.PlayCue("YouWin", desk_.Look.Side);
        title_->SetKey("training_final_title");
        body_->SetKey("training_final_body");
        title_->SetActive(true);
        for (Element* done :
             std::initializer_list<Element*>{progress_, more_, status_, camera_, arrow_, ring_, frame_, row_}) {
            done->SetActive(false);
        }
    }
    card_->SetActive(true);
}

void TrainingPanel::ReportSelection(const Match::TrainingSnapshot& lesson) {
    const auto& selected = desk_.Controls.Selection.SelectedUnits();
    if (lesson.CurrentStep() == Select && std::ranges::count(selected, lesson.Scenario.MarkedUnit)) {
        lesson_->ReportSelection(lesson.Attempt, lesson.Scenario.MarkedUnit);
    }
}

void TrainingPanel::ShowStep(const Match::TrainingSnapshot& lesson) {
    int step = lesson.CurrentStep();
    if (step > Harvest && shownStep_ <= Harvest) {
        const bool isRead = shownStep_ == Harvest && desk_.Now() >= shownAt_ + ReadingSeconds;
        step = isRead ? step : Harvest;
    }
    const bool isPad = desk_.Look.Ui.GamepadInUse();
    if (step == shownStep_ && isPad == isForPad_) {
        return;
    }
    isForPad_ = isPad;
    Explain(step);
    if (step == shownStep_) {
        return;
    }
    if (shownStep_ > 0 && step > shownStep_) {
        desk_.Audio.PlayCue("UiClick");
    }
    shownStep_ = step;
    shownAt_ = desk_.Now();
    if (step == Attack) {
        ShowFight(PlaceOf(lesson.Scenario.MarkedUnit), PlaceOf(lesson));
    } else if (step == Conquer) {
        const auto outpost = Outpost(lesson);
        ShowFight(outpost ? SoldierNear(*outpost) : std::nullopt, outpost);
    } else if (step == Harvest || (step == Select && desk_.Look.Touch) || (step == Build && !desk_.Look.Touch)) {
        ShowPlace();
    }
}

std::string TrainingPanel::ForHands(const std::string& key) const {
    const std::string pad = key + "_pad";
    if (isForPad_ && LocaleDefinitions::TryGet(UiLocale::En, pad)) {
        return pad;
    }
    return key + (desk_.Look.Touch ? "_touch" : "_desktop");
}

void TrainingPanel::Explain(int step) {
    const std::string key = "training_step" + ToText(step);
    const std::string more = ForHands(key + "_more");
    progress_->SetText(Text("training_progress", {ToText(step)}));
    title_->SetKey(key + "_title");
    // Small phones have room for a few words only.
    const bool isShort = HudLayout::For(desk_.Look, *canvas_).IsLow();
    const bool isBuilt = step == Harvest && !isShort && !RisingBarracks();
    body_->SetKey(isBuilt ? "training_step4_built" : ForHands(key + (isShort ? "_short" : "")));
    title_->SetActive(!isShort);
    camera_->SetKey(ForHands("training_camera"));
    camera_->SetActive(!isShort);
    more_->SetActive(!isShort && LocaleDefinitions::TryGet(UiLocale::En, more).has_value());
    more_->SetKey(more);
}

void TrainingPanel::ShowStatus(const Match::TrainingSnapshot& lesson) {
    std::string key;
    if (lesson.ResetFailed) {
        key = "training_resetFailed";
    } else if (lesson.NeedAttack) {
        key = ForHands("training_step2_needAttack");
    } else if (lesson.Retrying) {
        key = "training_retrying";
    } else if (lesson.CurrentStep() == Build && RisingBarracks()) {
        key = "training_building";
    } else if (lesson.CurrentStep() == Recruit && IsSoldierComing()) {
        key = "training_recruiting";
    }
    status_->SetActive(!key.empty());
    status_->SetKey(key);
}

std::optional<Match::EntityKey> TrainingPanel::RisingBarracks() const {
    const auto& buildings = *desk_.Match.Picture()->Buildings;
    const auto barracks = std::ranges::find_if(buildings, [](const Match::BuildingSnapshot& building) {
        return !building.IsBuilt && building.DefinitionId == Barracks;
    });
    return barracks == buildings.end() ? std::nullopt : std::optional(barracks->Key);
}

bool TrainingPanel::IsSoldierComing() const {
    const auto hasOrders = [](const Match::ProductionQueueSnapshot& queue) { return !queue.Items.empty(); };
    return std::ranges::any_of(*desk_.Match.Picture()->Queues, hasOrders);
}

void TrainingPanel::Retry() {
    lesson_->RequestRetry(lesson_->Snapshot().Attempt);
}

void TrainingPanel::AskToRestart() {
    question_.emplace(desk_.Look, "training_confirm_restart",
                      std::vector<Question::Answer>{{"training_confirm_no", {}},
                                                    {"training_confirm_yes", [this] { desk_.Restart(); }}});
}

void TrainingPanel::ShowPlace() {
    const auto place = PlaceOf(lesson_->Snapshot());
    if (const auto shown = place ? place : desk_.Controls.Selecting.HomePosition()) {
        LookAt({shown->X, 0, shown->Z});
    }
}

void TrainingPanel::LookAt(const Match::WorldPosition& place) {
    desk_.Scene.Camera.SetTarget(place);
    const HudLayout layout = HudLayout::For(desk_.Look, *canvas_);
    if (desk_.Look.Touch) {
        // The lesson stands in the middle there: below it is room.
        const float top = card_->BoundsIn(canvas_->SafeArea()).Y;
        const Placement selection = layout.Selection();
        const float bottom = selection.Position.y + selection.Size.y;
        const Vector2 free((layout.Left + layout.Size.x - layout.Right) / 2, (bottom + top) / 2);
        const Rectangle safe = desk_.Look.Ui.SafeArea();
        desk_.Scene.Camera.HoldBelow(place, Vector2(safe.X, safe.Y) + free * canvas_->Scale());
    }
}

void TrainingPanel::ShowFight(const std::optional<Match::WorldPosition>& soldier,
                              const std::optional<Match::WorldPosition>& target) {
    if (soldier && target && !desk_.Look.Touch && Match::GroundDistance(*soldier, *target) < OnePicture) {
        LookAt({(soldier->X + target->X) / 2, 0, (soldier->Z + target->Z) / 2});
    } else {
        // There is no room for both.
        ShowPlace();
    }
}

std::optional<Match::WorldPosition> TrainingPanel::Site() {
    const auto isFree = [this](Match::CellCoordinate cell) {
        return desk_.Sites.Check(*desk_.Match.Picture(), Barracks, cell) == Match::SafeRefusal::None;
    };
    const auto& buildings = *desk_.Match.Picture()->Buildings;
    if (!buildings.empty() && !(site_ && isFree(*site_))) {
        const Match::CellRectangle& yard = buildings.front().Footprint;
        site_ = Match::FindAround({yard.X, yard.Z}, 0, SiteReach, isFree);
    }
    const BuildingDefinition& barracks = *BuildingDefinitions::TryGet(Barracks);
    return site_ ? std::optional(
                       Match::CellRectangle{site_->X, site_->Z, barracks.FootprintX, barracks.FootprintZ}.Centre(
                           desk_.Match.Map()->GridSize()))
                 : std::nullopt;
}

std::optional<Match::WorldPosition> TrainingPanel::PlaceOf(const Match::EntityKey& key) const {
    const auto anchor = desk_.Scene.Entities.TryGetAnchor(key, Presentation::Anchor::Top);
    return anchor ? std::optional(Match::WorldPosition{anchor->x, anchor->y, anchor->z}) : std::nullopt;
}

std::optional<Match::WorldPosition> TrainingPanel::PlaceOf(
    const Match::EntityKey& key, Match::WorldPosition Match::TrainingAnchors::*otherwise) const {
    const auto seen = PlaceOf(key);
    const auto& anchors = lesson_->Anchors();
    return seen || !anchors ? seen : std::optional((*anchors).*otherwise);
}

std::optional<Match::WorldPosition> TrainingPanel::Outpost(const Match::TrainingSnapshot& lesson) const {
    return PlaceOf(lesson.Scenario.Outpost, &Match::TrainingAnchors::Outpost);
}

std::optional<Match::WorldPosition> TrainingPanel::SoldierNear(const Match::WorldPosition& place) const {
    std::optional<Match::WorldPosition> nearest;
    for (const auto& [key, unit] : desk_.Controls.Selecting.OwnUnits()) {
        const auto there = unit->DefinitionId == Soldier ? PlaceOf(key) : std::nullopt;
        if (there && !(nearest && Match::GroundDistance(*nearest, place) <= Match::GroundDistance(*there, place))) {
            nearest = there;
        }
    }
    return nearest;
}

bool TrainingPanel::IsSoldierSelected() const {
    const auto units = desk_.Controls.Selecting.OwnUnits();
    return std::ranges::any_of(desk_.Controls.Selection.SelectedUnits(), [&](const Match::EntityKey& key) {
        const auto unit = units.find(key);
        return unit != units.end() && unit->second->DefinitionId == Soldier;
    });
}

std::optional<Match::WorldPosition> TrainingPanel::SoldierOr(const std::optional<Match::WorldPosition>& goal) const {
    const auto soldier = goal && !IsSoldierSelected() ? SoldierNear(*goal) : std::nullopt;
    return soldier ? soldier : goal;
}

std::optional<Match::WorldPosition> TrainingPanel::PlaceOf(const Match::TrainingSnapshot& lesson) {
    switch (shownStep_) {
        case Select:
            return PlaceOf(lesson.Scenario.MarkedUnit, &Match::TrainingAnchors::Squad);
        case Attack:
            return SoldierOr(PlaceOf(lesson.Scenario.Target, &Match::TrainingAnchors::Target));
        case Build:
            if (const auto barracks = RisingBarracks()) {
                return PlaceOf(*barracks);
            }
            return desk_.Controls.Tool() || !desk_.Look.Touch ? Site() : std::nullopt;
        case Harvest: {
            const auto& harvesters = *desk_.Match.Picture()->Harvesters;
            return harvesters.empty() ? std::nullopt : PlaceOf(harvesters.front().Key);
        }
        case Conquer:
            return SoldierOr(Outpost(lesson));
        default:
            return std::nullopt;
    }
}

const Selectable* TrainingPanel::FindCard(const Match::TrainingSnapshot& lesson) const {
    const UserInterface& ui = desk_.Look.Ui;
    const Selectable* card = ui.FindControl(lesson.CurrentStep() == Build ? Barracks : Soldier);
    const Selectable* tab = card ? card : ui.FindControl(TabFor(lesson));
    return tab ? tab : ui.FindControl("foldHint");
}

void TrainingPanel::Point(const Match::TrainingSnapshot& lesson) {
    const float nod = 8 * static_cast<float>(std::abs(std::sin(4 * desk_.Now())));
    const auto place = PlaceOf(lesson);
    const bool isBuilding = lesson.CurrentStep() == Build;
    // A building is first picked in the menu, then placed.
    const bool isInMenu = !place || (isBuilding && shownStep_ == Build && !desk_.Controls.Tool() && !RisingBarracks());
    const Selectable* card = isInMenu ? FindCard(lesson) : nullptr;
    if (card) {
        Frame(*card, nod / 2);
        desk_.Look.Ui.GuideGamepad(*card);
    }
    // Under a finger, a building starts where it can stand.
    const bool isPlaced = desk_.Look.Touch && isBuilding && desk_.Controls.Tool();
    const auto pixel = place && !isPlaced ? desk_.Scene.Camera.TryWorldToScreen(*place) : std::nullopt;
    arrow_->SetActive(pixel.has_value());
    if (pixel) {
        PointAt(*pixel / canvas_->Scale(), nod);
    }
}

void TrainingPanel::PointAt(const Vector2& place, float nod) {
    const HudLayout layout = HudLayout::For(desk_.Look, *canvas_);
    const Vector2 wanted = place + Vector2(0, ArrowSize / 2 + nod);
    // Beside the minimap.
    const float left = wanted.y < layout.MinimapTop ? layout.Left : 0;
    // Phones have put their menu away by now.
    const float right = layout.IsPhone() ? layout.Right - layout.SidebarWidth() : layout.Right;
    // Above what is told of the selection.
    const bool isBelowTaken = !desk_.Look.Touch && !desk_.Controls.Selection.IsEmpty();
    const float low = isBelowTaken ? layout.Free().Y + ArrowMargin : ArrowMargin;
    // Below the credits and the buttons of a gamepad.
    const float high = layout.Size.y - ArrowMargin + (desk_.Look.Touch ? 0 : layout.Legend().Position.y);
    Vector2 tip =
        glm::clamp(wanted, Vector2(left + ArrowMargin, low), Vector2(layout.Size.x - right - ArrowMargin, high));
    // Out of the picture, it points there.
    const Vector2 away = wanted - tip;
    float turn = glm::length(away) > 1 ? glm::degrees(std::atan2(away.y, away.x)) + 90 : 0;
    // What it points to may lie behind the lesson: it says so from below.
    const Rectangle words = card_->BoundsIn(canvas_->SafeArea());
    if (words.Contains(tip)) {
        tip.y = words.Y - ArrowSize / 2 - nod;
        turn = 180;
    }
    arrow_->SetRotation(turn);
    arrow_->SetPosition(tip);
}

}  // namespace Ordovan::UI
