#pragma once

// Where a unit gets to that a player steers. It may walk right up to a rock, over ground that path finding leaves out,
// but never through: its foothold, the free cell that it stands on or beside, only moves to neighbours that every unit
// could walk to.
//
//     PossessionGround ground(rules);
//     ground.Stand(unit, definition);                            // before it moves
//     ground.Step(unit, definition, {2, 0}, heading);

#include <optional>

#include "Core/Orders/Marching/Footwork.h"

namespace Ordovan::Core {

struct MatchRules;

class PossessionGround {
public:
    explicit PossessionGround(MatchRules& rules) : rules_(rules) {}

    /// Gets it back to where it can walk if something has come down on its foothold.
    void Stand(EntityState& unit, const UnitDefinition& definition);
    /// Leaves it where it can follow orders again.
    void Settle(EntityState& unit, const UnitDefinition& definition);

    /// As far as the way is free, or along the wall.
    void Step(EntityState& unit, const UnitDefinition& definition, const GroundVector& step, double heading);
    /// All the way or not at all.
    bool TryLeap(EntityState& unit, const UnitDefinition& definition, const GroundVector& step, double heading);

private:
    bool IsFree(const std::optional<CellCoordinate>& cell, bool isVehicle) const;
    /// Moves the foothold along when the whole way is free.
    bool TryGo(const EntityState& unit, const UnitDefinition& definition, const WorldPosition& to);
    /// From there to the nearest thing that stops it, at most `most`.
    double RoomAt(const WorldPosition& place, double most, bool isVehicle) const;
    double DistanceToBlocked(CellCoordinate cell, const WorldPosition& place) const;
    bool RunsIntoUnit(const EntityState& unit, const UnitDefinition& definition, const WorldPosition& to) const;
    /// Where its foothold is once it stands at `place`; none when no way leads there.
    std::optional<CellCoordinate> FootholdAt(const WorldPosition& place, CellCoordinate foothold, bool isVehicle) const;

    MatchRules& rules_;
    std::optional<CellCoordinate> foothold_;
};

}  // namespace Ordovan::Core
