#include "Input/OrderDesk.h"

#include <algorithm>
#include <utility>

#include "Definitions/BuildingDefinitions.h"
#include "Definitions/UnitDefinitions.h"
#include "Input/OrderPoints.h"
#include "Match/Entities/IdsOf.h"

namespace Ordovan::Input {

using Match::CommandKind;
using Match::CommandPayload;
using Match::EntityKey;
using Match::EntityKind;
namespace Payload = Match::Payload;

namespace {

bool IsTransport(const VisibleEntity& entity) {
    return UnitDefinitions::Has(entity.DefinitionId, &UnitDefinition::IsTransport);
}

bool CanUnload(const VisibleEntity& entity) {
    const UnitDefinition* unit = UnitDefinitions::TryGet(entity.DefinitionId);
    return unit && (unit->IsTransport || unit->IsSupplyTruck || unit->IsDecoy);
}

bool HasAbility(const VisibleEntity& entity) {
    const UnitDefinition* unit = UnitDefinitions::TryGet(entity.DefinitionId);
    return unit && !unit->Ability.Empty();
}

}  // namespace

bool OrderDesk::Submit(CommandKind kind, CommandPayload payload) {
    return player_.Match.Submit(kind, std::move(payload)).Status == Match::CommandStatus::Queued;
}

std::vector<std::int64_t> OrderDesk::SelectedIds() const {
    return IdsOf(selection_.SelectedUnits());
}

std::vector<EntityKey> OrderDesk::SelectedWhere(const Selector::Filter& test) const {
    const auto own = selector_.OwnUnits();
    std::vector<EntityKey> units;
    for (const EntityKey& unit : selection_.SelectedUnits()) {
        const auto found = own.find(unit);
        if (found != own.end() && test(*found->second)) {
            units.push_back(unit);
        }
    }
    return units;
}

OrderModifiers OrderDesk::TakeModifiers() {
    const OrderModifiers next = std::exchange(Next, {});
    return {Held.AttackMove || next.AttackMove, Held.Queue || next.Queue, Held.Reverse || next.Reverse,
            Held.ForceFire || next.ForceFire};
}

void OrderDesk::OrderAt(const Engine::Vector2& pointer) {
    const OrderModifiers modifiers = TakeModifiers();
    selector_.Reconcile();
    const auto ground = player_.Camera.TryScreenToGround(pointer);
    if (selection_.SelectedUnits().empty()) {
        if (ground) {
            GatherAt(*ground);
        }
        return;
    }
    const VisibleEntity* target =
        selector_.PickAt(pointer, [](const VisibleEntity& entity) { return entity.Key.Kind != EntityKind::Resource; });
    const bool isOwn = target && selector_.IsOwn(*target);
    if (isOwn && IsTransport(*target) && TryOrderTransport(*target)) {
        return;
    }
    if (!target || isOwn) {
        if (ground) {
            OrderToGround(*ground, modifiers);
        }
    } else if (target->Team == player_.Player.Team ||
               BuildingDefinitions::Has(target->DefinitionId, &BuildingDefinition::IsMine)) {
        Submit(CommandKind::Move, Payload::UnitsAt{SelectedIds(), target->Position});
    } else if (target->IsRemembered) {
        // Nobody can aim at it from here. Whoever goes there will see.
        SubmitToGround(modifiers.AttackMove ? CommandKind::AttackMove : CommandKind::AttackStructure, target->Position,
                       true);
    } else if (Submit(CommandKind::AttackTarget, Payload::UnitsTarget{SelectedIds(), target->Key}) &&
               GroundOrderIssued) {
        GroundOrderIssued(target->Position, true);
    }
}

bool OrderDesk::TryOrderTransport(const VisibleEntity& transport) {
    const auto& selected = selection_.SelectedUnits();
    if (std::ranges::find(selected, transport.Key) != selected.end() &&
        SelectedWhere(IsTransport).size() == selected.size()) {
        Submit(CommandKind::UnloadTransport, Payload::Entity{transport.Key});
        return true;
    }
    if (!selector_.SoldiersAreSelected()) {
        return false;
    }
    auto ids = SelectedIds();
    std::erase(ids, transport.Key.Id);
    Submit(CommandKind::LoadTransport, Payload::UnitsTarget{std::move(ids), transport.Key});
    return true;
}

void OrderDesk::OrderToGround(const Match::WorldPosition& point, const OrderModifiers& modifiers) {
    const auto view = player_.Match.Picture()->View;
    const Match::BridgeSnapshot* bridge = BridgeAt(*view, point);
    if (bridge && !bridge->Destroyed && modifiers.ForceFire) {
        SubmitToGround(CommandKind::AttackStructure, point, true);
    } else if (modifiers.IsPlain() && ((bridge && bridge->Destroyed) || GarrisonAt(*view, point))) {
        SubmitToGround(CommandKind::EnterStructure, point, false);
    } else {
        March(point, modifiers);
    }
}

void OrderDesk::March(const Match::WorldPosition& point, const OrderModifiers& modifiers) {
    const CommandKind kind = modifiers.Reverse      ? CommandKind::ReverseMove
                             : modifiers.AttackMove ? CommandKind::AttackMove
                             : modifiers.Queue      ? CommandKind::QueueMove
                                                    : CommandKind::Move;
    SubmitToGround(kind, point, modifiers.AttackMove);
}

bool OrderDesk::GatherAt(const Match::WorldPosition& point) {
    const auto& entities = player_.Entities.GetVisibleEntities();
    const auto building = std::ranges::find(entities, selection_.SelectedBuilding(), &VisibleEntity::Key);
    const bool isSet = building != entities.end() && !UnitDefinitions::ProducedAt(building->DefinitionId).empty() &&
                       Submit(CommandKind::SetRallyPoint, Payload::BuildingAt{building->Key, point});
    if (isSet && GroundOrderIssued) {
        GroundOrderIssued(point, false);
    }
    return isSet;
}

bool OrderDesk::SendTo(const Match::WorldPosition& place) {
    selector_.Reconcile();
    const OrderModifiers modifiers = TakeModifiers();
    if (selection_.SelectedUnits().empty()) {
        return GatherAt(place);
    }
    March(place, modifiers);
    return true;
}

bool OrderDesk::UseSpecialAbility(Name ability) {
    auto ids = IdsOf(SelectedWhere([&](const VisibleEntity& entity) {
        const UnitDefinition* unit = UnitDefinitions::TryGet(entity.DefinitionId);
        return unit && unit->SpecialAbility == ability;
    }));
    return !ids.empty() &&
           Submit(CommandKind::UseUnitAbility, Payload::UnitsAbility{std::move(ids), ability.ToString()});
}

void OrderDesk::SubmitToGround(CommandKind kind, const Match::WorldPosition& point, bool attack) {
    if (Submit(kind, Payload::UnitsAt{SelectedIds(), point}) && GroundOrderIssued) {
        GroundOrderIssued(point, attack);
    }
}

bool OrderDesk::Carry(PlayerIntent intent) {
    switch (intent) {
        case PlayerIntent::Stop:
            return Submit(CommandKind::Stop, Payload::Units{SelectedIds()});
        case PlayerIntent::Scatter:
            return Submit(CommandKind::Scatter, Payload::Units{SelectedIds()});
        case PlayerIntent::Unload:
            return UnloadSelected();
        case PlayerIntent::Ability: {
            auto ids = IdsOf(SelectedWhere(HasAbility));
            return !ids.empty() && Submit(CommandKind::UseUnitAbility, Payload::UnitsAbility{std::move(ids), {}});
        }
        default:
            return false;
    }
}

bool OrderDesk::UnloadSelected() {
    bool any = false;
    for (const EntityKey& carrier : SelectedWhere(CanUnload)) {
        any |= Submit(CommandKind::UnloadTransport, Payload::Entity{carrier});
    }
    auto soldiers = IdsOf(SelectedWhere(&VisibleEntity::IsGarrisoned));
    if (!soldiers.empty()) {
        any |= Submit(CommandKind::ExitStructure, Payload::Units{std::move(soldiers)});
    }
    return any;
}

}  // namespace Ordovan::Input
