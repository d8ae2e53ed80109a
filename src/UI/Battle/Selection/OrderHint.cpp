#include "UI/Battle/Selection/OrderHint.h"

#include <algorithm>

#include "Definitions/UnitDefinitions.h"

namespace Ordovan::UI {

using Core::EntityKind;
using Engine::Vector2;

namespace {

constexpr double Period = 0.05;

}  // namespace

OrderHint::OrderHint(const BattleDesk& desk)
    : desk_(desk),
      canvas_(desk.Look.AddCanvas("Order hint", Layer::Hud)),
      text_(desk.Look.AddPhrase(*canvas_, Type::Caption, "",
                                Engine::Placement::At(Engine::Anchor::BottomLeft, {0, 0}, {160, 18}))) {}

void OrderHint::Update() {
    const double now = desk_.Scene.Camera.GetScene().Time().UnscaledNow;
    if (now < nextLook_) {
        return;
    }
    nextLook_ = now + Period;
    const auto hint = Find();
    text_.SetActive(hint.has_value());
    if (hint) {
        text_.SetKey(hint->Key);
        text_.SetColor(hint->Color);
        text_.SetPosition((desk_.Controls.PointerPosition() + Vector2(16, -30)) / canvas_->Scale());
    }
}

std::optional<OrderHint::Hint> OrderHint::Find() const {
    const Input::PlayerControls& controls = desk_.Controls;
    if (controls.Selection.SelectedUnits().empty() || controls.Tool() || controls.DragBox().IsActive) {
        return std::nullopt;
    }
    const auto picture = desk_.Match.Picture();
    const Core::PlayerSeat& player = picture->Player;
    const auto key = controls.PointedAt();
    const auto entity = key ? picture->View->Find(*key) : nullptr;
    if (!entity || entity->Key.Kind == EntityKind::Resource) {
        return std::nullopt;
    }
    if (entity->Owner != player.Owner && entity->Team != player.Team) {
        const bool captures = entity->Key.Kind == EntityKind::Building && IsEngineerSelected();
        return captures ? Hint{"captureHint", Palette::Warning} : Hint{"attackHint", Palette::Bad};
    }
    const UnitDefinition* unit = UnitDefinitions::TryGet(entity->DefinitionId);
    return unit && unit->IsTransport ? std::optional(Hint{"loadHint", desk_.Look.Accent}) : std::nullopt;
}

bool OrderHint::IsEngineerSelected() const {
    return std::ranges::any_of(desk_.Controls.Selecting.OwnUnits(), [&](const auto& unit) {
        return UnitDefinitions::Has(unit.second->DefinitionId, &UnitDefinition::IsEngineer) &&
               std::ranges::count(desk_.Controls.Selection.SelectedUnits(), unit.first);
    });
}

}  // namespace Ordovan::UI
