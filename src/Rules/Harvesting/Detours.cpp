/*
 * Remembers which enemy towers could have hit a team's harvesters and finds a single stop that
 * leads a way past them. Update rebuilds the towers from the buildings, then drops what the two
 * sets of memories no longer match, so the sets outlast the list. Remember adds to them, IsGuarded
 * reads the towers that have driven a harvester off, and Find steers around all that are known.
 * Both Find and its test of each leg rely on FindOnWay, which measures with DistanceToWay.
 */
#include "Rules/Harvesting/Detours.h"

#include <algorithm>

#include "Definitions/BuildingDefinitions.h"
#include "Match/Entities/GroundVector.h"

namespace Ordovan::Rules {
namespace {

/// Beyond the reach of a tower.
constexpr double Margin = 4;
/// Of its reach, how far from a tower a way around it leads: the nearer the way begins, the farther out.
constexpr double Offsets[] = {1.15, 1.4, 1.8};
/// The part of the straight way by which another may be longer.
constexpr double LongestExtra = 0.6;

}  // namespace

void Detours::Update(const std::vector<BuildingSnapshot>& buildings, double gridSize) {
    towers_.clear();
    for (const BuildingSnapshot& building : buildings) {
        const BuildingDefinition* definition = BuildingDefinitions::TryGet(building.DefinitionId);
        if (building.IsBuilt && definition && definition->IsDefense && !definition->DefenseTargetsOnlyAir) {
            towers_.push_back(
                {building.Key, building.Team, building.Footprint.Centre(gridSize), definition->DefenseRange + Margin});
        }
    }
    // A memory ends when its tower is no longer in the new list, or when it now belongs to the
    // team that feared it. This has to run after the list is rebuilt.
    const auto isGone = [this](const auto& known) {
        const auto& [team, key] = known;
        const auto tower = std::ranges::find(towers_, key, &Tower::Key);
        return tower == towers_.end() || tower->Team == team;
    };
    std::erase_if(known_, isGone);
    std::erase_if(feared_, isGone);
}

void Detours::Remember(int team, const WorldPosition& place, bool isDrivenOff) {
    for (const Tower& tower : towers_) {
        // Who fired isn't known here, so every enemy tower that reaches the place is blamed. What
        // enters feared_ enters known_ too, and both are pruned alike, so feared_ stays a part of
        // known_.
        if (tower.Team != team && GroundDistance(tower.Place, place) <= tower.Reach) {
            known_.emplace(team, tower.Key);
            if (isDrivenOff) {
                feared_.emplace(team, tower.Key);
            }
        }
    }
}

bool Detours::IsGuarded(int team, const WorldPosition& place) const {
    return !feared_.empty() && std::ranges::any_of(towers_, [&](const Tower& tower) {
        return GroundDistance(tower.Place, place) <= tower.Reach && feared_.contains({team, tower.Key});
    });
}

double Detours::DistanceToWay(const WorldPosition& place, const WorldPosition& from, const WorldPosition& to) {
    const auto way = GroundVector::Between(from, to);
    // At least 1, so that a way without length doesn't divide by zero: then the result is the
    // distance to its beginning.
    const double length = std::max(1.0, way.Length());
    // The share of the way at which the place lies beside it, clamped to its ends. From (0, 0) to
    // (10, 0), a place at (13, 4) gives 130 / 100 = 1.3, clamped to 1, and so a distance of 5 from
    // the end.
    const double along = way.Dot(GroundVector::Between(from, place)) / (length * length);
    return GroundDistance(place, way.Scaled(std::clamp(along, 0.0, 1.0)).From(from));
}

const Detours::Tower* Detours::FindOnWay(int team, const WorldPosition& from, const WorldPosition& to) const {
    const Tower* first = nullptr;
    for (const Tower& tower : towers_) {
        // Of several towers the one nearest to the beginning wins, since it is met first.
        if (known_.contains({team, tower.Key}) && DistanceToWay(tower.Place, from, to) < tower.Reach &&
            GroundDistance(tower.Place, from) >= tower.Reach &&
            (!first || GroundDistance(tower.Place, from) < GroundDistance(first->Place, from))) {
            first = &tower;
        }
    }
    return first;
}

Detours::Way Detours::Find(int team, const WorldPosition& from, const WorldPosition& to,
                           const IsReachable& isReachable) const {
    const Tower* tower = known_.empty() ? nullptr : FindOnWay(team, from, to);
    if (!tower) {
        return {to};
    }
    const auto way = GroundVector::Between(from, to);
    // Square to the way and as long as the tower's reach, so an offset of 1.15 with a reach of 20
    // puts the stop 23 from the tower. The length isn't zero here: FindOnWay finds nothing on a
    // way without length.
    const GroundVector aside = GroundVector{-way.Z, way.X}.Scaled(tower->Reach / way.Length());
    // Starts as the straight way with the limit as its extra: on a way of 100, a detour has to add
    // less than 60. If none does, that 60 is returned with IsSafe false, and callers that add
    // Extra rank the target as that much farther.
    Way best{to, LongestExtra * way.Length(), false};
    for (const double offset : Offsets) {
        for (const double side : {offset, -offset}) {
            const WorldPosition stop = aside.Scaled(side).From(tower->Place);
            const double extra = GroundDistance(from, stop) + GroundDistance(stop, to) - way.Length();
            // Both legs are checked against all known towers, not only the one being avoided. The
            // caller's test comes last, for stops that have passed the others.
            if (extra < best.Extra && !FindOnWay(team, from, stop) && !FindOnWay(team, stop, to) && isReachable(stop)) {
                best = {stop, extra, true};
            }
        }
    }
    return best;
}

}  // namespace Ordovan::Rules
