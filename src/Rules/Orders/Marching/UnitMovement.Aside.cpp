// How units with nothing else to do make room for others, and leave ground that harms them.

#include "Rules/Orders/Marching/UnitMovement.h"

#include <algorithm>
#include <cmath>

#include "Match/Ground/Step.h"
#include "Rules/Harvesting/HarvesterRules.h"
#include "Rules/Orders/Tasks/MayLeave.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
namespace {

/// Idle units that stand too near part at this speed.
constexpr double SpreadSpeed = 3.5;
constexpr double LongestSpread = 0.7;
constexpr double LeastPush = 0.05;

/// Soldiers see a harvester coming so far ahead of it, and step out of a way as wide as this to either side.
constexpr double WarningDistance = 16;
constexpr double WarningWidth = 6;

}  // namespace

void UnitMovement::SpreadIdleUnits(double dt) {
    const auto entities = state_.SnapshotEntities();
    for (const EntityState& entity : *entities) {
        const UnitDefinition* definition =
            entity.Key.Kind == EntityKind::Unit && entity.IsAlive() && GivesWay(entity.Key)
                ? FactionCatalog::TryUnitFor(state_, entity)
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

void UnitMovement::StepAside(const EntityKey& unit, const WorldPosition& place) {
    const UnitDefinition* definition = FactionCatalog::TryUnitFor(state_, state_.TryGetLiving(unit));
    if (!definition) {
        return;
    }
    const UnitOrder aside{Task::GoBack{}, ground_.Sanitize(place, UnitGround::HullOf(*definition))};
    LeaveForNow(unit, book_, hooks_, [&] {
        const UnitRecord* record = book_.Find(unit);
        if (record && record->Order) {
            book_.Interrupt(unit, aside, UnitOrder(*record->Order));
        } else if (record && record->AwaitsWay()) {
            // It goes on waiting there, and doesn't try again.
            book_.Interrupt(unit, aside, {Task::AttackMove{}});
        } else {
            book_.Change(unit, aside);
        }
    });
}

/// Idle units keep off: others want to cross, and somebody may be shooting it down.
bool UnitMovement::LeadsOntoBridge(const WorldPosition& from, const WorldPosition& to) const {
    return hooks_.IsOnBridge(to) && !hooks_.IsOnBridge(from);
}

bool UnitMovement::GivesWay(const EntityKey& unit) const {
    if (book_.IsMoving(unit) || !hooks_.TakesOrders(unit) || hooks_.IsImmobile(unit)) {
        return false;
    }
    if (book_.Doing<Task::AttackBridge>(unit)) {
        // Nobody pushes it onto the bridge that it shoots down.
        return false;
    }
    const auto harvester = hooks_.Harvesters->TryGetSnapshot(unit);
    return !harvester || !harvester->IsHarvesting();
}

/// From tanks nobody runs, or nobody would shoot at them.
void UnitMovement::WarnSoldiers(const Walker& harvester, double dt) {
    const WorldPosition& here = harvester.Unit.Position;
    const auto ahead = GroundVector::Facing(harvester.Unit.HeadingRadians);
    const GroundVector aside{-ahead.Z, ahead.X};
    std::vector<EntityKey> near;
    crowd_.Units().ForEachNear(here, WarningDistance, [&](const SpatialBody& body) {
        const auto way = GroundVector::Between(here, body.Position);
        if (body.Team != state_.TeamOf(harvester.Unit.Owner) && way.Length() < WarningDistance &&
            way.Dot(ahead) > -WarningWidth && std::fabs(way.Dot(aside)) < WarningWidth) {
            near.push_back(body.Key);
        }
    });
    std::ranges::sort(near);
    for (const EntityKey& key : near) {
        auto soldier = state_.TryGetLiving(key);
        const UnitDefinition* definition = FactionCatalog::TryUnitFor(state_, soldier);
        if (!definition || definition->Category != UnitCategory::Infantry ||
            !MayLeave(key, Urge::Danger, book_, hooks_)) {
            continue;
        }
        const auto isClear = [&](const WorldPosition& from, const WorldPosition& to) {
            return ground_.IsClear(from, to, UnitGround::HullOf(*definition));
        };
        const auto isClean = [&](const WorldPosition& from, const WorldPosition& to) {
            return isClear(from, to) && !ground_.Grid().HasCrystal(*ground_.Grid().WorldToCell(to));
        };
        const WorldPosition from = soldier->Position;
        const double side = GroundVector::Between(here, from).Dot(aside) < 0 ? -1 : 1;
        // Also ahead of it: two may come side by side.
        const GroundVector away{side * aside.X + ahead.X, side * aside.Z + ahead.Z};
        const GroundVector step = away.Scaled(definition->Speed * dt / away.Length());
        const WorldPosition clean = TakeStep(from, step, isClean);
        footwork_.Place(*soldier, *definition, clean != from ? clean : TakeStep(from, step, isClear),
                        soldier->HeadingRadians);
    }
}

}  // namespace Ordovan::Rules
