#include "Rules/Orders/OrderCommands.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "Base/Angles.h"
#include "Base/Numbers.h"
#include "Base/Trigonometry.h"
#include "Match/Economy/Takeover.h"
#include "Match/Entities/GroundVector.h"
#include "Match/Ground/Reversing.h"
#include "Rules/Harvesting/HarvesterRules.h"
#include "Rules/Navigation/Formation.h"
#include "Rules/Orders/Marching/GatheringGround.h"
#include "Rules/Orders/Tasks/CarrierOrders.h"
#include "Rules/Orders/Tasks/FindBuilding.h"
#include "Rules/Orders/Tasks/StructureOrders.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
namespace {

/// Between two units of a group that has arrived.
constexpr double FormationSpacing = 6;
/// Dogs stay that far from an enemy whom they can't hurt.
constexpr double LookOnDistance = 28;
/// An aircraft goes on fighting so near to where it was sent from.
constexpr double PatrolRadius = 64;
/// From the middle of a building: whoever attacks it is no farther away.
constexpr double HomeRadius = 64;
constexpr double ScatterDistance = 12;
constexpr double ScatterDegrees = 137.5;

/// The goal lies so near and so far behind the vehicle that it backs up instead of turning.
bool ShouldAutoReverse(const EntityState& unit, const WorldPosition& goal) {
    const auto way = GroundVector::Between(unit.Position, goal);
    const double distance = way.Length();
    if (distance < 1e-6 || distance > Reversing::MaxDistance) {
        return false;
    }
    return GroundVector::Facing(unit.HeadingRadians).Dot(way) / distance <= Reversing::ConeCos;
}

/// Harvesters and others without a weapon run away from an army, and don't wait for it.
bool CanOnlyFlee(const EntityState& enemy) {
    const UnitDefinition* unit = UnitDefinitions::TryGet(enemy.DefinitionId);
    return unit && unit->Damage <= 0;
}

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
    const std::vector<Member> group = MembersOf(execution.OwnedSelection);
    const auto canObey = [&](const Member& member) { return CanObey(member, execution); };
    if (group.empty() || std::ranges::any_of(group, canObey)) {
        return SafeRefusal::None;
    }
    if (std::ranges::any_of(group, [&](const Member& member) { return FindsNoRoom(member, execution); })) {
        return SafeRefusal::UnitLimit;
    }
    const EntityKey* key = TargetOf(execution.Request.Payload);
    const auto target = key ? authority_.State().TryGetEntity(*key) : std::nullopt;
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
            if (IsForBridge(execution)) {
                break;
            }
            [[fallthrough]];
        default:
            return !member.Definition.IsDecoy && !FindsNoRoom(member, execution);
    }
    const EntityKey* target = TargetOf(execution.Request.Payload);
    return (target && !member.Definition.IsDecoy && combat_.CouldTarget(member.Unit.Key, *target)) ||
           (hooks_.Structures && hooks_.Structures->TryOrder(execution, member.Unit));
}

bool OrderCommands::IsForBridge(const CommandExecution& execution) const {
    return hooks_.Structures &&
           hooks_.Structures->IsOnBridge(std::get<Payload::UnitsAt>(execution.Request.Payload).Position);
}

bool OrderCommands::FindsNoRoom(const Member& member, const CommandExecution& execution) const {
    return hooks_.Structures && hooks_.Structures->FindsNoRoom(execution, member.Unit);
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
    const std::vector<Member> all = MembersOf(selection);
    Mission mission{execution, FormCompany(all)};
    if (IsForDefence(execution)) {
        mission.Company->Hurry();
    }
    std::vector<Member> group;
    for (const Member& member : all) {
        if (!TrySendToStructure(member, mission)) {
            group.push_back(member);
        }
    }
    if (const auto* order = std::get_if<Payload::UnitsAt>(&payload)) {
        const WorldPosition place = order->AfterRest ? order->Position : OnThisSide(order->Position, group);
        mission.Meeting = ground_.Sanitize(place, {.IsVehicle = true});
        Gather(group, place, mission.Meeting);
    }
    if (mission.Kind() == CommandKind::LoadTransport && !mission.IsAfterRest() && hooks_.Carriers) {
        hooks_.Carriers->Halt(std::get<Payload::UnitsTarget>(payload).Target, execution.OwnedSelection);
    }
    for (const Member& member : group) {
        Obey(member, mission, &member - group.data());
    }
    if (mission.IsAfterRest()) {
        std::ranges::for_each(group, [&](const Member& member) { MarchTogether(member, mission.Company); });
    }
}

void OrderCommands::Obey(const Member& member, const Mission& mission, std::ptrdiff_t number) {
    switch (mission.Kind()) {
        case CommandKind::Scatter:
            return Scatter(member, number);
        case CommandKind::AttackTarget:
            return Attack(member, mission);
        case CommandKind::Stop:
            return Stop(member, mission);
        case CommandKind::AttackMove:
            return AttackMove(member, mission);
        case CommandKind::Move:
        case CommandKind::ReverseMove:
        case CommandKind::EnterStructure:
            return Move(member, mission);
        case CommandKind::AttackStructure:
            if (!IsForBridge(mission.Command)) {
                AttackMove(member, mission);
            } else if (member.Definition.Damage <= 0) {
                // A dog can't help, and stays off what the others shoot down.
                ComeBehind(member, mission, {mission.Company, member.Unit.Position, mission.Meeting});
            }
            return;
        default:
            // Whoever can't ride stays when the others get in.
            return;
    }
}

bool OrderCommands::IsForDefence(const CommandExecution& execution) const {
    const MatchState& state = authority_.State();
    const auto* order = std::get_if<Payload::UnitsAt>(&execution.Request.Payload);
    const EntityKey* key = TargetOf(execution.Request.Payload);
    const auto target = key ? state.TryGetLiving(*key) : std::nullopt;
    if (!order && !target) {
        return false;
    }
    const WorldPosition place = order ? order->Position : target->Position;
    const auto entities = state.SnapshotEntities();
    return std::ranges::any_of(*entities, [&](const EntityState& entity) {
        return entity.Key.Kind == EntityKind::Building && GroundDistance(entity.Position, place) <= HomeRadius &&
               state.TeamOf(entity.Owner) == execution.Actor->Team() &&
               !BuildingDefinitions::Has(entity.DefinitionId, &BuildingDefinition::IsWall);
    });
}

std::shared_ptr<Company> OrderCommands::FormCompany(const std::vector<Member>& group) {
    std::vector<EntityKey> fighters;
    std::vector<const EntityState*> walkers;
    const bool isLed =
        std::ranges::any_of(group, [](const Member& member) { return Company::MayLead(member.Definition); });
    for (const Member& member : group) {
        // Decoys only look like it.
        if (member.Definition.Damage > 0 && !member.Definition.IsDecoy &&
            (!isLed || Company::MayLead(member.Definition))) {
            fighters.push_back(member.Unit.Key);
            // Carriers hurry on to wherever their soldiers are needed.
            if (!member.Body.IsAir && !member.Definition.IsTransport) {
                walkers.push_back(&member.Unit);
            }
        }
    }
    // Whoever is in their middle leads the others.
    WorldPosition middle;
    for (const EntityState* walker : walkers) {
        middle.X += walker->Position.X / static_cast<double>(walkers.size());
        middle.Z += walker->Position.Z / static_cast<double>(walkers.size());
    }
    std::ranges::stable_sort(walkers, {},
                             [&](const EntityState* walker) { return GroundDistance(walker->Position, middle); });
    std::vector<EntityKey> core;
    std::ranges::transform(walkers, std::back_inserter(core), &EntityState::Key);
    return std::make_shared<Company>(std::move(fighters), std::move(core));
}

void OrderCommands::GetReady(const CommandExecution& execution) {
    if (hooks_.Structures) {
        hooks_.Structures->SendOut(execution);
    }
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

std::optional<OrderCommands::Member> OrderCommands::TryMember(const EntityKey& unit) const {
    const MatchState& state = authority_.State();
    const auto entity = state.TryGetLiving(unit);
    const UnitDefinition* definition = FactionCatalog::TryUnitFor(state, entity);
    if (!definition || hooks_.IsPassive(unit)) {
        return std::nullopt;
    }
    return Member{*entity, *definition, UnitGround::HullOf(*definition)};
}

std::vector<OrderCommands::Member> OrderCommands::MembersOf(std::span<const EntityKey> selection) const {
    std::vector<Member> members;
    for (const EntityKey& unit : selection) {
        if (const auto member = TryMember(unit)) {
            members.push_back(*member);
        }
    }
    return members;
}

WorldPosition OrderCommands::OnThisSide(const WorldPosition& place, const std::vector<Member>& group) const {
    const auto walker = std::ranges::find_if(group, [](const Member& member) { return !member.Body.IsAir; });
    const WorldPosition shore = walker != group.end() ? ground_.OnThisSide(place, walker->Unit.Position) : place;
    return shore == place ? place : GatheringGround(ground_, shore).TakeNearest(place);
}

void OrderCommands::Gather(std::vector<Member>& group, const WorldPosition& center,
                           const WorldPosition& groupGoal) const {
    if (group.empty()) {
        return;
    }
    std::vector<EntityKey> keys;
    for (const Member& member : group) {
        keys.push_back(member.Unit.Key);
    }
    // As a whole on the map, so that nobody is squeezed against its edge.
    const double reach = (std::ceil(std::sqrt(group.size())) - 1) * FormationSpacing / 2;
    const OccupancyGrid& grid = ground_.Grid();
    const WorldPosition middle{Clamp(center.X, reach, grid.MapWidth() - reach), center.Y,
                               Clamp(center.Z, reach, grid.MapHeight() - reach)};
    const std::vector<FormationSlot> slots = CreateFormation(keys, middle, FormationSpacing);

    GatheringGround gathering(ground_, groupGoal);
    std::vector<Member*> crowdedOut;
    for (Member& member : group) {
        member.Goal = std::ranges::find(slots, member.Unit.Key, &FormationSlot::Key)->Goal;
        member.Shown = ground_.OnLand(member.Goal, member.Body);
        if (!member.Body.IsAir && !gathering.TryTake(member.Goal)) {
            crowdedOut.push_back(&member);
        }
    }
    for (Member* member : crowdedOut) {
        member->Goal = gathering.TakeNearest(member->Goal);
    }
    for (Member& member : group) {
        member.Goal = ground_.Sanitize(member.Goal, member.Body);
    }
}

void OrderCommands::Leave(std::span<const EntityKey> selection) {
    const auto isPassive = [this](const EntityKey& unit) { return hooks_.IsPassive(unit); };
    if (hooks_.Structures && std::ranges::none_of(selection, isPassive)) {
        hooks_.Structures->Leave(selection);
    }
}

bool OrderCommands::TrySendToStructure(const Member& member, const Mission& mission) {
    const auto order = hooks_.Structures ? hooks_.Structures->TryOrder(mission.Command, member.Unit) : std::nullopt;
    if (order) {
        Send(member, mission, *order);
    }
    return order.has_value();
}

void OrderCommands::Stop(const Member& member, const Mission& mission) {
    book_.End(member.Unit.Key);
    // Orders to an army stop no harvester for good that was selected with it.
    if (member.Definition.IsHarvester && hooks_.Harvesters && mission.Company->Fighters().empty()) {
        hooks_.Harvesters->NotifyStop(member.Unit.Key);
    }
}

void OrderCommands::Move(const Member& member, const Mission& mission) {
    const CommandKind kind = mission.Kind();
    // Where it will stand after the rest, nobody knows yet.
    const bool reverses = kind == CommandKind::ReverseMove || (kind == CommandKind::Move && !mission.IsAfterRest() &&
                                                               ShouldAutoReverse(member.Unit, member.Goal));
    const WorldPosition& place = mission.Place();
    const auto building = FindBuilding(authority_.State(), ground_.Grid(), place);
    const bool isToDepot = building && IsDepotOf(member.Unit, *building);
    // Whoever flees or comes home waits for nobody.
    const bool isIntoDark = kind == CommandKind::Move && !hooks_.IsInSight(mission.Team(), place);
    const Task::Move move{.Shown = member.Shown,
                          .Reverse = reverses && member.Definition.IsGroundVehicle(),
                          .Depot = isToDepot ? std::optional(building->Key) : std::nullopt,
                          .Company = isIntoDark ? mission.Company : nullptr,
                          .Group = mission.Company};
    Send(member, mission, {move, member.Goal, mission.Meeting});
    // One that is sent to a depot with others may need no repair.
    const bool isForOthers = isToDepot || !mission.Company->Fighters().empty();
    if (member.Definition.IsHarvester && hooks_.Harvesters && isForOthers && !mission.IsAfterRest()) {
        hooks_.Harvesters->NotifyCalledAlong(member.Unit.Key);
    }
}

void OrderCommands::AttackMove(const Member& member, const Mission& mission) {
    const WorldPosition& place = mission.Place();
    const bool isForBuilding = mission.Kind() == CommandKind::AttackStructure;
    const auto building = isForBuilding ? FindBuilding(authority_.State(), ground_.Grid(), place) : std::nullopt;
    if (building && member.Definition.IsTransport && mission.Company->IsOnGround() && hooks_.Structures &&
        hooks_.Structures->CanTake(member.Unit, building->Key)) {
        // The others fight: it would lose its engineer.
        return ComeBehind(member, mission, {mission.Company, member.Unit.Position, member.Shown, place});
    }
    if (member.Definition.Damage > 0) {
        UnitOrder order{
            Task::AttackMove{member.Shown, isForBuilding ? std::optional(place) : std::nullopt, mission.Company},
            member.Goal, mission.Meeting};
        // Whoever is shooting at somebody on its way goes on with that: it would meet them again at its next step.
        return IsInFight(member.Unit.Key) && !mission.IsAfterRest()
                   ? book_.ReplaceRest(member.Unit.Key, std::move(order))
                   : Send(member, mission, std::move(order));
    }
    const auto captureAt = member.Definition.IsEngineer ? std::optional(place) : std::nullopt;
    if (mission.Company->Fighters().empty()) {
        const auto back = std::make_shared<const UnitOrder>(UnitOrder{Task::GetAway{}, member.Unit.Position});
        const Task::Move move{.Shown = member.Shown, .CaptureAt = captureAt, .IfGone = isForBuilding ? back : nullptr};
        Send(member, mission, {move, member.Goal, mission.Meeting});
    } else {
        ComeBehind(member, mission, {mission.Company, member.Unit.Position, member.Shown, captureAt});
    }
}

void OrderCommands::ComeBehind(const Member& member, const Mission& mission, Task::Escort escort) {
    // A harvester would be there before them: it goes on with its work.
    if (!member.Definition.IsHarvester) {
        Send(member, mission, {std::move(escort)});
    }
}

bool OrderCommands::IsInFight(const EntityKey& unit) const {
    const auto* attack = book_.Doing<Task::Attack>(unit);
    return attack && attack->IsAutomatic() && combat_.CanAttack(unit, attack->Target);
}

/// Apart in all directions, the same each time. Afterwards, everybody goes on with what they were doing.
void OrderCommands::Scatter(const Member& member, std::ptrdiff_t number) {
    const double angle = ToRadians(static_cast<double>(number) * ScatterDegrees);
    const WorldPosition& from = member.Unit.Position;
    const WorldPosition place{from.X + ScatterDistance * Cos(angle), from.Y, from.Z + ScatterDistance * Sin(angle)};
    book_.PutOff(member.Unit.Key);
    book_.Change(member.Unit.Key, {Task::GetAway{}, ground_.Sanitize(place, member.Body)});
}

void OrderCommands::Attack(const Member& member, const Mission& mission) {
    const MatchState& state = authority_.State();
    const EntityState& unit = member.Unit;
    const auto target = state.TryGetLiving(std::get<Payload::UnitsTarget>(mission.Command.Request.Payload).Target);
    const UnitDefinition& definition = member.Definition;
    if (target && CanOnlyFlee(*target)) {
        mission.Company->Hurry();
    }
    if (target && definition.Damage <= 0 && !mission.Company->Fighters().empty()) {
        return ComeBehind(member, mission, {mission.Company, unit.Position, target->Position});
    }
    const auto shooter = target ? combat_.TryShooter(unit.Key) : std::nullopt;
    if (!shooter) {
        return;
    }
    if (!combat_.CouldTarget(*shooter, *target)) {
        if (definition.TargetsOnly && !UnitDefinitions::Has(target->DefinitionId, &UnitDefinition::IsAir)) {
            ComeAlong(member, mission, hooks_.LastSeen(shooter->Team, target->Key).value_or(target->Position));
        }
        return;
    }
    const auto seen = combat_.CanTarget(*shooter, *target) ? std::optional(target->Position)
                                                           : hooks_.LastSeen(shooter->Team, target->Key);
    if (!seen) {
        return;
    }
    const bool isNear = !mission.IsAfterRest() && (combat_.CanAttack(*shooter, *target) ||
                                                   GroundDistance(unit.Position, *seen) < shooter->Weapon.MinRange);
    const auto goal = isNear || hooks_.IsGarrisoned(unit.Key)
                          ? std::nullopt
                          : std::optional(ground_.Sanitize(*seen, member.Body, unit.Position));
    const bool isAboveUs = !member.Body.IsAir && UnitDefinitions::Has(target->DefinitionId, &UnitDefinition::IsAir);
    Task::Attack attack{.Target = target->Key, .LastSeen = seen};
    if (isAboveUs) {
        attack.Airspace = seen;
    } else if (!definition.TargetsOnly) {
        // Dogs run for their prey.
        attack.Company = mission.Company;
    }
    Send(member, mission, {std::move(attack), goal});
}

void OrderCommands::ComeAlong(const Member& member, const Mission& mission, const WorldPosition& enemy) {
    const WorldPosition place = GroundVector::Between(enemy, member.Unit.Position).AtMost(LookOnDistance).From(enemy);
    Send(member, mission,
         {Task::AttackMove{.Shown = ground_.OnLand(place, member.Body), .Company = mission.Company},
          ground_.Sanitize(place, member.Body)});
}

void OrderCommands::MarchTogether(const Member& member, const std::shared_ptr<Company>& company) {
    UnitRecord* record = book_.Find(member.Unit.Key);
    const UnitOrder* last = record && !record->Next.empty() ? &record->Next.back() : nullptr;
    const auto goal = last && company->Includes(*last) ? last->Goal() : std::nullopt;
    if (!goal) {
        return;
    }
    const auto join = [&](UnitOrder& order) {
        auto* move = order.As<Task::Move>();
        // Whoever withdraws first, or needs repair, waits for nobody.
        if (move && !move->Reverse && !move->Depot && order.TargetPos &&
            GroundDistance(*order.TargetPos, *goal) < GroundDistance(member.Unit.Position, *goal)) {
            move->Company = company;
        }
    };
    join(*record->Order);
    std::ranges::for_each(record->Next, join);
}

void OrderCommands::Send(const Member& member, const Mission& mission, UnitOrder order) {
    const EntityKey& unit = member.Unit.Key;
    const auto place = order.SharedGoal ? order.SharedGoal : order.TargetPos;
    const WorldPosition home = book_.LastPlaceOf(member.Unit);
    const bool isWithArmy = order.MarchesWith() && order.MarchesWith()->IsOnGround();
    bool hasBegun = true;
    if (!mission.IsAfterRest()) {
        book_.Redirect(member.Unit, std::move(order));
    } else {
        // To take the control point where it stands is also something that it does.
        const UnitRecord* record = book_.Find(unit);
        const bool mayTakePoint = !member.Body.IsAir && !member.Definition.IsHarvester && (!record || record->IsIdle());
        const WorldPosition& here = member.Unit.Position;
        if (mayTakePoint && hooks_.IsTakingPoint(here, mission.Team()).value_or(false)) {
            book_.Give(unit, {Task::TakePoint{here, authority_.Now()}});
        }
        hasBegun = book_.Append(unit, std::move(order));
    }
    const bool isForAttack =
        mission.Kind() == CommandKind::AttackTarget || mission.Kind() == CommandKind::AttackStructure;
    if (member.Body.IsAir && !isWithArmy && isForAttack) {
        // Over the enemy's base, it wouldn't last long. Near its own, there may be others to shoot, and for fighters
        // everywhere.
        const bool mayFight = !place || GroundDistance(*place, home) <= PatrolRadius || member.Definition.HuntsAircraft;
        book_.Append(unit, {mayFight ? UnitTask(Task::GoBack{}) : Task::GetAway{}, home});
    }
    if (!hasBegun) {
        return;
    }
    if (member.Definition.IsHarvester && hooks_.Harvesters) {
        hooks_.Harvesters->NotifyManualMove(unit, *place);
    }
    if (member.Definition.IsTransport && hooks_.Carriers) {
        hooks_.Carriers->Leave(unit, authority_.Now());
    }
}

void OrderCommands::SendTo(const EntityKey& unit, const WorldPosition& place,
                           const std::optional<WorldPosition>& rallyPoint) {
    if (const auto member = TryMember(unit)) {
        const WorldPosition shown = ground_.OnLand(place, member->Body);
        const auto captureAt = member->Definition.IsEngineer ? rallyPoint : std::nullopt;
        const UnitTask task = member->Definition.Damage > 0 ? UnitTask(Task::AttackMove{shown})
                                                            : Task::Move{.Shown = shown, .CaptureAt = captureAt};
        book_.Give(unit, {task, ground_.Sanitize(place, member->Body)});
        // Nobody uses up an engineer who may have been trained for something else.
        const auto house = rallyPoint && !member->Definition.IsEngineer && hooks_.Structures
                               ? hooks_.Structures->TryEnter(*rallyPoint, {}, member->Unit)
                               : std::nullopt;
        if (house) {
            book_.Append(unit, *house);
        }
    }
}

}  // namespace Ordovan::Rules
