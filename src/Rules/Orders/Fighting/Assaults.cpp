/*
 * Keeps for a few seconds who harms which team, with one entry for each attacker. Report enters
 * shots and Watch enters engineers; either replaces what the attacker had before. Follow drops
 * what has expired and rebuilds two lookups from the rest, one by team and place, one by the
 * victim's id. Near and AttackerOf therefore answer as of the last Follow, while the other queries
 * read the entries themselves.
 */
#include "Rules/Orders/Fighting/Assaults.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "Match/Economy/Takeover.h"
#include "Match/Entities/GroundVector.h"

namespace Ordovan::Rules {
namespace {

/// For how long others come to help after a shot: slow guns fire about as often.
constexpr double AssaultSeconds = 5;
/// An engineer this near to a building is about to take it, and from farther away if he makes straight for it.
constexpr double EngineerDistance = 96;
// Watch searches with this radius, so it has to stay the larger of the two.
constexpr double FarEngineerDistance = 150;
/// The cosine of the angle by which he may look past it.
constexpr double StraightAhead = 0.9;
/// For how long that counts after a look at him: there are two a second.
constexpr double EngineerSeconds = 1;
/// From the middle of the building, where others wait for him.
constexpr double DoorDistance = 40;
/// In a large battle, whoever is next will do.
constexpr std::size_t MaxAssailants = 8;
/// In which they are found.
constexpr double CellSize = 32;

}  // namespace

// A shot that lands at 12 counts for Near and AttackerOf from 12 until 17. VictimOf and SceneOf
// know of it at once, as they don't look at the time.
void Assaults::Report(const EntityKey& attacker, const EntityState& victim, const WorldPosition& scene,
                      double landsAt) {
    assaults_[attacker] = {state_.TeamOf(victim.Owner), victim.Key, scene, {}, landsAt, landsAt + AssaultSeconds};
}

void Assaults::Watch(const EntityState& engineer) {
    const int team = state_.TeamOf(engineer.Owner);
    std::optional<std::tuple<double, EntityKey, int>> nearest;
    const GroundVector ahead = GroundVector::Facing(engineer.HeadingRadians);
    crowd_.Buildings().ForEachNear(engineer.Position, FarEngineerDistance, [&](const SpatialBody& body) {
        const double distance = GroundDistance(engineer.Position, body.Position);
        const std::tuple found{distance, body.Key, body.Team};
        // The dot product is compared with 0.9 times the distance, which saves a division. For a
        // building 120 away it has to reach 108, so the engineer may look about 26 degrees past
        // it.
        const bool isGoal =
            distance <= EngineerDistance ||
            (distance <= FarEngineerDistance &&
             ahead.Dot(GroundVector::Between(engineer.Position, body.Position)) >= StraightAhead * distance);
        const auto building =
            isGoal && body.Team != 0 && body.Team != team ? state_.TryGetLiving(body.Key) : std::nullopt;
        // Tuples compare by distance first and then by key, so equally near buildings give the
        // same choice in whatever order they are visited.
        if (building && (!nearest || found < *nearest) &&
            IsForTaking(BuildingDefinitions::Get(building->DefinitionId))) {
            nearest = found;
        }
    });
    if (nearest && team != 0) {
        const double now = state_.Now();
        const auto& [distance, building, owners] = *nearest;
        // The building was found living a moment ago in this same call, so it can be read without
        // a check.
        const WorldPosition middle = state_.TryGetLiving(building)->Position;
        // The door lies on the line from the middle towards the engineer: 40 out when he is 100
        // away, and at his own place when he is only 30 away.
        const WorldPosition door = GroundVector::Between(middle, engineer.Position).AtMost(DoorDistance).From(middle);
        // The entry starts at once and runs out after a second, so he has to be watched again
        // before then to stay in it.
        assaults_[engineer.Key] = {owners, building, middle, door, now, now + EngineerSeconds};
    }
}

void Assaults::Follow() {
    const double now = state_.Now();
    std::erase_if(assaults_, [now](const auto& assault) { return assault.second.Until <= now; });
    for (auto& [team, assailants] : assailants_) {
        assailants.Clear();
    }
    // These point at keys inside the map, some of which may just have been erased. They have to be
    // cleared before anybody reads them; entries added later don't move the others.
    std::ranges::fill(attackers_, nullptr);
    for (const auto& [key, assault] : assaults_) {
        // Shots still in the air are left out until a later call, and so are attackers who have
        // died.
        const auto attacker = assault.Since <= now ? state_.TryGetLiving(key) : std::nullopt;
        if (attacker) {
            // The index of a team is made when it is first attacked and is only emptied
            // afterwards.
            assailants_.try_emplace(assault.Team, CellSize)
                .first->second.Update({.Key = key, .Position = PlaceOf(*attacker, &assault)});
            if (assault.Victim.Kind == EntityKind::Unit) {
                const auto id = static_cast<std::size_t>(assault.Victim.Id);
                attackers_.resize(std::max(attackers_.size(), id + 1));
                // If several fire at the same unit, the one with the highest key stays, since the
                // map is walked in the order of keys.
                attackers_[id] = &key;
            }
        }
    }
}

std::vector<EntityKey> Assaults::Near(const WorldPosition& here, double radius, int team) const {
    const auto enemies = assailants_.find(team);
    if (enemies == assailants_.end()) {
        return {};
    }
    std::vector<std::pair<double, EntityKey>> near;
    enemies->second.ForEachNear(here, radius, [&](const SpatialBody& assailant) {
        const double distance = GroundDistance(here, assailant.Position);
        // The exact distance decides here, whatever the index hands over.
        if (distance <= radius) {
            near.emplace_back(distance, assailant.Key);
        }
    });
    const std::size_t count = std::min(near.size(), MaxAssailants);
    // Only the first eight at most are put in order. Pairs compare by distance and then by key, so
    // the result doesn't depend on the order of the index.
    std::ranges::partial_sort(near, near.begin() + static_cast<std::ptrdiff_t>(count));
    std::vector<EntityKey> assailants;
    for (std::size_t i = 0; i < count; ++i) {
        assailants.push_back(near[i].second);
    }
    return assailants;
}

WorldPosition Assaults::PlaceOf(const EntityState& enemy) const {
    return PlaceOf(enemy, Find(enemy.Key));
}

// Only Watch sets a door, so an entry with one belongs to an engineer, and he counts as being at
// the building.
WorldPosition Assaults::PlaceOf(const EntityState& enemy, const Assault* assault) {
    return assault && assault->Door ? assault->Scene : enemy.Position;
}

WorldPosition Assaults::PlaceToMeet(const EntityState& enemy) const {
    const Assault* assault = Find(enemy.Key);
    return assault && assault->Door ? *assault->Door : enemy.Position;
}

bool Assaults::IsAwaited(const EntityKey& enemy) const {
    const Assault* assault = Find(enemy);
    return assault && assault->Door;
}

std::optional<EntityKey> Assaults::AttackerOf(const EntityKey& unit) const {
    const auto id = static_cast<std::size_t>(unit.Id);
    return id < attackers_.size() && attackers_[id] ? std::optional(*attackers_[id]) : std::nullopt;
}

// The victim has to be alive still: once it is destroyed, its attacker no longer counts as being
// on the base. Walls don't count either.
bool Assaults::IsOnBase(const EntityKey& enemy) const {
    const Assault* assault = Find(enemy);
    const auto victim = assault ? state_.TryGetLiving(assault->Victim) : std::nullopt;
    const BuildingDefinition* building = victim && victim->Key.Kind == EntityKind::Building
                                             ? BuildingDefinitions::TryGet(victim->DefinitionId)
                                             : nullptr;
    return building ? !building->IsWall
                    : victim && UnitDefinitions::Has(victim->DefinitionId, &UnitDefinition::IsHarvester);
}

std::optional<EntityKey> Assaults::VictimOf(const EntityKey& enemy) const {
    const Assault* assault = Find(enemy);
    return assault ? std::optional(assault->Victim) : std::nullopt;
}

std::optional<WorldPosition> Assaults::SceneOf(const EntityKey& enemy) const {
    const Assault* assault = Find(enemy);
    return assault ? std::optional(assault->Scene) : std::nullopt;
}

// The pointer holds until Follow erases the entry, and a new report for the same attacker changes
// what it points at.
const Assaults::Assault* Assaults::Find(const EntityKey& attacker) const {
    const auto assault = assaults_.find(attacker);
    return assault != assaults_.end() ? &assault->second : nullptr;
}

}  // namespace Ordovan::Rules
