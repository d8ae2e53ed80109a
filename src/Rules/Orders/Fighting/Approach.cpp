/*
 * Works out where a fighter has to stand and writes the place into its record as the goal to walk
 * to. Both ways of moving end in SendTo, which has the ground adjust the place to the unit's hull;
 * BackOff tries several directions before that. FindBarrier starts from a unit that can't get any
 * nearer and looks for the building between it and its target. Nothing is kept between calls: each
 * answer comes from the records and the match state of that moment.
 */
#include "Rules/Orders/Fighting/Approach.h"

#include "Base/Angles.h"
#include "Match/Entities/GroundVector.h"
#include "Match/Ground/DirectMovement.h"
#include "Rules/Orders/Tasks/FindBuilding.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
namespace {

/// Between two looks of a unit at its enemy.
constexpr double LookSeconds = 0.5;
/// Of its shortest range, how far a unit backs off from who is too near.
constexpr double BackOffFactor = 0.7;

}  // namespace

// The unit needs a definition in its catalog, since the hull is read from it without a check.
WorldPosition Approach::NearestTo(const WorldPosition& place, const EntityState& unit) const {
    return ground_.Sanitize(place, UnitGround::HullOf(*FactionCatalog::TryUnitFor(state_, unit)), unit.Position);
}

WorldPosition Approach::NextPlaceOf(const EntityState& enemy) const {
    const UnitRecord* record = book_.Find(enemy.Key);
    const UnitDefinition* unit = record && record->IsMoving() ? FactionCatalog::TryUnitFor(state_, enemy) : nullptr;
    // Whoever stands still gets a step of length 0, and so its present position. At a speed of 40
    // the step is 20 long.
    const GroundVector step = GroundVector::Facing(enemy.HeadingRadians).Scaled(unit ? unit->Speed * LookSeconds : 0);
    return step.From(enemy.Position);
}

void Approach::SendTo(UnitRecord& record, const EntityState& unit, const WorldPosition& place) const {
    const WorldPosition goal = NearestTo(place, unit);
    // A unit already on its way to the same cell keeps its movement; a new goal for each small
    // shift of the enemy would start it over.
    if (!record.IsMoving() || !ground_.SameCell(*record.Order->TargetPos, goal)) {
        record.GoTo(goal);
    }
}

bool Approach::BackOff(UnitRecord& record, const Shooter& shooter, const WorldPosition& target) const {
    const EntityState& unit = shooter.Entity;
    const double distance = GroundDistance(unit.Position, target);
    if (distance >= shooter.Weapon.MinRange) {
        return false;
    }
    if (distance > 0.1) {
        // With a shortest range of 100 and a target 50 away the factor is 0.7 * 100 / 50 = 1.4, so
        // the step is 70 long and ends 120 from the target. Below 0.1 there is no usable
        // direction, and the unit stays.
        const GroundVector away =
            GroundVector::Between(target, unit.Position).Scaled(BackOffFactor * shooter.Weapon.MinRange / distance);
        // Straight back, or past whatever stands behind it.
        WorldPosition farthest = unit.Position;
        for (const double degrees : {0, 45, -45, 90, -90}) {
            const WorldPosition place = NearestTo(away.Turned(ToRadians(degrees)).From(unit.Position), unit);
            // A later angle has to gain more than 1, so near ties go to the way straight back. If
            // no place gains that much, the unit is sent to where it stands.
            if (GroundDistance(place, target) > GroundDistance(farthest, target) + 1) {
                farthest = place;
            }
        }
        SendTo(record, unit, farthest);
    }
    return true;
}

std::optional<EntityState> Approach::FindBarrier(const EntityState& unit, const UnitRecord& record) const {
    // A barrier already noted for the journey decides alone: once that building is gone, the
    // answer is none, without a search.
    if (record.Journey.Barrier) {
        return state_.TryGetLiving({state_.MatchUid(), EntityKind::Building, *record.Journey.Barrier});
    }
    const auto* attack = record.Order->As<Task::Attack>();
    const auto target = attack ? state_.TryGetLiving(attack->Target) : std::nullopt;
    if (!target) {
        return std::nullopt;
    }
    const Hull body = UnitGround::HullOf(*FactionCatalog::TryUnitFor(state_, unit));
    if (body.IsAir || !HasArrived(unit.Position, ground_.Sanitize(target->Position, body, unit.Position))) {
        return std::nullopt;
    }
    // Nobody gets nearer to it: whatever stands between is packed tight.
    const auto way = GroundVector::Between(unit.Position, target->Position);
    // Samples the straight line every half cell. With cells of 8 and a way of 40, each part is
    // 0.1, which makes ten samples.
    for (double part = 0; part < 1; part += ground_.Grid().GridSize() / 2 / way.Length()) {
        const auto building = FindBuilding(state_, ground_.Grid(), way.Scaled(part).From(unit.Position));
        if (building && building->Key != target->Key) {
            return building;
        }
    }
    return std::nullopt;
}

}  // namespace Ordovan::Rules
