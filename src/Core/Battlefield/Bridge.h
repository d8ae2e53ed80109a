#pragma once

#include <array>
#include <vector>

#include "Core/Battlefield/Snapshots.h"
#include "Core/Map/OccupancyGrid.h"

namespace Ordovan::Core {

/// One bridge: where it lies, what it still bears, and the cells that it closes while it is down.
class Bridge {
public:
    /// `index` is its place among the map's obstacles. It holds cells of the grid as `occupantId`.
    Bridge(int index, OccupancyGrid& grid, std::int64_t occupantId);

    bool IsDestroyed() const { return hitPoints_ <= 0; }
    double DistanceTo(const WorldPosition& place) const { return deck_.DistanceTo(place); }
    /// Whoever stands there falls with it.
    bool Carries(const WorldPosition& place) const;
    WorldPosition Center() const { return {deck_.CenterX, 0, deck_.CenterZ}; }
    /// A point on the deck to shoot at.
    WorldPosition AimPointFrom(const WorldPosition& place) const;
    /// Where one steps onto it.
    const WorldPosition& NearestAnchor(const WorldPosition& place) const;
    bool IsInRepairReach(const WorldPosition& place) const;

    /// Counts when the rules of bridges have their turn.
    void TakeHit(double damage);
    /// Whether there was a hit since the last time.
    bool ApplyHits();
    /// Closes what is still open; what others hold stays open until they are gone.
    void CloseDeck(const MatchStamp& stamp);
    void Rebuild(const MatchStamp& stamp);

    BridgeSnapshot Describe() const;

private:
    struct DeckCell {
        CellCoordinate Cell;
        bool IsClosed = false;
    };

    int index_;
    OccupancyGrid& grid_;
    const ObstacleGeometry& deck_;
    std::int64_t occupantId_;
    std::array<WorldPosition, 2> anchors_;
    std::vector<DeckCell> cells_;
    double hitPoints_;
    double pendingDamage_ = 0;
};

}  // namespace Ordovan::Core
