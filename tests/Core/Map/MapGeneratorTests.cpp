#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Core/Map/MapGenerator.h"

namespace Ordovan::Core {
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
             Case{"river", 78, "map:1:1:0:3044475353:6862",
                  "b8b90683d98768fcc4e2578892b7d600f78b4302af70f995003c278049fc9cce"},
             Case{"wasteland", 97, "map:1:1:0:668941250:11620",
                  "26e40705a51b999dd5a6a218720484197dac367c5f7fce9af90aed46b3b6a498"},
         }) {
        const MapBlueprint map = MapGenerator::Generate(known.Biome, 1);
        EXPECT_EQ(map.MapName(), "Map_" + std::string(known.Biome));
        EXPECT_EQ(map.Obstacles().size(), known.Obstacles) << known.Biome;
        EXPECT_EQ(map.Provenance().TapeId, known.Tape) << known.Biome;
        EXPECT_EQ(map.BlueprintHash(), known.Hash) << known.Biome;
        EXPECT_EQ(map.FlightHeight(), map.AirCruiseHeight()) << known.Biome;
    }
}

TEST(MapGenerator, NotesWhereAUsedStreamStood) {
    RandomStream random(1);
    random.Next();
    const MapBlueprint map = MapGenerator::Generate("arctic", random);
    EXPECT_TRUE(map.Provenance().TapeId.starts_with("map:1:270369:1:")) << map.Provenance().TapeId;
}

TEST(MapGenerator, RefusesUnknownBiomesBeforeItDraws) {
    RandomStream random(1);
    EXPECT_THROW(MapGenerator::Generate("Arctic", random), KeyNotFoundError);
    EXPECT_THROW(MapGenerator::Generate(" ", random), ArgumentError);
    EXPECT_THROW(MapGenerator::Generate("arctic", 0), ArgumentError);
    EXPECT_EQ(random.Draws(), 0);
}

}  // namespace
}  // namespace Ordovan::Core
