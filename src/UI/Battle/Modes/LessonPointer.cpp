/*
 * Draws three marks that are made once, in the constructor, and from then on just moved, shown and
 * hidden. Update hides them all, moves the camera if the step is new, and then shows what the step
 * needs, so a mark that isn't asked for in a frame is gone in it. Places in the world go through
 * the camera to pixels and through FromScreen to the canvas, where y grows upwards; OnScreen goes
 * the other way, for the camera.
 */
#include "UI/Battle/Modes/LessonPointer.h"

#include <cmath>
#include <utility>

#include "UI/Battle/Base/Offers.h"
#include "UI/Look/HudLayout.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

constexpr float ArrowSize = 44;
constexpr float RingSize = 36;
/// Kept free around the arrow, so that it is seen in full.
constexpr float ArrowMargin = 60;
/// What is closer than this fits into one picture.
constexpr double OnePicture = 90;

}  // namespace

LessonPointer::LessonPointer(const BattleDesk& desk, const Match::TrainingLesson& lesson, Canvas& canvas,
                             const Element& card)
    : desk_(desk),
      places_(desk, lesson),
      canvas_(canvas),
      card_(card),
      arrow_(canvas.SafeArea().Add<Image>("Arrow", Placement::At(Anchor::BottomLeft, {0, 0}, Vector2(ArrowSize)),
                                          SpriteOf(Glyph::Down), Palette::Warning, ImageMode::KeepAspect)),
      ring_(AddRing()),
      frame_(AddRing()),
      step_(desk.Memory.Step) {
    // The arrow turns and is placed by its centre; PointAt counts on that when it keeps half of
    // ArrowSize between the arrow and its place.
    Placement turning = arrow_.GetPlacement();
    turning.Pivot = Anchor::Center;
    arrow_.SetPlacement(turning);
    arrow_.SetPointerTarget(false);
    Hide();
}

// Runs while the members are still being initialised and reads canvas_, which therefore has to
// stay declared before ring_ and frame_.
Image& LessonPointer::AddRing() const {
    const Placement place = Placement::At(Anchor::BottomLeft, {0, 0}, Vector2(RingSize));
    Image& ring = canvas_.SafeArea().Add<Image>("Ring", place, Color{0, 0, 0, 0});
    ring.SetShape({.Radius = RingSize / 2, .Line = Palette::Warning, .LineWidth = 3});
    ring.SetPointerTarget(false);
    return ring;
}

void LessonPointer::Hide() {
    for (Image* mark : {&arrow_, &ring_, &frame_}) {
        mark->SetActive(false);
    }
}

void LessonPointer::Update(LessonStep step) {
    Hide();
    // step_ is replaced before Begin runs, because ShowPlace reads it. It starts with the step in
    // the desk's memory, so the camera stays where it is if the lesson goes on with that same
    // step.
    if (std::exchange(step_, step) != step) {
        Begin(step);
    }
    // Swings between 0 and 8, and is never negative, so the arrow moves away from its place and
    // back but not into it.
    const float nod = 8 * static_cast<float>(std::abs(std::sin(4 * desk_.Now())));
    const bool isPlacing = HoldsLessonBuilding(desk_);
    const Match::PlayerPicture& picture = *desk_.Match.Picture();
    const bool isToBuild = step == LessonStep::Build && !FindRisingBarracks(picture);
    const bool isMistaken = isToBuild && HoldsSomethingElse(desk_);
    const bool isToTrain = step == LessonStep::Recruit && !IsSoldierComing(picture);
    if (step == LessonStep::Select) {
        RingSoldier();
    } else if (isToBuild && !isMistaken && !desk_.Look.Touch) {
        RingSite();
    }
    // Has to come after RingSite, which compares it with the present state to notice the frame in
    // which the building was taken in hand.
    wasPlacing_ = isPlacing;
    // A building is first picked in the menu, then placed.
    const Selectable* control = isToTrain || (isToBuild && !isPlacing) ? FindControl() : nullptr;
    if (control) {
        Frame(*control, nod / 2);
        desk_.Look.Ui.GuideGamepad(*control);
    }
    // Under a finger, a building starts where it can stand.
    const bool hasNoPlace = isMistaken || (isToBuild && isPlacing && desk_.Look.Touch);
    // With something else in hand no place is shown; the frame around the control remains, as
    // isPlacing is false then.
    const auto place = hasNoPlace ? std::nullopt : places_.Of(step);
    if (const auto pixel = place ? desk_.Scene.Camera.TryWorldToScreen(*place) : std::nullopt) {
        PointAt(canvas_.SafeArea().FromScreen(*pixel), nod);
    }
}

void LessonPointer::Begin(LessonStep step) {
    const auto target = places_.TargetOf(step);
    desk_.Scene.Map.KeepOpen(places_.All());
    const auto soldier = target ? places_.SoldierNear(*target) : std::nullopt;
    // Soldier and target less than OnePicture apart are shown together. With X at 10 and 50, the
    // camera goes to 30, and that point is then held at half the canvas width and at half the
    // height of the free area.
    if (soldier && !desk_.Look.Touch && Match::GroundDistance(*soldier, *target) < OnePicture) {
        // Neither may hide behind the card, nor behind what is told of the selection.
        const Match::WorldPosition middle{(soldier->X + target->X) / 2, 0, (soldier->Z + target->Z) / 2};
        const HudLayout layout = desk_.LayoutOn(canvas_);
        const Rectangle free = layout.Free();
        LookAt(middle);
        HoldAt(middle, {layout.Size.x / 2, free.Y + free.Height / 2});
    } else if (target || step == LessonStep::Select || step == LessonStep::Harvest ||
               (step == LessonStep::Build && !desk_.Look.Touch)) {
        ShowPlace();
    }
}

void LessonPointer::ShowPlace() {
    const auto place = step_ ? places_.Of(*step_) : std::nullopt;
    // If the step has no place at the moment, the home position is shown, and without one the
    // camera doesn't move.
    if (const auto shown = place ? place : desk_.Controls.Selecting.HomePosition()) {
        LookAt({shown->X, 0, shown->Z});
    }
}

void LessonPointer::LookAt(const Match::WorldPosition& place) {
    desk_.Scene.Camera.SetTarget(place);
    if (desk_.Look.Touch) {
        // The lesson stands in the middle there: below it is room, on the lowest phones beside it.
        const HudLayout layout = desk_.LayoutOn(canvas_);
        const Rectangle card = card_.BoundsIn(canvas_.SafeArea());
        const Placement selection = layout.Selection();
        const float bottom = selection.Position.y + selection.Size.y;
        const Rectangle free = layout.Free();
        // Halfway between the top of the selection panel and the bottom of the card, and in the
        // middle between the side panels.
        const Vector2 below((layout.Left + layout.Size.x - layout.Right) / 2, (bottom + card.Y) / 2);
        // Halfway between the right edge of the card and that of the free area.
        const Vector2 beside((card.X + card.Width + free.X + free.Width) / 2, free.Y + free.Height / 2);
        const auto isCovered = [&](const Vector2& spot) { return desk_.Look.Ui.IsOverInterface(OnScreen(spot)); };
        const bool isLow = card.Y - bottom < FingerSize;
        // The loading screen covers both.
        HoldAt(place, isLow && (!isCovered(beside) || isCovered(below)) ? beside : below);
    }
}

Vector2 LessonPointer::OnScreen(const Vector2& spot) const {
    const Rectangle safe = desk_.Look.Ui.SafeArea();
    // At a scale of 2 and with a safe area that begins at (0, 40), the spot (100, 50) becomes
    // (200, 140).
    return Vector2(safe.X, safe.Y) + spot * canvas_.Scale();
}

void LessonPointer::HoldAt(const Match::WorldPosition& place, const Vector2& spot) {
    desk_.Scene.Camera.HoldBelow(place, OnScreen(spot));
}

void LessonPointer::RingSoldier() {
    const auto head = places_.MarkedSoldier();
    // Half the height of the head is about the middle of the body, so the ring surrounds the
    // soldier and doesn't float above them.
    const auto pixel = head ? desk_.Scene.Camera.TryWorldToScreen({head->X, head->Y / 2, head->Z}) : std::nullopt;
    if (pixel) {
        ring_.SetActive(true);
        // The position is the ring's lower left corner, so half its size is taken off to centre
        // it.
        ring_.SetPosition(canvas_.SafeArea().FromScreen(*pixel) - Vector2(RingSize / 2));
    }
}

void LessonPointer::RingSite() {
    const auto site = places_.Site();
    if (!site) {
        return;
    }
    const double size = desk_.Match.Map()->GridSize();
    // Just in the frame in which the building is taken up; later the player can move the camera
    // freely. It comes before the corners are projected, as it may move the camera.
    if (HoldsLessonBuilding(desk_) && !wasPlacing_) {
        FollowHand(site->Centre(size));
    }
    // Starting at the infinities, the first corner sets both bounds. The ring is the upright box
    // around all four ground corners, which seen through the camera need not form a rectangle.
    Vector2 low(INFINITY);
    Vector2 high(-INFINITY);
    for (const Match::CellCoordinate corner : {Match::CellCoordinate{0, 0}, {1, 0}, {0, 1}, {1, 1}}) {
        const auto pixel = desk_.Scene.Camera.TryWorldToScreen(
            {(site->X + corner.X * site->Width) * size, 0, (site->Z + corner.Z * site->Height) * size});
        // If one corner can't be projected, the box would be wrong, so no ring is shown.
        if (!pixel) {
            return;
        }
        const Vector2 place = canvas_.SafeArea().FromScreen(*pixel);
        low = glm::min(low, place);
        high = glm::max(high, place);
    }
    ring_.SetActive(true);
    ring_.SetPosition(low);
    ring_.SetSize(high - low);
}

void LessonPointer::FollowHand(const Match::WorldPosition& site) {
    const auto pixel = desk_.Scene.Camera.TryWorldToScreen(site);
    Rectangle free = desk_.LayoutOn(canvas_).Free();
    // Its upper half has to be seen as well.
    free.Height -= ArrowMargin;
    if (!(pixel && free.Contains(canvas_.SafeArea().FromScreen(*pixel)))) {
        desk_.Scene.Camera.SetTarget(site);
    }
    // Projected again, since the camera may just have moved.
    const auto shown = desk_.Scene.Camera.TryWorldToScreen(site);
    if (shown && desk_.Look.Ui.GamepadInUse()) {
        desk_.Controls.MovePointer(*shown);
    }
}

void LessonPointer::Frame(const Selectable& control, float distance) {
    const Rectangle bounds = control.ScreenBounds();
    frame_.SetActive(true);
    // The lower left corner moves out by the distance and the size grows by twice as much, so the
    // frame breathes around a fixed centre: at 4, a control 100 wide gets a frame of 108. The
    // bounds are in pixels, hence the division by the scale.
    frame_.SetPosition(canvas_.SafeArea().FromScreen({bounds.X, bounds.Y}) - distance);
    frame_.SetSize(Vector2(bounds.Width, bounds.Height) / canvas_.Scale() + 2 * distance);
}

const Selectable* LessonPointer::FindControl() const {
    const bool isBuilding = step_ == LessonStep::Build;
    // From the innermost to the outermost: the first one that can be found is the next to press.
    // Any step but Build is taken as training, so this is for Build and Recruit alone.
    for (const std::string_view name :
         {isBuilding ? LessonBuilding : LessonSoldier, TabOf(isBuilding ? Menu::Buildings : Menu::Infantry),
          std::string_view("foldHint")}) {
        if (const Selectable* control = desk_.Look.Ui.FindControl(name)) {
            return control;
        }
    }
    return nullptr;
}

void LessonPointer::PointAt(const Vector2& place, float nod) {
    const HudLayout layout = desk_.LayoutOn(canvas_);
    // Half an arrow above the place, so that its tip touches it when nod is 0.
    const Vector2 wanted = place + Vector2(0, ArrowSize / 2 + nod);
    const Rectangle free = layout.Free();
    // Beside the minimap, and on phones the buttons above it.
    const bool isBeside = wanted.y < layout.MinimapTop || (desk_.Look.Touch && !layout.IsUpright());
    const float left = isBeside ? layout.Left : 0;
    // Phones have put their menu away by now.
    const float right = layout.IsPhone() ? layout.Right - layout.SidebarWidth() : layout.Right;
    // Above what is told of the selection.
    const bool isBelowTaken = !desk_.Look.Touch && !desk_.Controls.Selection.IsEmpty();
    const float low = isBelowTaken ? free.Y + ArrowMargin : ArrowMargin;
    // Below the credits and the buttons of a gamepad, or of a phone that is held upright.
    const float high = desk_.Look.Touch ? free.Y + free.Height - ArrowSize / 2
                                        : layout.Size.y - ArrowMargin + layout.Legend().Position.y;
    Vector2 tip =
        glm::clamp(wanted, Vector2(left + ArrowMargin, low), Vector2(layout.Size.x - right - ArrowMargin, high));
    // Out of the picture, it points there.
    const Vector2 away = place - tip;
    // Unclamped, the arrow's centre is at most 22 + 8 = 30 from the place, under ArrowSize, and it
    // points straight down. Pushed to the edge, it turns: a place 580 to the right and 22 below
    // gives about -2 + 90 = 88 degrees, which is to the right.
    float turn = glm::length(away) > ArrowSize ? glm::degrees(std::atan2(away.y, away.x)) + 90 : 0;
    // What it points to may lie behind the lesson: it says so from below.
    const Rectangle words = card_.BoundsIn(canvas_.SafeArea());
    // Comes last, as the clamped position may be the one that lies on the card. At 180 degrees the
    // arrow points up.
    if (words.Contains(tip)) {
        tip.y = words.Y - ArrowSize / 2 - nod;
        turn = 180;
    }
    arrow_.SetActive(true);
    arrow_.SetRotation(turn);
    arrow_.SetPosition(tip);
}

}  // namespace Ordovan::UI
