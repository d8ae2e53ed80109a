#pragma once

// Where a unit gets to that a player steers. It may walk right up to a rock, over ground that path finding leaves out,
// but never through: its foothold, the free cell that it stands on or beside, only moves to neighbours that every unit
// could walk to. It changes the record that it is given, and nothing else.
//
//     PossessionGround ground(surroundings);
//     ground.Stand(unit, definition);                            // before it moves
//     ground.Step(unit, definition, {2, 0}, heading);

#include <functional>
#include <optional>

#include "Definitions/UnitDefinitions.h"
#include "Match/Entities/Entity.h"
#include "Match/Entities/GroundVector.h"
#include "Match/Ground/OccupancyGrid.h"

namespace Ordovan::Match {

/// What a steered unit may run into: as the match has it, or as far as its player knows.
class ISurroundings {
public:
    using Visitor = std::function<void(const EntityState& unit, const UnitDefinition& definition)>;

    virtual ~ISurroundings() = default;

    virtual const OccupancyGrid& Grid() const = 0;
    /// None for what is no building.
    virtual std::optional<CellRectangle> FootprintOf(std::int64_t occupant) const = 0;
    /// All who stand on the ground there, and perhaps some who are a little farther away.
    virtual void VisitUnitsNear(const WorldPosition& place, double reach, const Visitor& visit) const = 0;
};

class PossessionGround {
public:
    explicit PossessionGround(const ISurroundings& surroundings) : surroundings_(surroundings) {}

    /// It was put there, wherever it was before.
    void StartFrom(const EntityState& unit, const UnitDefinition& definition);
    /// Gets it back to where it can walk if something has come down on its foothold.
    void Stand(EntityState& unit, const UnitDefinition& definition);
    /// Leaves it where it can follow orders again.
    void Settle(EntityState& unit, const UnitDefinition& definition);

    /// As far as the way is free, or along the wall.
    void Step(EntityState& unit, const UnitDefinition& definition, const GroundVector& step, double heading);
    /// All the way or not at all.
    bool TryLeap(EntityState& unit, const UnitDefinition& definition, const GroundVector& step, double heading);
    /// No wall stands between the two places. A body may touch one, or other units.
    bool IsOpen(const WorldPosition& from, const WorldPosition& to, bool isVehicle) const;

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

    const ISurroundings& surroundings_;
    std::optional<CellCoordinate> foothold_;
};

}  // namespace Ordovan::Match
