#pragma once

// Where new units leave their building and where they gather: free places, apart from those who stand there already.
// Good for one step of production: it sees the match as it was when made, and the units that it is told of.

#include <optional>
#include <vector>

#include "Definitions/UnitDefinitions.h"
#include "Match/Map/CellMask.h"
#include "Rules/Construction/BuildingRules.h"

namespace Ordovan::Rules {

using namespace Match;

class UnitExits {
public:
    UnitExits(const MatchState& state, const EconomyRules& economy, const std::vector<BuildingSnapshot>& buildings);

    /// Where a new unit appears: beside its building, toward the enemy if it can be, and vehicles before the gates of
    /// their factory. When every exit is taken, it is the best of them all the same.
    WorldPosition ExitOf(const BuildingSnapshot& producer, const UnitDefinition& unit) const;
    /// Where a new unit goes first: to the rally point, or without one, some way out toward the enemy; when others
    /// stand there, beside them. `exit` is where it has appeared.
    WorldPosition GatheringPlace(const BuildingSnapshot& producer, const UnitDefinition& unit,
                                 const WorldPosition& exit, const std::optional<WorldPosition>& rallyPoint) const;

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
    /// No other unit on the same layer, air or ground, is nearer than `gap`.
    bool IsClear(const UnitDefinition& unit, const WorldPosition& place, double gap) const;
    bool IsWalkable(const UnitDefinition& unit, const WorldPosition& place) const;
    /// Crystal is there, or will soon have grown there, and kills soldiers.
    bool IsToxic(const UnitDefinition& unit, const WorldPosition& place) const;
    /// Where ground units get from there without going far around, or over a bridge.
    CellMask NeighbourhoodOf(const BuildingSnapshot& building, const WorldPosition& exit) const;
    /// Buildings or rocks stand so close all around that whoever is there gets nowhere.
    bool IsShutIn(const UnitDefinition& unit, const WorldPosition& place) const;

    const EconomyRules& economy_;
    const OccupancyGrid& grid_;
    std::vector<Yard> yards_;
    std::vector<Body> units_;
};

}  // namespace Ordovan::Rules
