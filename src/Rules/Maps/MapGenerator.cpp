/*
 * Runs the stages of map making in their fixed order over one random stream and packs the result
 * into a blueprint, together with a record of where it came from. The overload with a seed starts
 * a fresh stream; the other goes on from the state it is given, so its map depends on what was
 * drawn before.
 */
#include "Rules/Maps/MapGenerator.h"

#include <algorithm>

#include "Base/Errors.h"
#include "Base/Text.h"
#include "Definitions/ContentRevision.h"
#include "Rules/Maps/Generation/MapDraft.h"

namespace Ordovan::Rules::MapGenerator {

namespace {

constexpr const char* RandomAlgorithm = "xorshift32-v1";
/// To be raised with every change that gives an old seed another map.
constexpr const char* LayoutRevision = "map-layout-v4";
constexpr const char* RiverLayoutRevision = "map-layout-river-v5";

/// High enough to fly over every rock and ruin.
double AirCruiseHeight(const std::vector<ObstacleGeometry>& obstacles) {
    // The default is the lower limit, which stays when there are no rocks or custom pieces. Rivers
    // and bridges don't count.
    double height = GameDefinition::Default.AirCruiseHeight;
    for (const ObstacleGeometry& obstacle : obstacles) {
        if (obstacle.Kind == ObstacleKind::Rock || obstacle.Kind == ObstacleKind::Custom) {
            height = std::max(height, obstacle.Height + GameDefinition::Default.AirRockClearance);
        }
    }
    return height;
}

}  // namespace

// 0 and 1 give the same seed. The product wraps at 32 bits, so 2 gives 1013904226; as the factor
// is odd, different numbers from 1 up give different seeds, and none gives 0.
std::uint32_t SeedFromNumber(std::uint32_t number) {
    // No chance comes of 0.
    return std::max(number, 1u) * 2654435761u;
}

MapBlueprint Generate(std::string_view biome, std::uint32_t seed) {
    RandomStream random(seed);
    return Generate(biome, random);
}

MapBlueprint Generate(std::string_view biome, RandomStream& random) {
    if (biome.find_first_not_of(' ') == std::string_view::npos) {
        throw ArgumentError("Biome name cannot be null or empty.", "biome");
    }
    // Taken before the first draw, since the tape below records where the stream stood at the
    // start and at the end.
    const std::int64_t firstState = random.State();
    const std::int64_t firstDraw = random.Draws();
    MapDraft map(BiomeDefinitions::Get(biome), random);
    PlaceBasesAndRiver(map);
    PlaceRocks(map);
    PlaceCrystal(map);
    PlaceFeatures(map);

    const std::string tape = FormatText("map:{0}:{1}:{2}:{3}:{4}",
                                        {ToText(std::int64_t{random.Seed()}), ToText(firstState), ToText(firstDraw),
                                         ToText(std::int64_t{random.State()}), ToText(random.Draws())});
    MapBlueprintParts parts;
    parts.MapName = "Map_" + std::string(biome);
    parts.Biome = biome;
    parts.ContentRevision = ContentRevision();
    parts.RulesRevision = RulesVersion;
    parts.MapWidth = MapDraft::Width;
    parts.MapHeight = MapDraft::Height;
    parts.GridSize = MapDraft::CellSize;
    // Has to come before the obstacles are moved out of the draft.
    parts.AirCruiseHeight = AirCruiseHeight(map.Obstacles);
    parts.BaseSites.assign(map.Bases.begin(), map.Bases.end());
    parts.Obstacles = std::move(map.Obstacles);
    parts.ResourceFields = std::move(map.Crystal);
    parts.Provenance = {RandomAlgorithm, map.Biome.HasRiver ? RiverLayoutRevision : LayoutRevision, tape,
                        random.Seed()};
    return MapBlueprint(std::move(parts));
}

}  // namespace Ordovan::Rules::MapGenerator
