/*
 * Builds a temperate map for two with fixed bases on a diagonal; the seed decides only the rocks
 * and the crystal. The constructor of Draft does all the work, in an order that matters: bases,
 * then rocks, which keep away from them, then crystal, which keeps away from both. Rocks and
 * crystal meet through isTaken_, one flag for each cell, row by row. CreateTemperate then takes
 * the parts out of the draft and adds names, sizes and provenance.
 */
#include "Rules/Maps/SliceBlueprintFactory.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "Base/Errors.h"
#include "Base/RandomStream.h"
#include "Base/Text.h"
#include "Definitions/BiomeDefinitions.h"
#include "Definitions/ContentRevision.h"
#include "Definitions/GameDefinition.h"
#include "Definitions/ResourceDefinitions.h"
#include "Rules/Maps/MapGenerator.h"

namespace Ordovan::Rules::SliceBlueprintFactory {
namespace {

constexpr int Width = GameDefinition::Default.MapWidth;
constexpr int Height = GameDefinition::Default.MapHeight;
constexpr int CellSize = GameDefinition::Default.GridSize;
constexpr int Columns = Width / CellSize;
constexpr int Rows = Height / CellSize;

constexpr double SpawnMargin = 96;
constexpr double SpawnShare = 0.36;
/// Cosine and sine of the first base's direction from the middle.
constexpr double SpawnCosine = -0.7071067811865477;
constexpr double SpawnSine = -0.7071067811865475;

constexpr int RockPairs = 8;
constexpr double RockHeight = 14;
/// From the middle of a base to the middle of a rock, and to its edge.
constexpr double RockDistance = 130;
constexpr double RockMargin = 80;

constexpr double CrystalDistance = 55;
/// Of steps for each cell that a field may look for its place.
constexpr int Patience = 14;

class Draft {
public:
    // Adds 1 because SeedFromNumber gives 0 and 1 the same seed; this way seeds 0 and 1 make
    // different maps. The sum is taken unsigned, so the largest seed doesn't overflow.
    explicit Draft(std::int32_t seed)
        : random_(MapGenerator::SeedFromNumber(static_cast<std::uint32_t>(seed) + 1)),
          isTaken_(static_cast<std::size_t>(Columns * Rows)) {
        const double distance = SpawnShare * std::min(Width, Height);
        // Side 1 and -1 mirror the bases through the middle: on a 600 by 600 map the distance is
        // 216, and both coordinates are about 147 for the first base and 453 for the second.
        for (const int side : {1, -1}) {
            const WorldPosition place{
                std::clamp(Width / 2.0 + side * distance * SpawnCosine, SpawnMargin, Width - SpawnMargin), 0,
                std::clamp(Height / 2.0 + side * distance * SpawnSine, SpawnMargin, Height - SpawnMargin)};
            Parts.BaseSites.emplace_back(side == 1 ? 1 : 2, place, BiomeDefinitions::BaseApronSize);
        }
        PlaceRocks();
        PlaceCrystal();
    }

    MapBlueprintParts Parts;

private:
    double DistanceToSpawns(double x, double z) const {
        // Starts above any distance that is possible within the map.
        double distance = Width + Height;
        for (const BaseSite& base : Parts.BaseSites) {
            distance = std::min(distance, GroundDistance({x, 0, z}, base.Position));
        }
        return distance;
    }

    void PlaceRocks() {
        for (int pair = 0; pair < RockPairs; ++pair) {
            const int x = random_.Inclusive(80, Width / 2 - 60);
            const int z = random_.Inclusive(80, Height - 80);
            // Testing one rock is enough for the pair, since rocks and bases are mirrored alike. A
            // place that is skipped draws no sizes.
            if (DistanceToSpawns(x, z) <= RockDistance) {
                continue;
            }
            const int sizeX = random_.Inclusive(18, 32);
            const int sizeZ = random_.Inclusive(18, 32);
            const std::string name = "rock_" + ToText(pair);
            TryAddRock(name + "_a", x, z, sizeX, sizeZ);
            TryAddRock(name + "_b", Width - x, Height - z, sizeX, sizeZ);
        }
    }

    void TryAddRock(const std::string& name, double x, double z, double sizeX, double sizeZ) {
        // Still needed after the test of distance: a rock of 32 by 32 that is 95 away on both axes
        // is about 134 from the base, yet 95 is within 16 + 80 = 96.
        const bool isNearBase = std::ranges::any_of(Parts.BaseSites, [&](const BaseSite& base) {
            return std::abs(x - base.Position.X) <= sizeX / 2 + RockMargin &&
                   std::abs(z - base.Position.Z) <= sizeZ / 2 + RockMargin;
        });
        if (isNearBase) {
            return;
        }
        Parts.Obstacles.emplace_back(ObstacleKind::Rock, name, x, z, sizeX, sizeZ, RockHeight, 0, true);
        // Takes one cell more on each side than the rock covers, cut off at the map's edge, so
        // that crystal doesn't touch it. With cells of 10, a rock from 100 to 120 covers cells 10
        // and 11 and takes 9 to 12.
        const auto first = [](double edge) { return std::max(0, static_cast<int>(std::floor(edge / CellSize)) - 1); };
        const auto last = [](double edge, int count) {
            return std::min(count - 1, static_cast<int>(std::ceil(edge / CellSize)));
        };
        for (int row = first(z - sizeZ / 2); row <= last(z + sizeZ / 2, Rows); ++row) {
            for (int column = first(x - sizeX / 2); column <= last(x + sizeX / 2, Columns); ++column) {
                isTaken_[static_cast<std::size_t>(row * Columns + column)] = true;
            }
        }
    }

    void PlaceCrystal() {
        const int cells = ResourceDefinitions::Default.CrystalFieldCellCount;
        for (const BaseSite& base : Parts.BaseSites) {
            // Signs that point from the base to the middle. They turn the offsets below with the
            // base, which keeps the fields of both players mirrored.
            const double towardsX = base.Position.X <= Width / 2.0 ? 1 : -1;
            const double towardsZ = base.Position.Z <= Height / 2.0 ? 1 : -1;
            const auto grow = [&](double x, double z) {
                Grow(static_cast<int>(std::floor((base.Position.X + x) / CellSize)),
                     static_cast<int>(std::floor((base.Position.Z + z) / CellSize)), cells);
            };
            // For the first base both signs are 1, so the fields start at offsets (0, 140) and
            // (115, -35); for the second they are (0, -140) and (-115, 35).
            grow(70 * (towardsX - towardsZ), 70 * (towardsX + towardsZ));
            grow(75 * towardsZ + 40 * towardsX, 40 * towardsZ - 75 * towardsX);
        }
        // Two fields in the middle row, 8 columns to either side, with half as many cells again as
        // one at a base: 60 instead of 40, for instance.
        Grow(Columns / 2 - 8, Rows / 2, cells * 3 / 2);
        Grow(Columns / 2 + 8, Rows / 2, cells * 3 / 2);
    }

    /// Wanders from one cell to the next and leaves crystal where there is room.
    void Grow(int column, int row, int cells) {
        const double amount = ResourceDefinitions::Default.CrystalPerCell;
        // For 20 cells the walk has at most 280 steps. If they don't suffice, the field stays
        // smaller and no error is raised.
        for (int placed = 0, step = 0; placed < cells && step < Patience * cells; ++step) {
            const bool isInside = column >= 0 && column < Columns && row >= 0 && row < Rows;
            // The walk may leave the map and come back. Outside, the index is a mere placeholder,
            // and isInside keeps it from being used.
            const std::size_t cell = isInside ? static_cast<std::size_t>(row * Columns + column) : 0;
            if (isInside && !isTaken_[cell] &&
                DistanceToSpawns((column + 0.5) * CellSize, (row + 0.5) * CellSize) > CrystalDistance) {
                Parts.ResourceFields.emplace_back(column, row, amount, amount);
                // Keeps this walk and later fields from laying crystal on the same cell twice. The
                // walk may still cross taken cells.
                isTaken_[cell] = true;
                ++placed;
            }
            const int direction = random_.Inclusive(1, 4);
            column += direction == 1 ? 1 : direction == 2 ? -1 : 0;
            row += direction == 3 ? 1 : direction == 4 ? -1 : 0;
        }
    }

    RandomStream random_;
    /// Where rocks or crystal lie.
    std::vector<bool> isTaken_;
};

}  // namespace

MapBlueprint CreateTemperate(std::int32_t seed) {
    if (seed < 0) {
        // The seed is signed, and negative ones are refused before any drawing.
        throw ArgumentRangeError("seed");
    }
    MapBlueprintParts parts = std::move(Draft(seed).Parts);
    const GameDefinition& game = GameDefinition::Default;
    parts.MapName = "PlayableSlice-Temperate";
    parts.Biome = "temperate";
    parts.ContentRevision = ContentRevision();
    parts.RulesRevision = RulesVersion;
    parts.MapWidth = Width;
    parts.MapHeight = Height;
    parts.GridSize = CellSize;
    // All rocks here have the same height, so it is enough to know whether there are any.
    parts.AirCruiseHeight =
        std::max(game.AirCruiseHeight, game.AirRockClearance + (parts.Obstacles.empty() ? 0 : RockHeight));
    parts.Provenance = {"OV.Bootstrap.SliceBlueprintFactory", "1", "temperate-slice", seed};
    return MapBlueprint(std::move(parts));
}

}  // namespace Ordovan::Rules::SliceBlueprintFactory
