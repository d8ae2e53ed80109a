/*
 * Holds the map generator to recorded maps and to rules that must outlast changes to its code. One
 * test compares finished maps with stored numbers, and two count where crystal and bases land over
 * a run of seeds. The last two hand in a RandomStream of their own, to see what is noted of its
 * position and whether a refused call used it up.
 */
#include <cmath>
#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Rules/Maps/MapGenerator.h"

namespace Ordovan::Rules {

using namespace Match;
namespace {

// Old seeds must keep their maps, and every machine must make the same ones. If only the hash differs, look at sine,
// cosine and the bytes of the blueprint; if the tape differs too, a draw is out of order.
TEST(MapGenerator, MakesTheKnownMaps) {
    struct Case {
        const char* Biome;
        std::size_t Obstacles;
        const char* Tape;
        const char* Hash;
    };
    for (const Case& known : {
             Case{"temperate", 100, "map:1:1:0:3975533115:10212",
                  "ea4a1ea1594e5087af0abdf8e0ca2242e2797e705f09ba07b39441a92d529c3a"},
             Case{"desert", 98, "map:1:1:0:1114514302:14823",
                  "84eda0bbfa2f463eba4f93cd1d0199c4252884e33fea79ff683f7fdda9a78140"},
             Case{"arctic", 75, "map:1:1:0:3646636963:2037",
                  "18d5b02f02f69262e93f29ddcc9e434a783beddd865bbfc22f13db3bae412699"},
             Case{"river", 85, "map:1:1:0:528081570:7723",
                  "6d172c8af1a6b065d5c480fbebc5978546177022cb953afdc413437f509dff90"},
             Case{"wasteland", 97, "map:1:1:0:668941250:11620",
                  "26e40705a51b999dd5a6a218720484197dac367c5f7fce9af90aed46b3b6a498"},
         }) {
        const MapBlueprint map = MapGenerator::Generate(known.Biome, 1);
        EXPECT_EQ(map.MapName(), "Map_" + std::string(known.Biome));
        EXPECT_EQ(map.Obstacles().size(), known.Obstacles) << known.Biome;
        EXPECT_EQ(map.Provenance().TapeId, known.Tape) << known.Biome;
        // Whatever tables and rules say today
        MapBlueprintParts parts = map.Parts();
        // The parts are a copy, so the generated map stays as it is and a second blueprint is
        // built from the changed ones. Its hash then compares with one recorded under the same two
        // revisions.
        parts.ContentRevision = "3";
        parts.RulesRevision = "1.1.0";
        EXPECT_EQ(MapBlueprint(parts).BlueprintHash(), known.Hash) << known.Biome;
        EXPECT_EQ(map.FlightHeight(), map.AirCruiseHeight()) << known.Biome;
    }
}

// Else the harvesters of one side cross the bridges, and drive half as far again as the others.
TEST(MapGenerator, BothBanksOfARiverHaveTheirCrystal) {
    constexpr double riverWidth = 56;
    for (std::uint32_t seed = 1; seed <= 8; ++seed) {
        const MapBlueprint map = MapGenerator::Generate("river", seed);
        int north = 0;
        int south = 0;
        for (const ResourceFieldCell& cell : map.ResourceFields()) {
            // Measures from the centre of the cell, hence the half, to the middle line of the map.
            // With a width of 56, a cell counts as north above 28 and as south below -28; whatever
            // lies between counts for neither bank.
            const double fromRiver = (cell.CellZ + 0.5) * map.GridSize() - map.MapHeight() / 2;
            north += fromRiver > riverWidth / 2;
            south += fromRiver < -riverWidth / 2;
        }
        EXPECT_EQ(north, 30) << seed;
        EXPECT_EQ(south, 30) << seed;
    }
}

TEST(MapGenerator, SmallNumbersPutBasesAllAround) {
    int eastAndWest = 0;
    for (std::uint32_t number = 1; number <= 16; ++number) {
        const MapBlueprint map = MapGenerator::Generate("arctic", MapGenerator::SeedFromNumber(number));
        const WorldPosition& base = map.BaseSites().front().Position;
        // True when the first base lies further from the centre along X than along Z; a tie counts
        // as north or south. Of 16 numbers, 4 to 12 may do so, which leaves room for chance but
        // fails if neighbouring small numbers nearly all choose the same axis.
        eastAndWest += std::abs(base.X - map.MapWidth() / 2) > std::abs(base.Z - map.MapHeight() / 2);
    }
    EXPECT_GE(eastAndWest, 4);
    EXPECT_LE(eastAndWest, 12);
}

TEST(MapGenerator, NotesWhereAUsedStreamStood) {
    RandomStream random(1);
    random.Next();
    const MapBlueprint map = MapGenerator::Generate("arctic", random);
    // The known tapes above, from a fresh stream of seed 1, have 1:0 in this place. One draw
    // earlier by the caller turns that into 270369:1.
    EXPECT_TRUE(map.Provenance().TapeId.starts_with("map:1:270369:1:")) << map.Provenance().TapeId;
}

TEST(MapGenerator, RefusesUnknownBiomesBeforeItDraws) {
    RandomStream random(1);
    EXPECT_THROW(MapGenerator::Generate("Arctic", random), KeyNotFoundError);
    EXPECT_THROW(MapGenerator::Generate(" ", random), ArgumentError);
    EXPECT_THROW(MapGenerator::Generate("arctic", 0), ArgumentError);
    // Both refused calls with a stream shared this one, so a single draw by either would show
    // here. The call with seed 0 has no part in it.
    EXPECT_EQ(random.Draws(), 0);
}

}  // namespace
}  // namespace Ordovan::Rules
