#pragma once

#include <array>

#include "Match/Ground/OccupancyGrid.h"
#include "Match/Picture/Snapshots.h"

namespace Ordovan::Rules {

using namespace Match;

/// One bridge: where it lies, what it still bears, and whether its deck is open.
class Bridge {
public:
    /// `index` is its place among the map's obstacles.
    Bridge(int index, OccupancyGrid& grid);

    bool IsDestroyed() const { return hitPoints_ <= 0; }
    double DistanceTo(const WorldPosition& place) const { return deck_.DistanceTo(place); }
    /// Whether somebody at this place falls with the bridge.
    bool Carries(const WorldPosition& place) const;
    WorldPosition Center() const { return {deck_.CenterX, 0, deck_.CenterZ}; }
    /// A point on the deck to shoot at.
    WorldPosition AimPointFrom(const WorldPosition& place) const;
    /// Where one steps onto the bridge, at the end nearer to `place`.
    const WorldPosition& NearestAnchor(const WorldPosition& place) const;
    bool IsInRepairReach(const WorldPosition& place) const;

    /// Hits the bridge. The damage counts when the rules of bridges have their turn.
    void TakeHit(double damage);
    /// Takes what has hit it since the last time. True when it falls by that: nobody gets across any more.
    bool ApplyHits();
    void Rebuild();

    BridgeSnapshot Describe() const;

private:
    int index_;
    OccupancyGrid& grid_;
    const ObstacleGeometry& deck_;
    /// Every cell that leads across, also where the deck covers only a part of it.
    CellRectangle cells_;
    std::array<WorldPosition, 2> anchors_;
    double hitPoints_;
    double pendingDamage_ = 0;
};

}  // namespace Ordovan::Rules
