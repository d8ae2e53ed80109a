// Matches from their first base on, on maps as players get them.

#include <gtest/gtest.h>

#include "Core/Map/MapGenerator.h"
#include "Hosting/LocalMatchHost.h"

namespace Ordovan::Hosting {
namespace {

const std::vector<RosterEntry> Roster{{1001, 1, ActorNamespace::Human}, {2001, 2, ActorNamespace::Ai}};

std::shared_ptr<const MapBlueprint> Map(std::string_view biome, std::uint32_t seed) {
    return std::make_shared<const MapBlueprint>(MapGenerator::Generate(biome, seed));
}

TEST(WholeMatchTests, TheSameMapSeedAndOrdersGiveTheSameMatch) {
    const auto map = Map("temperate", 12);
    const auto play = [&] {
        LocalMatchOptions options;
        options.Seed = 12;
        options.Ids = SeededIds(12);
        LocalMatchHost host(map, Roster, MatchKind::Normal, options);
        host.Start();
        const CellRectangle yard = host.GetOwnBuildings().front().Footprint;
        for (int second = 0; second < 600; ++second) {
            // Wherever there is room: most of these are refused, and always the same ones.
            host.Ingress().Submit(CommandKind::PlaceBuilding,
                                  CommandPayload::Placement(second % 2 ? "PowerPlant" : "Barracks",
                                                            yard.X + second % 13 - 4, yard.Z + second % 11 - 4));
            for (int frame = 0; frame < 30; ++frame) {
                host.Advance(1.0 / 30);
            }
        }
        EXPECT_GT(host.GetOwnBuildings().size(), 4u);
        return host.State().SnapshotEntities();
    };
    EXPECT_EQ(*play(), *play());
}

TEST(WholeMatchTests, AHundredRestartsLeaveNothingBehind) {
    LocalMatchHost host(Map("desert", 5), Roster);
    host.Start();
    for (int i = 0; i < 100; ++i) {
        for (int frame = 0; frame < 20; ++frame) {
            host.Advance(0.1);
        }
        ASSERT_TRUE(host.Restart());
    }
    EXPECT_EQ(host.Generation(), 101);
    EXPECT_EQ(host.State().EntityCount(), 8u);
}

}  // namespace
}  // namespace Ordovan::Hosting
