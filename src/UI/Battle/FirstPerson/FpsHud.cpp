#include "UI/Battle/FirstPerson/FpsHud.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Base/Text.h"
#include "Definitions/AbilityDefinitions.h"
#include "Definitions/FactionDefinitions.h"
#include "Match/Steering/PossessionVehicleConfig.h"
#include "UI/Language/Language.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

constexpr double NoteSeconds = 3;
/// It becomes as high as what it says.
constexpr Vector2 PanelSize(230, 0);

}  // namespace

FpsHud::FpsHud(const BattleDesk& desk)
    : desk_(desk),
      sights_(desk),
      // Above the menu that Escape opens otherwise.
      canvas_(desk.Look.AddCanvas("First person", Layer::Placement)),
      panel_(desk.Look.AddPanel(canvas_->SafeArea(), Placement::At(Anchor::Top, {0, -8}, PanelSize))),
      name_(desk.Look.AddLabel(panel_, Type::Heading)),
      health_(desk.Look.AddMeter(panel_)),
      hint_(desk.Look.AddLabel(panel_, Type::Caption)),
      note_(desk.Look.AddPanel(canvas_->SafeArea(), Placement::At(Anchor::Top, {0, -192}, {300, 0}))),
      reason_(desk.Look.AddLabel(note_, Type::Body)),
      refused_(desk.Match.SteeringRefused.Subscribe([this](Match::PossessionRefusal refusal) {
          if (refusal != Match::PossessionRefusal::Cooldown) {
              Explain(Text("unavailable"));
          }
      })),
      dismissed_(desk.FirstPerson.Dismissed.Subscribe([this] { Explain(Text("fpsDismissed")); })) {
    reason_.SetAlign(Anchor::Center);
    note_.SetActive(false);
    name_.SetAlign(Anchor::Center);
    hint_.SetAlign(Anchor::Center);
    hint_.SetActive(!desk.Look.Touch);
    panel_.SetActive(false);
    canvas_->OnKey = [this](Key key) { return Hear(key); };
    canvas_->KeepPlaced([this] { Place(); });
}

/// The middle belongs to the unit, the right to its weapon, and on a touchscreen what is below to thumbs.
void FpsHud::Place() {
    const float radar = sights_.RadarEnd() / canvas_->Scale();
    if (!desk_.Look.Touch) {
        panel_.SetPlacement(Placement::At(Anchor::BottomLeft, {radar, 18}, PanelSize));
        // Below the news.
        note_.SetPlacement(Placement::At(Anchor::Top, {0, -312}, {300, 0}));
        return;
    }
    // A clock stands below it.
    panel_.SetLayout(StackLayout{.Spacing = 4, .Padding = {12, 12, 6, 6}, .ExpandWidth = true});
    // On an upright phone there is little room between the radar and the way out.
    constexpr float WayOut = 92;
    const float room = canvas_->SafeArea().Size().x;
    const float width = std::min(PanelSize.x, room - radar - WayOut);
    panel_.SetPlacement(Placement::At(Anchor::TopLeft, {std::max(radar, (room - width) / 2), -8}, {width, 0}));
}

bool FpsHud::Hear(Key key) {
    if (key == Key::I) {
        Toggle();
        return true;
    }
    if (key == Key::Escape && desk_.IsMenuOpen()) {
        // It closes that first.
        return false;
    }
    const bool isSteering = desk_.FirstPerson.HoldsControls();
    if (isSteering && key == Key::Escape) {
        desk_.FirstPerson.Leave();
    }
    // All others belong to the unit.
    return isSteering;
}

void FpsHud::Toggle() {
    const auto& selected = desk_.Controls.Selection.SelectedUnits();
    if (desk_.FirstPerson.Seat()) {
        desk_.FirstPerson.Leave();
    } else if (selected.size() == 1) {
        desk_.FirstPerson.Enter(selected.front());
    } else {
        Explain(Text("fpsChooseOne"));
    }
}

void FpsHud::Explain(std::string_view reason) {
    reason_.SetText(reason);
    noteUntil_ = desk_.Now() + NoteSeconds;
}

void FpsHud::Present(const Match::PlayerPicture& picture) {
    sights_.Present(picture);
    const Presentation::FpsSeat* seat = desk_.FirstPerson.Seat();
    if (!seat) {
        return;
    }
    const auto unit = picture.View->Find(seat->Key());
    const double health = unit && unit->IsAlive ? unit->HealthFraction : 0;
    const double most = FactionDefinitions::Unit(picture.Player.Faction, seat->Unit().Id).Hp;
    // Its health stays on one line.
    name_.SetText(NameOf(picture.Player.Faction, seat->Unit().Id) + "   " + PointsText(health * most) +
                  "\u00A0/\u00A0" + PointsText(most));
    health_.SetShare(static_cast<float>(health));
    health_.SetTone(health > 0.5 ? Palette::Good : health > 0.25 ? Palette::Warning : Palette::Bad);
    if (picture.Steered) {
        hint_.SetText(Hint(*picture.Steered));
    }
}

std::string FpsHud::Hint(const Match::SteeredUnit& steered) const {
    const auto text = [&](const std::string& key) { return Text(desk_.Look.ForHands(key)); };
    std::string hint = text("fpsLeave");
    const UnitDefinition& unit = desk_.FirstPerson.Seat()->Unit();
    const bool hasGun = unit.IsGroundVehicle() && unit.WeaponType != WeaponType::None;
    if (hasGun) {
        hint += "\n" + text("fpsGunner");
    } else if (desk_.FirstPerson.Seat()->Profile().IsScoped()) {
        hint += "\n" + text("fpsScope");
    }
    if (!unit.Ability.Empty()) {
        const auto special = steered.Special.value_or(Match::SteeredUnit::Ability());
        const auto seconds = [](double left) { return ToText(static_cast<int>(std::ceil(left))); };
        hint += desk_.Look.Ui.GamepadInUse() ? "\n[L3] " : "\n[R] ";
        hint += Text(AbilityDefinitions::Get(unit.Ability).Word);
        if (special.ActiveSeconds > 0) {
            hint += ' ' + Text("abilityActive", {seconds(special.ActiveSeconds)});
        } else if (special.CooldownSeconds > 0) {
            hint += ' ' + Text("abilityCooldown", {seconds(special.CooldownSeconds)});
        }
    }
    const bool holdsFire = desk_.FirstPerson.Seat()->Profile().FireMode == Presentation::FireMode::Auto;
    if (unit.WeaponType != WeaponType::None && !unit.IsDecoy && !holdsFire) {
        hint += "\n" + text("fpsOneShot");
    }
    if (unit.IsEngineer) {
        hint += "\n" + Text("fpsEngineer");
    }
    if (unit.IsHarvester) {
        hint += "\n" + Text("fpsHarvester");
    }
    if (unit.IsAir && unit.WeaponType == WeaponType::AARockets) {
        hint += "\n" + Text("fpsOnlyAircraft");
    }
    if (hasGun && !Match::PossessionVehicleConfig::HasTurret(unit)) {
        hint += "\n" + Text("fpsFixedGun");
    }
    return hint;
}

void FpsHud::Update() {
    const GamepadState& pad = desk_.Look.Ui.FreePad();
    if (pad.WentDown(PadButton::North)) {
        Toggle();
    } else if (pad.WentDown(PadButton::East)) {
        desk_.FirstPerson.Leave();
    } else if (pad.WentDown(PadButton::Start) && desk_.FirstPerson.Seat()) {
        // There are no menus around the picture that it could lead to.
        desk_.OpenMenu(true);
    }
    const Presentation::FpsSeat* seat = desk_.FirstPerson.Seat();
    const auto& steered = desk_.Match.Picture()->Steered;
    if (seat && seat->IsPushed() && steered && steered->Speed == 0) {
        Explain(Text(seat->Unit().IsAir ? "groundedByStorm" : seat->Unit().IsDecoy ? "fpsDecoy" : "fpsUnfolded"));
    }
    note_.SetActive(desk_.Now() < noteUntil_);
    const bool isSteering = seat != nullptr;
    if (panel_.IsSelfActive() != isSteering) {
        panel_.SetActive(isSteering);
        // Its ring and its bar would be in the way.
        if (isSteering) {
            steered_ = seat->Key();
            desk_.Controls.Selection.Clear();
            // Nobody gets into a unit while time stands still.
            desk_.OpenMenu(false);
        } else if (const auto unit = desk_.Match.Picture()->View->Find(steered_); unit && unit->IsAlive) {
            desk_.Controls.Selection.SelectUnits({steered_}, false);
        } else {
            Explain(sights_.EndText());
        }
    }
}

}  // namespace Ordovan::UI
