/*
 * Holds a map while it is being made and sets down its first things: two bases and, in some
 * biomes, a river with bridges. PlaceBasesAndRiver has to run before the other methods are used,
 * because they read the bases, and TryAdd compares new reachable ground with the Reachable filled
 * there. TryAdd changes Obstacles, Grid and Reachable together, so that the three describe the
 * same map.
 */
#include "Rules/Maps/Generation/MapDraft.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Base/Trigonometry.h"

namespace Ordovan::Rules {

namespace {

CellCoordinate CellOf(const BaseSite& site) {
    return {static_cast<int>(site.Position.X / MapDraft::CellSize),
            static_cast<int>(site.Position.Z / MapDraft::CellSize)};
}

/// Whether open ground that could be reached before can't be any more.
bool HasNewPocket(const RasterGrid& grid, const CellMask& before, const CellMask& after) {
    for (int z = 0; z < grid.Height(); ++z) {
        for (int x = 0; x < grid.Width(); ++x) {
            // A cell that a new piece covers is no longer open and so doesn't count as a pocket.
            if (before.Has({x, z}) && !after.Has({x, z}) && grid.IsOpen({x, z})) {
                return true;
            }
        }
    }
    return false;
}

}  // namespace

// Reachable and CrystalCells take their size from Grid, so Grid must stay declared before them.
// Biome and Random are references and must outlive the draft.
MapDraft::MapDraft(const BiomeDefinition& biome, RandomStream& random)
    : Biome(biome),
      Random(random),
      Grid(static_cast<int>(Width / CellSize), static_cast<int>(Height / CellSize), CellSize),
      Reachable(Grid.Width(), Grid.Height()),
      CrystalCells(Grid.Width(), Grid.Height()) {}

// Draws on a copy of the grid, so that a refusal leaves the draft as it was. With Pockets::Allowed
// only the way between the bases counts. The pieces must not be a span of Obstacles itself, as a
// vector can't insert its own range.
bool MapDraft::TryAdd(std::span<const ObstacleGeometry> pieces, Pockets pockets) {
    if (Obstacles.size() + pieces.size() > MapLimits::MaxObstacles) {
        return false;
    }
    RasterGrid grid = Grid;
    for (const ObstacleGeometry& piece : pieces) {
        grid.Draw(piece);
    }
    CellMask reachable = grid.ReachableFrom(CellOf(Bases[0]));
    if (!reachable.Has(CellOf(Bases[1])) || (pockets == Pockets::Refused && HasNewPocket(grid, Reachable, reachable))) {
        return false;
    }
    Grid = std::move(grid);
    Reachable = std::move(reachable);
    Obstacles.insert(Obstacles.end(), pieces.begin(), pieces.end());
    return true;
}

CellMask MapDraft::BankOf(const BaseSite& site) const {
    // Solid cells stay closed in the copy. Lakes are River pieces too and count as water here.
    RasterGrid grid = Grid;
    for (const ObstacleGeometry& obstacle : Obstacles) {
        if (obstacle.Kind == ObstacleKind::River) {
            // Bridges lie under water again.
            grid.Draw(obstacle);
        }
    }
    return grid.ReachableFrom(CellOf(site));
}

bool MapDraft::IsAwayFromBases(double x, double z, double distance) const {
    return std::all_of(Bases.begin(), Bases.end(), [&](const BaseSite& site) {
        return GroundDistance(site.Position, {x, 0, z}) > distance;
    });
}

void PlaceBasesAndRiver(MapDraft& map) {
    constexpr double width = MapDraft::Width;
    constexpr double height = MapDraft::Height;
    constexpr double margin = 96;
    static_assert(width >= 2 * margin && height >= 2 * margin);
    constexpr double pi = 3.141592653589793;

    const double radius = 0.36 * std::min(width, height);
    const double angle = 2 * (map.Random.Fraction() * pi);
    const double offsetX = radius * ExactCos(angle);
    const double offsetZ = radius * ExactSin(angle);
    // The bases lie opposite each other through the middle and stay so after clamping: on a 600 by
    // 600 map with angle 0, X would be 516 and 84 and becomes 504 and 96.
    WorldPosition first{Clamp(width / 2 + offsetX, margin, width - margin), 0,
                        Clamp(height / 2 + offsetZ, margin, height - margin)};
    WorldPosition second{Clamp(width / 2 - offsetX, margin, width - margin), 0,
                         Clamp(height / 2 - offsetZ, margin, height - margin)};

    // Each on its own bank, with room for a base in front of the water.
    constexpr double fromRiver = 140;
    if (map.Biome.HasRiver && std::fabs(first.Z - height / 2) < fromRiver) {
        // Both bases move, which keeps them mirrored: 50 below the middle becomes 140 below, and
        // the other 140 above.
        const double side = first.Z < height / 2 ? -fromRiver : fromRiver;
        first.Z = height / 2 + side;
        second.Z = height / 2 - side;
    }
    map.Bases = {BaseSite(1, first, BiomeDefinitions::BaseApronSize),
                 BaseSite(2, second, BiomeDefinitions::BaseApronSize)};

    if (map.Biome.HasRiver) {
        using enum ObstacleKind;
        // Bridges are 64 deep and the river 56, so each reaches 4 beyond the water on both banks.
        map.Obstacles = {
            {River, "River", width / 2, height / 2, width, 56, 0, 0, true},
            {Bridge, "Bridge_1", 0.32 * width, height / 2, 24, 64, 1.2, 0, false},
            {Bridge, "Bridge_2", 0.68 * width, height / 2, 24, 64, 1.2, 0, false},
        };
    }
    // The river comes before its bridges, which open their cells by removing water; drawn later,
    // it would flood them again. The aprons follow for the same reason.
    for (const ObstacleGeometry& obstacle : map.Obstacles) {
        map.Grid.Draw(obstacle);
    }
    for (const BaseSite& site : map.Bases) {
        map.Grid.DrawApron(site);
    }
    map.Reachable = map.Grid.ReachableFrom(CellOf(map.Bases[0]));
}

}  // namespace Ordovan::Rules
