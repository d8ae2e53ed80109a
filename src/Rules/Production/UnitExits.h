#pragma once

// Where new units leave their building and where they gather: free places, apart from those who stand there already.
// Good for one step of production: it sees the match as it was when made, and the units that it is told of.

#include <optional>
#include <vector>

#include "Definitions/UnitDefinitions.h"
#include "Rules/Construction/BuildingRules.h"

namespace Ordovan::Rules {

using namespace Match;

class UnitExits {
public:
    UnitExits(const MatchState& state, const OccupancyGrid& grid, const std::vector<BuildingSnapshot>& buildings);

    /// Where a new unit appears: beside its building, toward the enemy if it can be, and vehicles before the gates of
    /// their factory. When every exit is taken, it is the best of them all the same.
    WorldPosition ExitOf(const BuildingSnapshot& producer, const UnitDefinition& unit) const;
    /// Where a new unit goes first: to the rally point, or without one, some way out toward the enemy; when others
    /// stand there, beside them.
    WorldPosition GatheringPlace(const BuildingSnapshot& producer, const UnitDefinition& unit,
                                 const std::optional<WorldPosition>& rallyPoint) const;

    void Add(const UnitDefinition& unit, const WorldPosition& position) { units_.push_back({position, unit.IsAir}); }

private:
    struct Body {
        WorldPosition Position;
        bool IsAir = false;
    };
    struct Yard {
        int Team = 0;
        WorldPosition Centre;
    };

    WorldPosition CentreOf(const BuildingSnapshot& building) const;
    /// The angle from +X to +Z at which the nearest concern of this building lies: an enemy's yard, or the map's
    /// middle.
    double FacingOf(const BuildingSnapshot& producer) const;
    /// The places of all units around `centre` that are of the same layer, air or ground.
    std::vector<WorldPosition> Neighbours(bool isAir, const WorldPosition& centre, double reach) const;
    bool IsWalkable(const UnitDefinition& unit, const WorldPosition& place) const;
    /// Buildings or rocks stand so close all around that whoever is there gets nowhere.
    bool IsShutIn(const UnitDefinition& unit, const WorldPosition& place) const;

    const OccupancyGrid& grid_;
    std::vector<Yard> yards_;
    std::vector<Body> units_;
};

}  // namespace Ordovan::Rules
