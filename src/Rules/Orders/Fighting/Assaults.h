#pragma once

// Who has just fired at a side, or is about to take one of its buildings, and where comrades meet them.
//
//     assaults.Report(tank, victim, home, landsAt);
//     for (const EntityKey& attacker : assaults.Near(here, radius, team)) ...

#include <map>
#include <optional>
#include <vector>

#include "Rules/Orders/Marching/Crowd.h"

namespace Ordovan::Rules {

using namespace Match;

class Assaults {
public:
    Assaults(const MatchState& state, const Crowd& crowd) : state_(state), crowd_(crowd) {}

    /// Somebody fires at the victim, whose place is at `scene` however far it has gone after others. `landsAt` is in
    /// seconds of the match clock.
    void Report(const EntityKey& attacker, const EntityState& victim, const WorldPosition& scene, double landsAt);
    /// An engineer near a building that he could take is as bad as a shot at it.
    void Watch(const EntityState& engineer);
    /// Forgets those who have stopped. Everybody else is found from now on where they are.
    void Follow();

    /// In a large battle, nobody need look far for an enemy.
    bool AreMany() const { return assaults_.size() > 48; }
    /// Who attacks that team around a place, the nearest first.
    std::vector<EntityKey> Near(const WorldPosition& here, double radius, int team) const;
    /// From where the way to an enemy counts: an engineer's from the building that he may take.
    WorldPosition PlaceOf(const EntityState& enemy) const;
    /// Where the enemy is, or where an engineer will be who comes to take a building.
    WorldPosition PlaceToMeet(const EntityState& enemy) const;
    /// An engineer whom others wait for at the building that he may take.
    bool IsAwaited(const EntityKey& enemy) const;
    /// Who has just fired at that unit, if anybody has.
    std::optional<EntityKey> AttackerOf(const EntityKey& unit) const;
    /// The enemy has shot at a building or a harvester, or comes to take a building.
    bool IsOnBase(const EntityKey& enemy) const;
    /// The last one whom the enemy has attacked, and where that belongs; none while it leaves everybody alone.
    std::optional<EntityKey> VictimOf(const EntityKey& enemy) const;
    std::optional<WorldPosition> SceneOf(const EntityKey& enemy) const;

private:
    struct Assault {
        int Team = 0;
        /// The unit or building that was shot at, or may be taken.
        EntityKey Victim{};
        WorldPosition Scene{};
        /// Where an engineer will be when he comes to take the building at the scene; none after a shot.
        std::optional<WorldPosition> Door{};
        /// When the shot landed, and when the others have forgotten it; in seconds of the match clock.
        double Since = 0;
        double Until = 0;
    };

    static WorldPosition PlaceOf(const EntityState& enemy, const Assault* assault);
    /// Null for who leaves everybody alone.
    const Assault* Find(const EntityKey& attacker) const;

    const MatchState& state_;
    const Crowd& crowd_;
    /// By attacker.
    std::map<EntityKey, Assault> assaults_;
    /// For each unit the key of who fires at it, by its id; null for who is left alone.
    std::vector<const EntityKey*> attackers_;
    /// For each team those who harm it, once their shots have landed: each where it is, engineers at the building.
    std::map<int, SpatialIndex> assailants_;
};

}  // namespace Ordovan::Rules
