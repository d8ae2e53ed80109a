#pragma once

// Ways around the towers that have shot at a team's harvesters.
//
//     detours.Update(buildings, gridSize);                       // every step
//     detours.Remember(team, harvester.Position, isDrivenOff);   // it has been hit
//     motion.RequestMove(harvester, detours.Find(team, here, field, isReachable).FirstStop);

#include <functional>
#include <set>
#include <utility>
#include <vector>

#include "Match/Picture/BuildingSnapshot.h"

namespace Ordovan::Rules {

using namespace Match;

class Detours {
public:
    struct Way {
        /// Where to drive first. From there on, ask again.
        WorldPosition FirstStop{};
        /// How much longer than straight on.
        double Extra = 0;
        /// False where no way avoids the towers, or none that pays: then it leads straight on.
        bool IsSafe = true;
    };
    using IsReachable = std::function<bool(const WorldPosition& place)>;

    void Update(const std::vector<BuildingSnapshot>& buildings, double gridSize);
    /// Whoever is hit at that place has been hit, and perhaps driven off, by the towers that reach it.
    void Remember(int team, const WorldPosition& place, bool isDrivenOff);
    /// A tower that has driven off one of the team's harvesters reaches the place.
    bool IsGuarded(int team, const WorldPosition& place) const;
    Way Find(int team, const WorldPosition& from, const WorldPosition& to, const IsReachable& isReachable) const;

    /// From a place to the nearest point of a straight way.
    static double DistanceToWay(const WorldPosition& place, const WorldPosition& from, const WorldPosition& to);

private:
    struct Tower {
        EntityKey Key;
        int Team = 0;
        WorldPosition Place{};
        double Reach = 0;
    };

    /// Teams, each with one of their enemies' towers.
    using Towers = std::set<std::pair<int, EntityKey>>;

    /// A known tower that reaches the straight way, but not its beginning: whoever is in its reach gets out anyhow.
    const Tower* FindOnWay(int team, const WorldPosition& from, const WorldPosition& to) const;

    std::vector<Tower> towers_;
    /// Those that have shot at the team's harvesters, and those of them that have driven one off.
    Towers known_;
    Towers feared_;
};

}  // namespace Ordovan::Rules
