#include <gtest/gtest.h>

#include "Match/TestGrid.h"
#include "Rules/Start/StartingBasePlanner.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

const std::vector<RosterEntry> TwoPlayers{{7, 1, ActorNamespace::Human}, {-3, 2, ActorNamespace::Ai}};

/// 48 x 48 cells with a site for two teams, and crystal in the middle.
MapBlueprintParts TwoSites() {
    MapBlueprintParts parts = TestGrid::Open(48, 48);
    parts.BaseSites = {{1, TestGrid::At(8, 8), 0}, {2, TestGrid::At(39, 39), 0}};
    parts.ResourceFields = {{24, 24, 500, 500}};
    return parts;
}

auto Plan(MapBlueprintParts parts, const std::vector<RosterEntry>& players = TwoPlayers) {
    const TestGrid ground(std::move(parts));
    return StartingBasePlanner::Plan(ground.Grid, players);
}

TEST(StartingBasePlannerTests, BasesSpreadFromTheirSitesTowardTheMiddle) {
    const auto plans = Plan(TwoSites());
    ASSERT_TRUE(plans);
    // Computer players of online matches have negative owners, and come first.
    const std::vector<StartingBasePlan> expected{
        {-3, {39, 39}, {34, 39}, {39, 34}, TestGrid::At(38, 33)},
        {7, {8, 8}, {13, 8}, {8, 13}, TestGrid::At(7, 12)},
    };
    EXPECT_EQ(*plans, expected);
}

TEST(StartingBasePlannerTests, TeamMatesShareASiteAndTheFirstIsNearest) {
    const auto plans = Plan(TwoSites(), {{2, 1, ActorNamespace::Human}, {1, 1, ActorNamespace::Human}});
    ASSERT_TRUE(plans);
    EXPECT_EQ((*plans)[0].Owner, 1);
    EXPECT_EQ((*plans)[0].Yard, (CellCoordinate{8, 8}));
    EXPECT_NE((*plans)[1].Yard, (*plans)[0].Yard);
}

TEST(StartingBasePlannerTests, BuildingsKeepAwayFromCrystalEvenWhenItIsEmpty) {
    MapBlueprintParts parts = TwoSites();
    parts.ResourceFields.push_back({12, 9, 0, 500});  // between yard and power plant
    const auto plans = Plan(std::move(parts));
    ASSERT_TRUE(plans);
    EXPECT_EQ((*plans)[1].Yard, (CellCoordinate{5, 5}));
}

TEST(StartingBasePlannerTests, ThereIsNoPlanWithoutRoomAWayOrCrystal) {
    const auto river = [](MapBlueprintParts& parts) {
        parts.Obstacles.push_back({ObstacleKind::River, "", 192, 192, 384, 16, 1, 0, true});
    };
    const auto noCrystal = [](MapBlueprintParts& parts) { parts.ResourceFields = {{24, 24, 0, 500}}; };
    const auto rock = [](MapBlueprintParts& parts) {
        parts.Obstacles.push_back({ObstacleKind::Rock, "", 140, 140, 270, 270, 1, 0, true});
    };
    const auto noSite = [](MapBlueprintParts& parts) { parts.BaseSites.pop_back(); };
    for (const auto& spoil : std::initializer_list<void (*)(MapBlueprintParts&)>{river, noCrystal, rock, noSite}) {
        MapBlueprintParts parts = TwoSites();
        spoil(parts);
        EXPECT_FALSE(Plan(std::move(parts)));
    }
    EXPECT_FALSE(Plan(TwoSites(), {{7, 1, ActorNamespace::Human, false}}));
}

}  // namespace
}  // namespace Ordovan::Hosting
