/*
 * Puts rocks on the map in a pattern chosen by biome: two walls with gaps, single scattered rocks,
 * or mirrored pairs. Each pattern draws places from the map's random stream, drops those too near
 * a base, and hands the rest to TryAddRocks, which also keeps bridges free. Nothing is tried
 * again, so the numbers of rocks are upper limits. Bases and bridges must be in the draft before,
 * as the checks read them.
 */
#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "Base/Text.h"
#include "Rules/Maps/Generation/MapDraft.h"

namespace Ordovan::Rules {

namespace {

constexpr double Width = MapDraft::Width;
constexpr double Height = MapDraft::Height;
/// Scattered rocks keep this distance.
constexpr double FarFromBase = 130;

ObstacleGeometry Rock(std::string_view name, int number, double x, double z, double sizeX, double sizeZ,
                      double height) {
    return {ObstacleKind::Rock, FormatText(name, {ToText(number)}), x, z, sizeX, sizeZ, height, 0, true};
}

/// Whether building room around the bases stays free of the rock.
bool IsClearOfBases(const MapDraft& map, const ObstacleGeometry& rock) {
    // Measured from the base's middle to the rock's edge on each axis: a rock 28 wide is too near
    // when its centre is within 14 + 80 = 94 in X and it is also too near in Z.
    constexpr double room = 80;
    for (const BaseSite& site : map.Bases) {
        if (std::fabs(rock.CenterX - site.Position.X) <= rock.SizeX / 2 + room &&
            std::fabs(rock.CenterZ - site.Position.Z) <= rock.SizeZ / 2 + room) {
            return false;
        }
    }
    return true;
}

/// Whether a rock lies on a bridge or so near that one could not drive onto it.
bool IsAtBridge(const MapDraft& map, const ObstacleGeometry& rock) {
    for (const ObstacleGeometry& bridge : map.Obstacles) {
        // Half of both sizes together is where the two would meet; one cell more keeps the
        // approach open.
        if (bridge.Kind == ObstacleKind::Bridge &&
            std::fabs(rock.CenterX - bridge.CenterX) < MapDraft::CellSize + (bridge.SizeX + rock.SizeX) / 2 &&
            std::fabs(rock.CenterZ - bridge.CenterZ) < MapDraft::CellSize + (bridge.SizeZ + rock.SizeZ) / 2) {
            return true;
        }
    }
    return false;
}

/// Adds all of the rocks or none.
void TryAddRocks(MapDraft& map, std::span<const ObstacleGeometry> rocks) {
    if (std::none_of(rocks.begin(), rocks.end(), [&](const auto& rock) { return IsAtBridge(map, rock); })) {
        // A refusal by TryAdd is ignored: the rocks are simply missing. Small areas may be walled
        // off here, but the bases stay joined.
        map.TryAdd(rocks, MapDraft::Pockets::Allowed);
    }
}

/// Two walls from edge to edge, each with one gap to pass.
void PlaceWalls(MapDraft& map) {
    struct Wall {
        std::string_view Name;
        double X;
        int Gap;
    };
    // Both gaps are drawn before any rock, so the draws don't depend on what fits. The map must be
    // at least 400 high for the bounds to be in order.
    const int firstGap = map.Random.Inclusive(200, static_cast<int>(Height) - 200);
    const int secondGap = map.Random.Inclusive(200, static_cast<int>(Height) - 200);
    const Wall walls[] = {{"Rock_Desert_W1_{0}", std::floor(0.3 * Width), firstGap},
                          {"Rock_Desert_W2_{0}", std::floor(0.7 * Width), secondGap}};
    int number = 0;
    for (int z = 60; z <= Height - 60; z += 48) {
        for (const Wall& wall : walls) {
            const ObstacleGeometry rock = Rock(wall.Name, number, wall.X, z, 28, 44, 20);
            // With a gap at 300, the rocks at 252, 300 and 348 are left out. Those at 204 and 396
            // are 44 deep, which leaves an opening from 226 to 374.
            if (std::abs(z - wall.Gap) > 60 && IsClearOfBases(map, rock)) {
                // Counted before the rock is tried, so a refused one leaves a hole in the numbers.
                // Both walls share the count.
                ++number;
                TryAddRocks(map, {&rock, 1});
            }
        }
    }
}

struct Scatter {
    std::string_view Name;
    int Count;
    int MinSide;
    int MaxSide;
    double Height;
};

void ScatterRocks(MapDraft& map, const Scatter& scatter) {
    for (int i = 0; i < scatter.Count; ++i) {
        const int x = map.Random.Inclusive(80, static_cast<int>(Width) - 80);
        const int z = map.Random.Inclusive(80, static_cast<int>(Height) - 80);
        // The river reaches 28 to either side of the middle; rock centres stay out of 12 more.
        const bool inRiver = map.Biome.HasRiver && std::fabs(z - Height / 2) <= 40;
        // A place given up here has used two draws, any other uses four. Moving the size draws
        // above this test would change all later draws.
        if (inRiver || !map.IsAwayFromBases(x, z, FarFromBase)) {
            continue;
        }
        const int sizeX = map.Random.Inclusive(scatter.MinSide, scatter.MaxSide);
        const int sizeZ = map.Random.Inclusive(scatter.MinSide, scatter.MaxSide);
        const ObstacleGeometry rock = Rock(scatter.Name, i, x, z, sizeX, sizeZ, scatter.Height);
        if (IsClearOfBases(map, rock)) {
            TryAddRocks(map, {&rock, 1});
        }
    }
}

/// Every rock has a twin on the other side of the map's centre.
void ScatterTwinRocks(MapDraft& map) {
    for (int i = 0; i < 8; ++i) {
        const int x = map.Random.Inclusive(80, static_cast<int>(Width / 2) - 60);
        const int z = map.Random.Inclusive(80, static_cast<int>(Height) - 80);
        // The twin needs no such test: the bases mirror each other through the middle, so it is as
        // far from one as this rock is from the other.
        if (!map.IsAwayFromBases(x, z, FarFromBase)) {
            continue;
        }
        const int sizeX = map.Random.Inclusive(18, 32);
        const int sizeZ = map.Random.Inclusive(18, 32);
        const std::array twins{Rock("Rock_Temp_{0}", i, x, z, sizeX, sizeZ, 14),
                               Rock("Rock_Temp_Mirror_{0}", i, Width - x, Height - z, sizeX, sizeZ, 14)};
        if (IsClearOfBases(map, twins[0]) && IsClearOfBases(map, twins[1])) {
            // Passed as one span, so that a pair is added or refused together.
            TryAddRocks(map, twins);
        }
    }
}

}  // namespace

// Biomes not named here get the twin rocks.
void PlaceRocks(MapDraft& map) {
    if (map.Biome.Id == "desert") {
        PlaceWalls(map);
    } else if (map.Biome.Id == "river") {
        ScatterRocks(map, {"Rock_River_{0}", 8, 18, 28, 12});
    } else if (map.Biome.Id == "arctic") {
        ScatterRocks(map, {"Rock_Arctic_{0}", 12, 16, 32, 16});
    } else {
        ScatterTwinRocks(map);
    }
}

}  // namespace Ordovan::Rules
