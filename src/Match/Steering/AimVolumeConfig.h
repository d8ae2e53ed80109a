#pragma once

// The shapes that stand for units and buildings when a player aims at them in first person, and how a ray meets them.

#include <optional>

#include "Definitions/BuildingDefinitions.h"
#include "Definitions/UnitDefinitions.h"
#include "Match/Entities/Entity.h"

namespace Ordovan::Match::AimVolumeConfig {

/// How much a target widens with every unit of distance: the tangents of 1.5 and of 3 degrees.
inline constexpr double AimAssistTan = 0.026185921569186924;
inline constexpr double AirToGroundAimAssistTan = 0.0524077792830412;
/// World units around the point on the ground that a helicopter aims at in which it still finds a target.
inline constexpr double AirToGroundMinRadius = 4;

/// Walls stand back from the edge of the footprint.
inline constexpr double BuildingBodyFraction = 0.9;

/// An upright capsule without caps.
struct UnitShape {
    double BaseY = 0;
    double TopY = 0;
    double Radius = 0;
};

struct Box {
    WorldPosition Low;
    WorldPosition High;
};

/// `airHeight` is where aircraft fly.
UnitShape UnitVolume(const UnitDefinition& unit, const WorldPosition& position, double airHeight);
Box BuildingVolume(const BuildingDefinition& building, const WorldPosition& position, double gridSize);

/// Where a ray passes closest to something: how far along, and how far off.
struct Pass {
    double Along = 0;
    double Miss = 0;
};

/// How far along the ray a unit is hit; none when it is missed. Vehicles are longer than their volume, along `heading`.
/// `assist` is how much the unit widens with every unit of distance.
std::optional<double> RayToUnit(const WorldPosition& origin, const WorldPosition& direction, const UnitDefinition& unit,
                                const WorldPosition& position, double heading, double airHeight, double assist = 0);
/// `direction` has length 1. The segment stands at `foot.X` and `foot.Z`.
Pass RayToVerticalSegment(const WorldPosition& origin, const WorldPosition& direction, const WorldPosition& foot,
                          double baseY, double topY);
/// The way to where the ray enters the box, 0 from inside; none when it misses.
std::optional<double> RayBox(const WorldPosition& origin, const WorldPosition& direction, const Box& box);

}  // namespace Ordovan::Match::AimVolumeConfig
