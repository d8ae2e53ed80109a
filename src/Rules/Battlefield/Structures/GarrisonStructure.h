#pragma once

#include <algorithm>
#include <vector>

#include "Match/Map/MapBlueprint.h"
#include "Match/Picture/Snapshots.h"

namespace Ordovan::Rules {

using namespace Match;

/// A building of the landscape that infantry can hold once an engineer has made it more than a ruin.
struct GarrisonStructure {
    /// `index` is its place among the map's obstacles.
    GarrisonStructure(int index, LandmarkRole role, const ObstacleGeometry& walls);

    bool IsRuin() const { return HitPoints <= 0; }
    bool IsFull() const { return std::ssize(Occupants) >= Slots; }
    double DistanceTo(const WorldPosition& place) const { return Walls.DistanceTo(place); }
    WorldPosition Center() const { return {Walls.CenterX, 0, Walls.CenterZ}; }
    /// Whether somebody at this place is near enough to enter or repair the structure.
    bool IsInReach(const WorldPosition& place) const;
    /// Where each occupant stands: evenly spread, just inside the walls.
    WorldPosition SlotAt(std::size_t occupant) const;
    /// Just inside the walls, as near to `place` as one gets.
    WorldPosition WindowTo(const WorldPosition& place) const;
    /// A place outside the walls, on the way from the middle over `place`.
    WorldPosition OutsideFrom(const WorldPosition& place) const;

    int Index;
    LandmarkRole Role;
    const ObstacleGeometry& Walls;
    int Slots;
    double MaxHitPoints;
    double HitPoints = 0;
    /// The units inside, by id, all of one team.
    std::vector<EntityKey> Occupants{};
    /// The owner of the unit that came first; 0 when the structure is empty.
    std::int64_t OccupantOwner = 0;

    // What has hit it since the last tick
    double PendingDamage = 0;
    bool IsSetOnFire = false;
};

}  // namespace Ordovan::Rules
