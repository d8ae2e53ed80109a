/*
 * Holds the state of a single bridge and answers where things lie relative to its deck. Hits are
 * gathered first and taken off together in ApplyHits, which closes the deck's cells in the grid
 * when the bridge falls. Rebuild opens them again. The grid must outlive the bridge, which keeps
 * references to it and to its obstacle.
 */
#include "Rules/Battlefield/Structures/Bridge.h"

#include <algorithm>
#include <utility>

#include "Match/Map/MapControlConfig.h"

namespace Ordovan::Rules {
namespace {

using namespace MapControlConfig;

/// So near to the deck, one still falls.
constexpr double DeckEdge = 0.5;
/// From the edge of the deck to where it is shot at, and how high that is.
constexpr double AimInset = 1;
constexpr double AimHeight = 1.2;

// Two points on the deck's long axis, just past its ends. A deck of 40 by 10 around X 100 has them
// at 80 and 120, moved outwards by BridgeAnchorOffset. Both stay at least 1 inside the map's edge.
std::array<WorldPosition, 2> AnchorsOf(const ObstacleGeometry& deck, const OccupancyGrid& grid) {
    const bool isAlongX = deck.SizeX > deck.SizeZ;
    const double offset = std::max(deck.SizeX, deck.SizeZ) / 2 + BridgeAnchorOffset;
    const auto anchor = [&](double way) {
        return WorldPosition{Clamp(deck.CenterX + (isAlongX ? way : 0), 1, grid.MapWidth() - 1), 0,
                             Clamp(deck.CenterZ + (isAlongX ? 0 : way), 1, grid.MapHeight() - 1)};
    };
    return {anchor(-offset), anchor(offset)};
}

}  // namespace

Bridge::Bridge(int index, OccupancyGrid& grid)
    : index_(index),
      grid_(grid),
      deck_(grid.Blueprint().Obstacles()[static_cast<std::size_t>(index)]),
      cells_(grid.CellsUnder(deck_)),
      anchors_(AnchorsOf(deck_, grid)),
      hitPoints_(BridgeMaxHp) {}

bool Bridge::Carries(const WorldPosition& place) const {
    const auto cell = grid_.WorldToCell(place);
    return DistanceTo(place) <= DeckEdge || (cell && cells_.Contains(*cell));
}

// Clamps the place into the deck shrunk by AimInset: for a deck 40 long around X 100, someone at X
// 60 aims at 81.
WorldPosition Bridge::AimPointFrom(const WorldPosition& place) const {
    const auto nearest = [](double value, double center, double size) {
        return Clamp(value, center - size / 2 + AimInset, center + size / 2 - AimInset);
    };
    return {nearest(place.X, deck_.CenterX, deck_.SizeX), AimHeight, nearest(place.Z, deck_.CenterZ, deck_.SizeZ)};
}

const WorldPosition& Bridge::NearestAnchor(const WorldPosition& place) const {
    return *std::ranges::min_element(anchors_, {}, [&](const auto& anchor) { return GroundDistance(anchor, place); });
}

bool Bridge::IsInRepairReach(const WorldPosition& place) const {
    return GroundDistance(NearestAnchor(place), place) <= BridgeRepairReach ||
           DistanceTo(place) <= BridgeDeckRepairReach;
}

// A bridge that is down gathers no damage, so a rebuilt one doesn't start with old hits.
void Bridge::TakeHit(double damage) {
    if (!IsDestroyed()) {
        pendingDamage_ += damage;
    }
}

bool Bridge::ApplyHits() {
    const bool stood = !IsDestroyed();
    hitPoints_ = std::max(0.0, hitPoints_ - std::exchange(pendingDamage_, 0));
    // True just for the call that brings it down, so its fall is handled once.
    const bool falls = stood && IsDestroyed();
    if (falls) {
        grid_.SetDeckOpen(cells_, false);
    }
    return falls;
}

void Bridge::Rebuild() {
    grid_.SetDeckOpen(cells_, true);
    hitPoints_ = BridgeMaxHp * BridgeRepairFraction;
}

BridgeSnapshot Bridge::Describe() const {
    return {.Index = index_,
            .Center = Center(),
            .SizeX = deck_.SizeX,
            .SizeZ = deck_.SizeZ,
            .HitPoints = hitPoints_,
            .MaxHitPoints = BridgeMaxHp,
            .Destroyed = IsDestroyed(),
            .Anchors = {anchors_.begin(), anchors_.end()}};
}

}  // namespace Ordovan::Rules
