/*
 * Draws lakes, landmark clusters and relief rocks at random and fits them onto a map that already
 * has its bases, river, rocks and crystal. The Place functions share one pattern: a Draw function
 * makes a candidate from the random stream, TryAddFeature keeps or drops it whole, and this goes
 * on until the wanted count or the limit of attempts is reached. Dropped candidates have used up
 * draws too, so a changed check in HasRoom shifts whatever is drawn afterwards. Kept ones close
 * ground in the draft and leave less room for later features.
 */
#include <algorithm>
#include <cmath>

#include "Base/Numbers.h"
#include "Base/Text.h"
#include "Match/Ground/CellRectangle.h"
#include "Match/Map/MapFeatureLayout.h"
#include "Rules/Maps/Generation/MapDraft.h"

namespace Ordovan::Rules {

namespace {

using namespace MapFeatureLayout;

constexpr double CellSize = MapDraft::CellSize;

/// Where the centres of features are drawn.
constexpr int LowCenter = 88;
constexpr int HighCenterX = static_cast<int>(MapDraft::Width) - LowCenter;
constexpr int HighCenterZ = static_cast<int>(MapDraft::Height) - LowCenter;

struct Box {
    double MinX;
    double MaxX;
    double MinZ;
    double MaxZ;

    Box GrownBy(double margin) const { return {MinX - margin, MaxX + margin, MinZ - margin, MaxZ + margin}; }
    // Strict comparisons: boxes that merely share an edge don't touch.
    bool Touches(double x, double z, double halfX, double halfZ) const {
        return MaxX > x - halfX && MinX < x + halfX && MaxZ > z - halfZ && MinZ < z + halfZ;
    }
};

/// Whether every cell of the box is open and bears no crystal.
bool IsFreeGround(const MapDraft& map, const Box& box) {
    // An edge right on a cell border doesn't take in the cell beyond: counted in cells, a box from
    // 2.0 to 5.0 covers 2 to 4, one from 2.5 to 5.1 covers 2 to 5.
    const auto first = [](double edge) { return static_cast<int>(std::floor(edge / CellSize)); };
    const auto last = [](double edge) { return static_cast<int>(std::ceil(edge / CellSize)) - 1; };
    return CellRectangle::Between({first(box.MinX), first(box.MinZ)}, {last(box.MaxX), last(box.MaxZ)})
        .HasOnly([&](CellCoordinate cell) { return map.Grid.IsOpen(cell) && !map.CrystalCells.Has(cell); });
}

// Tests one piece, grown by its clearance, against the map as it stands. The map's edge is
// measured from that box; bases, bridges, closed cells and crystal from a lane that is wider by
// LaneMoatCells on each side.
bool HasRoom(const MapDraft& map, const ObstacleGeometry& piece) {
    const Box box = Box{piece.CenterX - piece.SizeX / 2, piece.CenterX + piece.SizeX / 2,
                        piece.CenterZ - piece.SizeZ / 2, piece.CenterZ + piece.SizeZ / 2}
                        .GrownBy(piece.ClearancePadding);
    if (box.MinX < EdgeMargin || box.MinZ < EdgeMargin || box.MaxX > MapDraft::Width - EdgeMargin ||
        box.MaxZ > MapDraft::Height - EdgeMargin) {
        return false;
    }
    const Box lane = box.GrownBy(LaneMoatCells * CellSize);
    for (const BaseSite& site : map.Bases) {
        const double half = site.ApronSize / 2 + BaseZoneExtra;
        if (lane.Touches(site.Position.X, site.Position.Z, half, half)) {
            return false;
        }
    }
    // Bridge cells are open ground in the grid, so IsFreeGround alone would let a piece stand on a
    // bridge or close its ends.
    for (const ObstacleGeometry& bridge : map.Obstacles) {
        if (bridge.Kind == ObstacleKind::Bridge &&
            lane.Touches(bridge.CenterX, bridge.CenterZ, bridge.SizeX / 2 + CellSize, bridge.SizeZ / 2 + CellSize)) {
            return false;
        }
    }
    return IsFreeGround(map, lane);
}

/// Adds the whole feature or nothing of it.
bool TryAddFeature(MapDraft& map, std::span<const ObstacleGeometry> pieces) {
    // All pieces are tested before the first is added, so those of one feature may lie side by
    // side without being in each other's way. TryAdd then refuses what parts the bases or cuts off
    // open ground.
    return std::all_of(pieces.begin(), pieces.end(), [&](const auto& piece) { return HasRoom(map, piece); }) &&
           map.TryAdd(pieces, MapDraft::Pockets::Refused);
}

/// A lake is a row of strips, one cell wide, that together look round.
std::vector<ObstacleGeometry> DrawLake(RandomStream& random, int number) {
    const int centerX = random.Inclusive(LowCenter, HighCenterX);
    const int centerZ = random.Inclusive(LowCenter, HighCenterZ);
    const int radius = random.Inclusive(28, 44);
    const int reach = random.Inclusive(4, 6);
    const bool alongX = random.Inclusive(0, 1) == 1;
    std::vector<ObstacleGeometry> strips;
    for (int i = -reach; i <= reach; ++i) {
        // Dividing by reach + 1 keeps the part below 1 in size, so the outermost strips don't
        // shrink to nothing: with reach 6, radius 28 and i = 6 the half width is about 14.4, and
        // still 10.4 after the largest cut of 4.
        const double part = static_cast<double>(i) / (reach + 1);
        const double halfWidth = std::sqrt(1 - part * part) * radius + random.Inclusive(-4, 4);
        const int shift = random.Inclusive(-6, 6);
        const std::string name = FormatText("Lake_{0}_{1}", {ToText(number), ToText(i + reach)});
        const double along = i * CellSize;
        if (alongX) {
            strips.emplace_back(ObstacleKind::River, name, centerX + along, centerZ + shift, CellSize, 2 * halfWidth, 0,
                                0, true);
        } else {
            strips.emplace_back(ObstacleKind::River, name, centerX + shift, centerZ + along, 2 * halfWidth, CellSize, 0,
                                0, true);
        }
    }
    return strips;
}

void PlaceLakes(MapDraft& map) {
    constexpr int attemptsPerLake = 60;
    const Range wanted = map.Biome.Id == "temperate" ? Range{1, 2}
                         : map.Biome.Id == "desert"  ? Range{0, 1}
                                                     : Range{1, 1};
    const int count = map.Random.Inclusive(wanted.Min, wanted.Max);
    int placed = 0;
    // One pool of attempts serves all lakes, 120 for two of them. When it runs out, the map has
    // fewer lakes. The number rises only on success, so names have no gaps.
    for (int attempt = 0; attempt < attemptsPerLake * count && placed < count; ++attempt) {
        placed += TryAddFeature(map, DrawLake(map.Random, placed)) ? 1 : 0;
    }
}

std::vector<ObstacleGeometry> DrawLandmark(RandomStream& random, LandmarkArchetype archetype, int cluster) {
    const int centerX = random.Inclusive(LowCenter, HighCenterX);
    const int centerZ = random.Inclusive(LowCenter, HighCenterZ);
    // Drawn once for the whole cluster, so that its pieces turn together; the variant is drawn for
    // each piece.
    const int quarter = random.Inclusive(0, 3);
    std::vector<ObstacleGeometry> pieces;
    for (const LandmarkPiece& upright : Template(archetype)) {
        const LandmarkPiece piece = RotateQuarter(upright, quarter);
        const int variant = random.Inclusive(0, MaxVariant - 1);
        pieces.emplace_back(
            ObstacleKind::Custom,
            LandmarkName({cluster, archetype, piece.Role, variant, quarter}, static_cast<int>(pieces.size())),
            piece.OffsetX + centerX, piece.OffsetZ + centerZ, piece.SizeX, piece.SizeZ, piece.Height, ClearancePadding,
            true);
    }
    return pieces;
}

void PlaceLandmarks(MapDraft& map) {
    constexpr int attemptsPerCluster = 120;
    std::vector<LandmarkArchetype> archetypes(GuaranteedOrder.begin(), GuaranteedOrder.end());
    for (int extra = map.Random.Inclusive(0, 2); extra > 0; --extra) {
        // The cast needs LandmarkArchetype to have the values 0 to 5.
        archetypes.push_back(static_cast<LandmarkArchetype>(map.Random.Inclusive(0, 5)));
    }
    int cluster = 0;
    for (const LandmarkArchetype archetype : archetypes) {
        bool placed = false;
        for (int attempt = 0; attempt < attemptsPerCluster && !placed; ++attempt) {
            placed = TryAddFeature(map, DrawLandmark(map.Random, archetype, cluster));
        }
        // Each cluster has its own 120 attempts. One that finds no room is left out, and its
        // number goes to the next.
        cluster += placed ? 1 : 0;
    }
}

ObstacleGeometry DrawRelief(RandomStream& random, std::span<const MapReliefKind> kinds, int number) {
    // There must be at least one kind, or the upper bound would be -1.
    const MapReliefKind kind = kinds[random.Inclusive(0, static_cast<int>(kinds.size()) - 1)];
    const Shape& shape = ReliefShape(kind);
    double sizeX = random.Inclusive(shape.Side.Min, shape.Side.Max);
    double sizeZ = random.Inclusive(shape.Side.Min, shape.Side.Max);
    // One side is kept and the other becomes 1.6 times as long, 30 by 48 for instance. The side
    // that is overwritten has still used its draw, and the choice between them takes one more.
    if (shape.Elongated) {
        if (random.Inclusive(0, 1) != 0) {
            sizeZ = RoundHalfToEven(sizeX * 1.6);
        } else {
            sizeX = RoundHalfToEven(sizeZ * 1.6);
        }
    }
    const double height = random.Inclusive(shape.Height.Min, shape.Height.Max);
    const int centerX = random.Inclusive(LowCenter, HighCenterX);
    const int centerZ = random.Inclusive(LowCenter, HighCenterZ);
    const int variant = random.Inclusive(0, MaxVariant - 1);
    return {ObstacleKind::Rock,
            ReliefName({kind, variant}, number),
            static_cast<double>(centerX),
            static_cast<double>(centerZ),
            sizeX,
            sizeZ,
            height,
            ClearancePadding,
            true};
}

void PlaceRelief(MapDraft& map) {
    constexpr int attemptsPerPiece = 90;
    const std::span<const MapReliefKind> kinds = ReliefKinds(map.Biome.Id);
    const Range budget = ReliefBudget(map.Biome.Id);
    const int count = map.Random.Inclusive(budget.Min, budget.Max);
    int placed = 0;
    for (int attempt = 0; attempt < attemptsPerPiece * count && placed < count; ++attempt) {
        const ObstacleGeometry piece = DrawRelief(map.Random, kinds, placed);
        placed += TryAddFeature(map, {&piece, 1}) ? 1 : 0;
    }
}

}  // namespace

// The order decides who gets the ground, since what is placed earlier is closed to later stages.
// Crystal must be in CrystalCells by now, or features could cover it.
void PlaceFeatures(MapDraft& map) {
    PlaceLakes(map);
    PlaceLandmarks(map);
    PlaceRelief(map);
}

}  // namespace Ordovan::Rules
