#include "Rules/Orders/Marching/UnitMovement.h"

#include <algorithm>
#include <cmath>

#include "Match/Ground/DirectMovement.h"
#include "Match/Ground/Reversing.h"
#include "Match/Ground/Step.h"
#include "Rules/Orders/Tasks/StructureOrders.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
namespace {

/// Nearer to its goal than this, a unit goes straight for it and heeds nobody.
constexpr double FinalApproach = 4;
/// How much others push a moving unit off its way.
constexpr double PushWhileMoving = 0.6;

/// The least way that counts as getting ahead.
constexpr double StuckMoveThreshold = 0.4;
constexpr double StuckRepathSeconds = 1.2;
constexpr int MaxRepathTries = 3;
constexpr int MaxRescues = 4;
/// What a harvester is told that has given up.
constexpr double GivenUpSeconds = 3;

/// Idle units that stand too near part at this speed.
constexpr double SpreadSpeed = 3.5;
constexpr double LongestSpread = 0.7;
constexpr double LeastPush = 0.05;

}  // namespace

UnitMovement::UnitMovement(MatchAuthority& authority, const UnitGround& ground, Rules::Navigation& navigation,
                           Crowd& crowd, Footwork& footwork, OrderBook& book, const OrderHooks& hooks)
    : authority_(authority),
      ground_(ground),
      crowd_(crowd),
      book_(book),
      hooks_(hooks),
      footwork_(footwork),
      navigation_(navigation),
      ways_(authority.State(), ground, footwork, navigation, book) {}

void UnitMovement::Tick(double dt) {
    crowd_.Refill();
    // Whatever happens during a turn: the others still have theirs.
    std::vector<EntityKey> units;
    for (const auto& [id, record] : book_.All()) {
        units.push_back(record.Key);
    }
    for (const EntityKey& unit : units) {
        if (UnitRecord* record = book_.Find(unit)) {
            TakeTurn(*record, dt, authority_.Now());
        }
    }
    ways_.Ask();
    SpreadIdleUnits(dt);
}

void UnitMovement::TakeTurn(UnitRecord& record, double dt, double now) {
    const MatchState& state = authority_.State();
    const auto unit = state.TryGetLiving(record.Key);
    const UnitDefinition* definition = FactionCatalog::TryUnitFor(state, unit);
    if (!definition) {
        return;
    }
    if (record.Order && (!hooks_.TakesOrders(record.Key) || hooks_.IsImmobile(record.Key))) {
        book_.End(record.Key);
    }
    Walker walker{record, *unit, *definition, UnitGround::HullOf(*definition)};
    if (record.IsMoving()) {
        Move(walker, dt, now);
    }
    // At once where it has arrived, before others push it away.
    const bool isUsedUp = record.Order && hooks_.Structures && !hooks_.Structures->Follow(record, walker.Unit, now);
    if (isUsedUp || record.IsBlank(now)) {
        book_.Forget(unit->Key);
    }
}

void UnitMovement::Move(Walker& walker, double dt, double now) {
    UnitRecord& record = walker.Record;
    const WorldPosition goal = *record.Order->TargetPos;
    if (walker.Body.IsAir && AirGrounded) {
        return;
    }
    if (HasArrived(walker.Unit.Position, goal)) {
        return Arrive(walker);
    }
    if (walker.Body.IsAir) {
        return StepToward(walker, goal, dt);
    }
    if (!ways_.Seek(record, walker.Unit, walker.Definition, now)) {
        return GiveUp(walker, now);
    }
    if (const auto corner = ways_.NextCorner(record.Journey, walker.Unit.Position, walker.Body)) {
        StepToward(walker, *corner, dt);
        WatchProgress(walker, dt, now);
    }
}

void UnitMovement::StepToward(Walker& walker, const WorldPosition& corner, double dt) {
    EntityState& unit = walker.Unit;
    const bool isReversing = book_.IsReversing(walker.Unit.Key);
    const auto ahead = GroundVector::Between(unit.Position, corner);
    const double distance = ahead.Length();
    if (distance == 0) {
        return;
    }
    const double speed =
        walker.Definition.Speed * hooks_.SpeedMultiplier(unit.Key) * (isReversing ? Reversing::SpeedMultiplier : 1);
    const GroundVector step = ahead.Scaled(std::min(1.0, speed * dt / distance));
    const auto isClear = [&](const WorldPosition& from, const WorldPosition& to) {
        return ground_.IsClear(from, to, walker.Body);
    };

    WorldPosition next = unit.Position;
    if (distance > FinalApproach) {
        const WorldPosition push = crowd_.PushOn(unit, walker.Definition);
        const GroundVector way{ahead.X / distance + PushWhileMoving * push.X,
                               ahead.Z / distance + PushWhileMoving * push.Z};
        const WorldPosition aside = way.Scaled(step.Length() / way.Length()).From(unit.Position);
        // Not so far that something comes between it and the next corner.
        if (push != WorldPosition{} && isClear(unit.Position, aside) && isClear(aside, corner)) {
            next = aside;
        }
    }
    if (next == unit.Position) {
        next = TakeStep(unit.Position, step, isClear);
        // Along a wall, or not at all: this way is none.
        walker.Record.Journey.NeedsWay |= next != step.From(unit.Position);
    }
    if (next != unit.Position) {
        // It looks where it goes, even while others push it aside.
        const double heading = ahead.Scaled(isReversing ? -1 : 1).Heading();
        footwork_.Place(unit, walker.Definition, next, heading);
    }
}

void UnitMovement::Arrive(Walker& walker) {
    UnitRecord& record = walker.Record;
    EntityState& unit = walker.Unit;
    UnitOrder& order = *record.Order;
    const WorldPosition goal{order.TargetPos->X, unit.Position.Y, order.TargetPos->Z};
    if (ground_.IsClear(unit.Position, goal, walker.Body)) {
        footwork_.Place(unit, walker.Definition, goal, unit.HeadingRadians);
    }
    auto* move = order.As<Task::Move>();
    if (move && !move->Waypoints.empty()) {
        const Destination next = move->Waypoints.front();
        move->Waypoints.pop_front();
        move->Shown = next.Shown;
        move->Reverse = false;
        order.SharedGoal.reset();
        record.GoTo(next.Goal);
        record.Progress = {};
    } else if (move || order.As<Task::HarvestAuto>()) {
        book_.End(record.Key);
    } else {
        order.SharedGoal.reset();
        record.Stay();
    }
}

void UnitMovement::WatchProgress(Walker& walker, double dt, double now) {
    Progress& progress = walker.Record.Progress;
    EntityState& unit = walker.Unit;
    if (!progress.LastStuckPos || GroundDistance(unit.Position, *progress.LastStuckPos) >= StuckMoveThreshold) {
        progress = {.LastStuckPos = unit.Position, .RepathTries = progress.RepathTries};
        return;
    }
    progress.StuckTime += dt;
    progress.StuckSeconds += dt;
    if (progress.StuckTime <= StuckRepathSeconds) {
        return;
    }
    progress.StuckTime = 0;
    progress.LastStuckPos = unit.Position;
    walker.Record.Journey = {};
    if (++progress.RepathTries <= MaxRepathTries) {
        return;
    }
    progress.RepathTries = 0;
    if (++progress.RescueCount > MaxRescues) {
        return GiveUp(walker, now);
    }
    // Off whatever corner it hangs on.
    if (const auto cell = ground_.Grid().WorldToCell(unit.Position)) {
        WorldPosition middle = ground_.Grid().CellToWorld(*cell).value();
        middle.Y = unit.Position.Y;
        footwork_.Place(unit, walker.Definition, ground_.Sanitize(middle, walker.Body), unit.HeadingRadians);
    }
}

void UnitMovement::GiveUp(const Walker& walker, double now) {
    UnitRecord& record = walker.Record;
    const auto* attack = record.Order->As<Task::Attack>();
    if (attack && !attack->Automatic) {
        // It fights its way there, through whatever is in the way.
        const WorldPosition place = *record.Order->TargetPos;
        return book_.Give(record.Key, {Task::AttackMove{place, attack->Target}, place});
    }
    // Whom it has chosen itself, nobody waits for.
    if (!attack && !record.Order->As<Task::HarvestAuto>() &&
        navigation_.AreJoined(walker.Unit.Position, *record.Order->TargetPos, walker.Body) == false) {
        ShutOut.Raise(walker.Unit);
    }
    const double stuckSeconds = std::max(record.Progress.StuckSeconds, GivenUpSeconds);
    const UnitOrder& order = *record.Order;
    if (order.As<Task::Board>() || order.As<Task::Capture>()) {
        // Perhaps there is a way later.
        record.Stay();
    } else {
        book_.Resume(record.Key);
    }
    record.NextChase = now + UnitRecord::RestFromChases;
    record.Progress = {.StuckSeconds = stuckSeconds};
}

void UnitMovement::SpreadIdleUnits(double dt) {
    const MatchState& state = authority_.State();
    const auto entities = state.SnapshotEntities();
    for (const EntityState& entity : *entities) {
        const UnitDefinition* definition = entity.Key.Kind == EntityKind::Unit && entity.IsAlive() && IsIdle(entity)
                                               ? FactionCatalog::TryUnitFor(state, entity)
                                               : nullptr;
        if (!definition) {
            continue;
        }
        const WorldPosition push = crowd_.PushOn(entity, *definition);
        const double length = GroundVector{push.X, push.Z}.Length();
        if (length <= LeastPush) {
            continue;
        }
        const double factor = std::min(SpreadSpeed * dt, LongestSpread) * std::min(1.0, length) / length;
        const Hull body = UnitGround::HullOf(*definition);
        const auto isClear = [&](const WorldPosition& from, const WorldPosition& to) {
            return ground_.IsClear(from, to, body);
        };
        const WorldPosition aside = TakeStep(entity.Position, GroundVector{push.X, push.Z}.Scaled(factor), isClear);
        if (aside != entity.Position && !LeadsOntoBridge(entity.Position, aside)) {
            EntityState unit = entity;
            footwork_.Place(unit, *definition, aside, unit.HeadingRadians);
        }
    }
}

/// Idle units keep off: others want to cross, and somebody may be shooting it down.
bool UnitMovement::LeadsOntoBridge(const WorldPosition& from, const WorldPosition& to) const {
    return hooks_.Structures && hooks_.Structures->IsOnBridge(to) && !hooks_.Structures->IsOnBridge(from);
}

bool UnitMovement::IsIdle(const EntityState& unit) const {
    if (HasMoveTarget(unit.Key) || !hooks_.TakesOrders(unit.Key) || hooks_.IsImmobile(unit.Key)) {
        return false;
    }
    const auto harvester = hooks_.Harvesters ? hooks_.Harvesters->TryGetSnapshot(unit.Key) : std::nullopt;
    return !harvester || !harvester->IsHarvesting();
}

bool UnitMovement::HasMoveTarget(const EntityKey& unit) const {
    const UnitRecord* record = book_.Find(unit);
    return record && record->IsMoving();
}

void UnitMovement::RequestMove(const EntityKey& unit, const WorldPosition& target) {
    const MatchState& state = authority_.State();
    const auto entity = state.TryGetLiving(unit);
    const UnitDefinition* definition = FactionCatalog::TryUnitFor(state, entity);
    if (!definition) {
        return;
    }
    const WorldPosition goal = ground_.Sanitize(target, UnitGround::HullOf(*definition));
    const UnitOrder* order = book_.OrderOf(unit);
    if (!order || !order->As<Task::HarvestAuto>() || !order->TargetPos || !ground_.SameCell(*order->TargetPos, goal)) {
        book_.Give(unit, {Task::HarvestAuto{}, goal});
    }
}

double UnitMovement::StuckSeconds(const EntityKey& unit) const {
    const UnitRecord* record = book_.Find(unit);
    return record ? record->Progress.StuckSeconds : 0;
}

std::optional<bool> UnitMovement::IsReachable(const WorldPosition& from, const WorldPosition& to) const {
    return navigation_.AreJoined(from, to, UnitGround::HullOf(UnitDefinitions::Get("Harvester")));
}

}  // namespace Ordovan::Rules
