#include "Rules/Orders/Marching/UnitMovement.h"

#include <algorithm>
#include <cmath>

#include "Match/Ground/DirectMovement.h"
#include "Match/Ground/Reversing.h"
#include "Match/Ground/Step.h"
#include "Rules/Harvesting/HarvesterRules.h"
#include "Rules/Orders/Marching/Company.h"
#include "Rules/Orders/Tasks/CarrierOrders.h"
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
constexpr double RestFromChases = 10;

}  // namespace

UnitMovement::UnitMovement(const MatchState& state, const UnitGround& ground, Rules::Navigation& navigation,
                           Crowd& crowd, Footwork& footwork, OrderBook& book, const OrderHooks& hooks)
    : state_(state),
      ground_(ground),
      crowd_(crowd),
      book_(book),
      hooks_(hooks),
      footwork_(footwork),
      navigation_(navigation),
      ways_(state, ground, footwork, navigation, book),
      stopovers_(state, ground, navigation, book, hooks),
      escorts_(state, ground, crowd, book, hooks) {}

void UnitMovement::Tick(double dt) {
    crowd_.Refill();
    // Whatever happens during a turn: the others still have theirs.
    std::vector<EntityKey> units;
    for (const auto& [id, record] : book_.All()) {
        units.push_back(record.Key);
    }
    for (const EntityKey& unit : units) {
        if (UnitRecord* record = book_.Find(unit)) {
            TakeTurn(*record, dt);
        }
    }
    ways_.Ask();
    SpreadIdleUnits(dt);
}

void UnitMovement::TakeTurn(UnitRecord& record, double dt) {
    const auto unit = state_.TryGetLiving(record.Key);
    const UnitDefinition* definition = FactionCatalog::TryUnitFor(state_, unit);
    if (!definition) {
        return;
    }
    const bool isFixed = record.IsMoving() && (hooks_.IsGarrisoned(record.Key) || hooks_.IsImmobile(record.Key));
    const bool isPassive = hooks_.IsPassive(record.Key);
    if (record.Order && (isFixed || isPassive)) {
        book_.End(record.Key);
    }
    if (isPassive) {
        return;
    }
    Walker walker{record, *unit, *definition, UnitGround::HullOf(*definition)};
    GoOnIfWayOpens(walker);
    if (!FollowTask(walker)) {
        return book_.Forget(unit->Key);
    }
    if (!TryBegin(walker)) {
        return;
    }
    if (record.IsMoving()) {
        Move(walker, dt);
    } else if (record.IsBlank(state_.Now())) {
        return book_.Forget(unit->Key);
    }
    if (!record.IsMoving()) {
        DoDeed(unit->Key);
    }
}

void UnitMovement::GoOnIfWayOpens(const Walker& walker) {
    const UnitRecord& record = walker.Record;
    if (!record.AwaitsWay() || !ways_.HasOpened(walker)) {
        return;
    }
    book_.Finish(record.Key);
    if (walker.Definition.IsHarvester) {
        hooks_.Harvesters->NotifyManualMove(record.Key, *record.Order->TargetPos);
    }
}

bool UnitMovement::TryBegin(const Walker& walker) {
    UnitRecord& record = walker.Record;
    if (!record.Order || record.HasBegun) {
        return true;
    }
    if (walker.Definition.IsTransport && hooks_.Carriers->IsAwaited(record.Key)) {
        return false;
    }
    record.HasBegun = true;
    record.HeldSince.reset();
    return true;
}

void UnitMovement::DoDeed(const EntityKey& unit) {
    const auto* deed = book_.Doing<Task::Deed>(unit);
    if (!deed) {
        return;
    }
    const auto act = deed->Do;
    act();
    // It may have used the unit up, or given it something to do before the rest.
    if (book_.Doing<Task::Deed>(unit)) {
        book_.Finish(unit);
    }
}

bool UnitMovement::FollowTask(const Walker& walker) {
    stopovers_.Follow(walker);
    if (walker.Record.Doing<Task::Escort>()) {
        escorts_.Follow(walker);
    }
    return !walker.Record.Order || hooks_.Structures->Follow(walker.Record, walker.Unit);
}

void UnitMovement::Move(Walker& walker, double dt) {
    UnitRecord& record = walker.Record;
    const WorldPosition goal = *record.Order->TargetPos;
    const auto* back = record.Order->As<Task::GoBack>();
    if ((walker.Body.IsAir && AirGrounded) || (back && back->StaysUntil && state_.Now() < *back->StaysUntil)) {
        return;
    }
    if (HasArrived(walker.Unit.Position, goal)) {
        return Arrive(walker, goal);
    }
    const double pace = PaceOf(walker);
    if (walker.Body.IsAir) {
        return StepToward(walker, goal, pace * dt);
    }
    if (!ways_.Seek(walker)) {
        return GiveUp(walker);
    }
    // Whoever looks for another way there may be about to find one.
    if (record.Journey.EndsShort && !record.Journey.NeedsWay &&
        HasArrived(walker.Unit.Position, record.Journey.Path.back())) {
        if (record.Journey.Barrier) {
            // It will shoot that down as soon as it has its turn to fight.
            return WatchProgress(walker, dt);
        }
        // An attacker whom that doesn't bring into range tries again later.
        return record.Order->As<Task::Attack>() ? GiveUp(walker) : Arrive(walker, record.Journey.Path.back());
    }
    if (const auto corner = ways_.NextCorner(walker)) {
        StepToward(walker, *corner, pace * dt);
        if (walker.Definition.IsHarvester && record.Order->As<Task::Work>()) {
            WarnSoldiers(walker, dt);
        }
        // Whoever waits for others isn't stuck.
        WatchProgress(walker, pace * dt);
    }
}

double UnitMovement::PaceOf(const Walker& walker) const {
    Company* company = walker.Record.Order->Company.get();
    // On other errands, fighters go as fast as they can.
    const bool waits = company && (walker.Record.IsAttacking() || !Company::MayLead(walker.Definition) ||
                                   walker.Definition.IsTransport);
    return waits ? company->PaceOf(walker.Record, walker.Unit.Position, walker.Definition, book_, state_) : 1;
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

void UnitMovement::Arrive(Walker& walker, WorldPosition place) {
    UnitRecord& record = walker.Record;
    EntityState& unit = walker.Unit;
    UnitOrder& order = *record.Order;
    place.Y = unit.Position.Y;
    // Nobody minds a step who only comes back.
    if (!order.As<Task::GoBack>() && ground_.IsClear(unit.Position, place, walker.Body)) {
        footwork_.Place(unit, walker.Definition, place, unit.HeadingRadians);
    }
    if (!order.As<Task::Escort>() && TryStay(walker)) {
        return;
    }
    if (stopovers_.TryStop(walker)) {
        return;
    }
    const bool isDone = order.As<Task::Move>() || order.As<Task::GoBack>() || order.As<Task::GetAway>() ||
                        order.As<Task::Work>() || (order.As<Task::AttackMove>() && !record.Next.empty());
    if (isDone) {
        book_.Finish(record.Key);
    } else {
        order.SharedGoal.reset();
        record.Stay();
    }
}

void UnitMovement::WatchProgress(Walker& walker, double dt) {
    Progress& progress = walker.Record.Progress;
    EntityState& unit = walker.Unit;
    if (!progress.LastPlace || GroundDistance(unit.Position, *progress.LastPlace) >= StuckMoveThreshold) {
        progress = {.LastPlace = unit.Position, .RepathTries = progress.RepathTries};
        return;
    }
    progress.SecondsSinceTry += dt;
    progress.StuckSeconds += dt;
    if (progress.SecondsSinceTry <= StuckRepathSeconds) {
        return;
    }
    progress.SecondsSinceTry = 0;
    progress.LastPlace = unit.Position;
    walker.Record.Journey = {};
    if (++progress.RepathTries <= MaxRepathTries) {
        return;
    }
    progress.RepathTries = 0;
    if (++progress.RescueCount > MaxRescues) {
        return GiveUp(walker);
    }
    // Off whatever corner it hangs on.
    if (const auto cell = ground_.Grid().WorldToCell(unit.Position)) {
        WorldPosition middle = ground_.Grid().CellToWorld(*cell).value();
        middle.Y = unit.Position.Y;
        footwork_.Place(unit, walker.Definition, ground_.Sanitize(middle, walker.Body), unit.HeadingRadians);
    }
}

void UnitMovement::GiveUp(const Walker& walker) {
    UnitRecord& record = walker.Record;
    const double stuckSeconds = std::max(record.Progress.StuckSeconds, GivenUpSeconds);
    if (!TryStay(walker)) {
        const UnitOrder& order = *record.Order;
        if ((order.As<Task::Attack>() && !order.IsOwnFight()) || order.As<Task::Board>() || order.As<Task::Capture>()) {
            // Others are in its way, who may go on.
            record.Stay();
        } else {
            book_.Finish(record.Key);
        }
    }
    record.NextChase = state_.Now() + RestFromChases;
    record.Progress = {.StuckSeconds = stuckSeconds};
}

bool UnitMovement::TryStay(const Walker& walker) {
    UnitRecord& record = walker.Record;
    if (record.IsAtWork() ||
        (walker.Definition.IsHarvester && record.Order->As<Task::Move>() && !record.Next.empty())) {
        book_.Change(record.Key, {Task::Work{}});
        return true;
    }
    const WorldPosition& here = walker.Unit.Position;
    const WorldPosition& goal = *record.Order->TargetPos;
    const auto areJoined = navigation_.AreJoined(here, goal, walker.Body);
    if (HasArrived(here, goal) || areJoined == true) {
        return false;
    }
    book_.AwaitWay(record.Key);
    if (areJoined == false && record.AwaitsWay()) {
        ShutOut.Raise(walker.Unit);
    }
    return true;
}

bool UnitMovement::HasMoveTarget(const EntityKey& unit) const {
    return book_.IsMoving(unit);
}

void UnitMovement::RequestMove(const EntityKey& unit, const WorldPosition& target) {
    const auto entity = state_.TryGetLiving(unit);
    const UnitDefinition* definition = FactionCatalog::TryUnitFor(state_, entity);
    if (!definition) {
        return;
    }
    const WorldPosition goal = ground_.Sanitize(target, UnitGround::HullOf(*definition));
    const UnitRecord* record = book_.Find(unit);
    const UnitOrder* order = record && record->Order ? &*record->Order : nullptr;
    if (order && order->As<Task::Work>() && order->TargetPos && ground_.SameCell(*order->TargetPos, goal)) {
        return;
    }
    if (record && record->IsAtWork()) {
        book_.Change(unit, {Task::Work{}, goal});
    } else {
        book_.Give(unit, {Task::Work{}, goal});
    }
}

void UnitMovement::Stop(const EntityKey& unit) {
    if (NextPlace(unit)) {
        book_.Find(unit)->Stay();
    } else {
        book_.End(unit);
    }
}

std::optional<WorldPosition> UnitMovement::NextPlace(const EntityKey& unit) const {
    const UnitRecord* record = book_.Find(unit);
    return record && record->IsAtWork()
               ? std::optional(record->Next.front().TargetPos.value_or(state_.TryGetEntity(unit)->Position))
               : std::nullopt;
}

WorldPosition UnitMovement::GoOn(const EntityKey& unit) {
    const WorldPosition place = NextPlace(unit).value();
    book_.Finish(unit);
    return place;
}

double UnitMovement::StuckSeconds(const EntityKey& unit) const {
    const UnitRecord* record = book_.Find(unit);
    return record ? record->Progress.StuckSeconds : 0;
}

std::optional<bool> UnitMovement::IsReachable(const WorldPosition& from, const WorldPosition& to) const {
    return navigation_.AreJoined(from, to, UnitGround::HullOf(UnitDefinitions::Get("Harvester")));
}

}  // namespace Ordovan::Rules
