#pragma once

#include <vector>

#include "Core/Battlefield/Snapshots.h"
#include "Core/Map/MapBlueprint.h"

namespace Ordovan::Core {

/// A building of the landscape that infantry can hold, once an engineer has made it more than a ruin.
struct GarrisonStructure {
    /// `index` is its place among the map's obstacles.
    GarrisonStructure(int index, LandmarkRole role, const ObstacleGeometry& walls);

    bool IsRuin() const { return HitPoints <= 0; }
    bool IsFull() const { return static_cast<int>(Occupants.size()) >= Slots; }
    WorldPosition Center() const { return {Walls.CenterX, 0, Walls.CenterZ}; }
    /// Near enough to enter or repair it.
    bool IsInReach(const WorldPosition& place) const;
    /// Where the occupant with that number stands: evenly spread, just inside the walls.
    WorldPosition SlotAt(std::size_t number) const;

    int Index;
    LandmarkRole Role;
    const ObstacleGeometry& Walls;
    int Slots;
    double MaxHitPoints;
    double HitPoints = 0;
    /// By id, all of one team.
    std::vector<EntityKey> Occupants{};
    /// Who came first; 0 when it is empty.
    std::int64_t OccupantOwner = 0;

    // Since the last tick
    double PendingDamage = 0;
    bool IsSetOnFire = false;
};

}  // namespace Ordovan::Core
