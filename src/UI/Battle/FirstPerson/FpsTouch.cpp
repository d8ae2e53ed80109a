#include "UI/Battle/FirstPerson/FpsTouch.h"

#include <algorithm>
#include <cmath>

#include "Base/Text.h"
#include "UI/Look/HudLayout.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

constexpr float StickRadius = 70;
constexpr float KnobRadius = 26;
constexpr float StickDeadZone = 0.15f;
constexpr float TriggerSize = 84;
constexpr float Edge = 20;
/// The same way of the finger turns the view as far on every screen, however large the interface is.
constexpr float DegreesPerInch = 45;
/// Of a screen that keeps it to itself.
constexpr float UsualDpi = 160;

bool IsPress(const PointerEvent& event) {
    return event.Button == MouseButton::Left;
}

}  // namespace

FpsTouch::FpsTouch(const BattleDesk& desk)
    : desk_(desk), hands_(desk.FirstPerson.Fingers), canvas_(desk.Look.AddCanvas("Steering", Layer::Notices)) {
    if (desk.Look.Touch) {
        AddHalves();
        AddStick();
        AddButtons();
    }
    canvas_->SetActive(false);
}

void FpsTouch::AddHalves() {
    const auto addHalf = [this](const char* name, float left) -> PointerCalls& {
        return canvas_
            ->Add<Image>(name, Placement::Between({left, 0}, {left + 0.5f, 1}, {0, 0}, {0, 0}), Color{0, 0, 0, 0})
            .OnPointer();
    };
    PointerCalls& move = addHalf("Move", 0);
    move.Down = move.Drag = [this](const PointerEvent& event) { Steer(event); };
    move.Up = [this](const PointerEvent& event) {
        if (IsPress(event) && event.Touch == thumb_) {
            LetGo();
        }
    };
    addHalf("Turn", 0.5f).Drag = [this](const PointerEvent& event) { Turn(event); };
}

void FpsTouch::AddStick() {
    const auto addDisc = [](Element& parent, const Placement& placement, float radius) -> Image& {
        auto& disc = parent.Add<Image>("Stick", placement, Palette::Glass.WithAlpha(0.45f));
        disc.SetShape({.Radius = radius, .Line = Palette::StrongLine, .LineWidth = 2});
        disc.SetPointerTarget(false);
        return disc;
    };
    stick_ = &addDisc(canvas_->SafeArea(), Placement::At(Anchor::BottomLeft, Vector2(Edge), Vector2(2 * StickRadius)),
                      StickRadius);
    knob_ = &addDisc(*stick_, Placement::At(Anchor::Center, {0, 0}, Vector2(2 * KnobRadius)), KnobRadius);
    knob_->SetColor(Palette::Soft.WithAlpha(0.6f));
}

void FpsTouch::AddButtons() {
    const Look& look = desk_.Look;
    Element& screen = canvas_->SafeArea();
    const auto add = [&](Glyph glyph, std::string_view key, const Placement& placement) -> PushButton& {
        PushButton& button = look.AddButton(screen, glyph, key, {}, placement);
        button.SetKey(key);
        // They are held for long, and say what they do anyway.
        button.SetHint("");
        return button;
    };
    const Vector2 size(FingerSize + 6);
    trigger_ =
        &add(Glyph::AttackMove, "fps_fire", Placement::At(Anchor::BottomRight, {-Edge, Edge}, Vector2(TriggerSize)));
    trigger_->OnPointer().Down = [this](const PointerEvent& event) { hands_.Fires |= IsPress(event); };
    trigger_->OnPointer().Up = [this](const PointerEvent& event) { hands_.Fires &= !IsPress(event); };
    // A finger that fires can aim as well.
    trigger_->OnPointer().Drag = [this](const PointerEvent& event) { Turn(event); };
    sight_ = &add(Glyph::Pan, "fps_sight", Placement::At(Anchor::BottomRight, {-Edge - TriggerSize - 12, Edge}, size));
    sight_->OnClick = [this] { hands_.Zooms = !hands_.Zooms; };
    ability_ =
        &add(Glyph::Ability, "act_ability", Placement::At(Anchor::BottomRight, {-Edge, Edge + TriggerSize + 12}, size));
    ability_->OnClick = [this] { hands_.UsesAbility = true; };
    add(Glyph::Leave, "act_leave", Placement::At(Anchor::TopRight, {-Edge, -Edge}, size)).OnClick = [this] {
        desk_.FirstPerson.Leave();
    };
}

Vector2 FpsTouch::MoveOf(const Vector2& drawn) {
    const float length = glm::length(drawn);
    const float share = std::min((length - StickDeadZone) / (1 - StickDeadZone), 1.0f);
    return share > 0 ? drawn / length * share : Vector2(0);
}

void FpsTouch::Steer(const PointerEvent& event) {
    if (!IsPress(event) || (thumb_ && thumb_ != event.Touch)) {
        return;
    }
    thumb_ = event.Touch;
    const Vector2 drawn = stick_->FromScreen(event.Position) / StickRadius - 1.0f;
    hands_.Move = MoveOf(drawn);
    knob_->SetPosition(drawn / std::max(glm::length(drawn), 1.0f) * StickRadius);
}

void FpsTouch::Turn(const PointerEvent& event) {
    const float dpi = desk_.Controls.Selecting.Dpi;
    hands_.Look += event.Movement * (DegreesPerInch / (dpi > 0 ? dpi : UsualDpi));
}

void FpsTouch::LetGo() {
    thumb_.reset();
    hands_.Move = Vector2(0);
    knob_->SetPosition({0, 0});
}

void FpsTouch::Present(const Match::PlayerPicture& picture) {
    const Presentation::FpsSeat* seat = desk_.FirstPerson.Seat();
    if (!trigger_ || !seat || !picture.Steered) {
        return;
    }
    const UnitDefinition& unit = seat->Unit();
    // Soldiers without a weapon heal or capture.
    const bool acts = unit.Category == UnitCategory::Infantry || unit.WeaponType != WeaponType::None;
    trigger_->SetActive(acts);
    sight_->SetActive(seat->Profile().IsScoped() || (acts && unit.IsGroundVehicle()));
    const auto special = picture.Steered->Special.value_or(Match::SteeredUnit::Ability());
    const bool isReady = special.CooldownSeconds <= 0;
    ability_->SetActive(!unit.Ability.Empty());
    ability_->SetInteractable(isReady);
    ability_->SetChosen(special.ActiveSeconds > 0);
    if (isReady) {
        ability_->SetKey("act_ability");
    } else {
        ability_->SetCaption(ToText(static_cast<int>(std::ceil(special.CooldownSeconds))));
    }
}

void FpsTouch::Update() {
    const bool isShown = desk_.Look.Touch && desk_.FirstPerson.Seat() && !desk_.IsMenuOpen();
    // A gamepad would walk among the buttons instead of steering.
    canvas_->SetInteractable(!desk_.Look.Ui.GamepadInUse());
    if (canvas_->IsSelfActive() != isShown) {
        canvas_->SetActive(isShown);
        hands_ = {};
        if (isShown) {
            LetGo();
        }
    }
    if (isShown) {
        sight_->SetChosen(hands_.Zooms);
    }
}

}  // namespace Ordovan::UI
