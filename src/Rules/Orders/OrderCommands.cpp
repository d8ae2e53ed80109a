#include "Rules/Orders/OrderCommands.h"

#include <algorithm>

#include "Match/Economy/Takeover.h"
#include "Rules/Orders/Tasks/CarrierOrders.h"
#include "Rules/Orders/Tasks/StructureOrders.h"

namespace Ordovan::Rules {
namespace {

/// From the middle of a building: whoever attacks it is no farther away.
constexpr double HomeRadius = 64;
/// Whoever is sent to a place so near to where others were sent so shortly before goes with them.
constexpr double SamePlaceRadius = 40;
constexpr double SameArmySeconds = 5;

/// The unit has only got out of its carrier to fight, and that is told to go as well.
bool RidesAlong(const UnitRecord* unit, const CommandExecution& execution) {
    using enum CommandKind;
    const CommandKind kind = execution.Request.Kind;
    const UnitOrder* errand = unit ? unit->Errand() : nullptr;
    const auto* board = errand ? errand->As<Task::Board>() : nullptr;
    return (kind == Move || kind == ReverseMove || kind == AttackMove) && board && board->Fight &&
           std::ranges::count(execution.OwnedSelection, board->Transport) > 0;
}

}  // namespace

SafeRefusal OrderCommands::Validate(const CommandExecution& execution) {
    const auto takesMore = [this](const EntityKey& unit) { return book_.TakesMore(unit); };
    if (IsAfterRest(execution.Request.Payload) && std::ranges::none_of(execution.OwnedSelection, takesMore)) {
        return SafeRefusal::OnlyAtOnce;
    }
    const std::vector<Member> group = muster_.MembersOf(execution.OwnedSelection);
    const auto canObey = [&](const Member& member) { return CanObey(member, execution); };
    if (group.empty() || std::ranges::any_of(group, canObey)) {
        return SafeRefusal::None;
    }
    if (std::ranges::any_of(group, [&](const Member& member) { return FindsNoRoom(member, execution); })) {
        return SafeRefusal::UnitLimit;
    }
    const EntityKey* key = TargetOf(execution.Request.Payload);
    const auto target = key ? state_.TryGetEntity(*key) : std::nullopt;
    const BuildingDefinition* building = target ? BuildingDefinitions::TryGet(target->DefinitionId) : nullptr;
    const auto isEngineer = [](const Member& member) { return member.Definition.IsEngineer; };
    return building && !IsForTaking(*building) && std::ranges::all_of(group, isEngineer) ? SafeRefusal::NotForTaking
                                                                                         : SafeRefusal::OutOfTheirPower;
}

bool OrderCommands::CanObey(const Member& member, const CommandExecution& execution) const {
    switch (execution.Request.Kind) {
        case CommandKind::Stop:
        case CommandKind::SetStance:
        case CommandKind::ExitStructure:
            return true;
        case CommandKind::AttackTarget:
            break;
        case CommandKind::AttackStructure:
            if (hooks_.IsOnBridge(std::get<Payload::UnitsAt>(execution.Request.Payload).Position)) {
                break;
            }
            [[fallthrough]];
        default:
            return !member.Definition.IsDecoy && !FindsNoRoom(member, execution);
    }
    const EntityKey* target = TargetOf(execution.Request.Payload);
    return (target && !member.Definition.IsDecoy && combat_.CouldTarget(member.Unit.Key, *target)) ||
           hooks_.Structures->TryOrder(execution, member.Unit);
}

bool OrderCommands::FindsNoRoom(const Member& member, const CommandExecution& execution) const {
    return hooks_.Garrisons->FindsNoRoom(execution, member.Unit);
}

void OrderCommands::Commit(const CommandExecution& execution) {
    const CommandPayload& payload = execution.Request.Payload;
    if (execution.Request.Kind == CommandKind::ExitStructure) {
        return Leave(execution.OwnedSelection);
    }
    if (execution.Request.Kind == CommandKind::SetStance) {
        return SetStance(execution);
    }
    GetReady(execution);
    std::vector<EntityKey> selection(execution.OwnedSelection.begin(), execution.OwnedSelection.end());
    std::erase_if(selection, [&](const EntityKey& unit) { return RidesAlong(book_.Find(unit), execution); });
    const std::vector<Member> all = muster_.MembersOf(selection);
    Mission mission{execution, FormCompany(all, execution)};
    if (IsForDefence(execution)) {
        mission.Company->Hurry();
    }
    std::vector<Member> group;
    for (const Member& member : all) {
        if (!briefing_.TrySendToStructure(member, mission)) {
            group.push_back(member);
        }
    }
    if (const auto* order = std::get_if<Payload::UnitsAt>(&payload)) {
        const WorldPosition place = order->AfterRest ? order->Position : muster_.OnThisSide(order->Position, group);
        mission.Meeting = ground_.Sanitize(place, {.IsVehicle = true});
        muster_.Gather(group, place, mission.Meeting);
    }
    if (mission.Kind() == CommandKind::LoadTransport && !mission.IsAfterRest()) {
        const EntityKey& carrier = std::get<Payload::UnitsTarget>(payload).Target;
        hooks_.Carriers->Halt(carrier, execution.OwnedSelection);
        const WorldPosition place = state_.TryGetEntity(carrier)->Position;
        mission.Meeting = ground_.Sanitize(place, {.IsVehicle = true});
        muster_.Gather(group, place, mission.Meeting);
    }
    for (const Member& member : group) {
        briefing_.Tell(member, mission, &member - group.data());
    }
    if (mission.IsAfterRest()) {
        std::ranges::for_each(group, [&](const Member& member) { briefing_.MarchTogether(member, mission.Company); });
    }
}

std::shared_ptr<Company> OrderCommands::FormCompany(const std::vector<Member>& group,
                                                    const CommandExecution& execution) {
    auto company = Muster::FormCompany(group);
    const CommandPayload& payload = execution.Request.Payload;
    const auto* order = std::get_if<Payload::UnitsAt>(&payload);
    const EntityKey* key = TargetOf(payload);
    const auto target = key ? state_.TryGetLiving(*key) : std::nullopt;
    // Computers know how large their waves are to be.
    if (group.empty() || (!order && !target) || execution.Actor->Namespace() != ActorNamespace::Human) {
        return company;
    }
    const WorldPosition place = order ? order->Position : target->Position;
    const double now = state_.Now();
    std::erase_if(marches_, [now](const March& march) { return march.SentAt + SameArmySeconds < now; });
    const auto same = std::ranges::find_if(marches_, [&](const March& march) {
        return march.Owner == execution.Actor->Owner() && march.Kind == execution.Request.Kind &&
               march.IsAfterRest == IsAfterRest(payload) && GroundDistance(march.Place, place) <= SamePlaceRadius &&
               march.Company->GuideFrom(group.front().Unit.Position, state_);
    });
    if (same != marches_.end()) {
        same->Company->Admit(*company);
        same->SentAt = now;
        return same->Company;
    }
    if (group.size() == CoreLimits::MaxSelection) {
        marches_.push_back(
            {execution.Actor->Owner(), execution.Request.Kind, IsAfterRest(payload), place, now, company});
    }
    return company;
}

bool OrderCommands::IsForDefence(const CommandExecution& execution) const {
    const auto* order = std::get_if<Payload::UnitsAt>(&execution.Request.Payload);
    const EntityKey* key = TargetOf(execution.Request.Payload);
    const auto target = key ? state_.TryGetLiving(*key) : std::nullopt;
    if (!order && !target) {
        return false;
    }
    const WorldPosition place = order ? order->Position : target->Position;
    const auto entities = state_.SnapshotEntities();
    return std::ranges::any_of(*entities, [&](const EntityState& entity) {
        return entity.Key.Kind == EntityKind::Building && GroundDistance(entity.Position, place) <= HomeRadius &&
               state_.TeamOf(entity.Owner) == execution.Actor->Team() &&
               !BuildingDefinitions::Has(entity.DefinitionId, &BuildingDefinition::IsWall);
    });
}

void OrderCommands::GetReady(const CommandExecution& execution) {
    hooks_.Garrisons->SendOut(execution);
    if (std::holds_alternative<Payload::UnitsAt>(execution.Request.Payload) ||
        execution.Request.Kind == CommandKind::Scatter) {
        std::ranges::for_each(execution.OwnedSelection, hooks_.PackUp);
    }
}

void OrderCommands::SetStance(const CommandExecution& execution) {
    for (const EntityKey& unit : execution.OwnedSelection) {
        if (!hooks_.IsPassive(unit)) {
            book_.SetStance(unit, std::get<Payload::UnitsStance>(execution.Request.Payload).Stance);
        }
    }
}

void OrderCommands::Leave(std::span<const EntityKey> selection) {
    const auto isPassive = [this](const EntityKey& unit) { return hooks_.IsPassive(unit); };
    if (std::ranges::none_of(selection, isPassive)) {
        hooks_.Garrisons->Leave(selection);
    }
}

void OrderCommands::SendTo(const EntityKey& unit, const WorldPosition& place,
                           const std::optional<WorldPosition>& rallyPoint) {
    if (const auto member = muster_.TryMember(unit)) {
        const WorldPosition shown = ground_.OnLand(place, member->Body);
        const UnitTask task =
            member->Definition.Damage > 0 ? UnitTask(Task::AttackMove{shown}) : Task::Move{.Shown = shown};
        book_.Give(unit, {.Task = task,
                          .TargetPos = ground_.Sanitize(place, member->Body),
                          .BuildingAt = member->Definition.IsEngineer ? rallyPoint : std::nullopt});
        // Nobody uses up an engineer who may have been trained for something else.
        const auto house = rallyPoint && !member->Definition.IsEngineer
                               ? hooks_.Structures->TryEnter(*rallyPoint, {}, member->Unit)
                               : std::nullopt;
        if (house) {
            book_.Append(unit, *house);
        }
    }
}

}  // namespace Ordovan::Rules
