#include <gtest/gtest.h>
#include <limits>
#include <stdexcept>

#include "Base/Errors.h"
#include "Rules/MatchFixture.h"
#include "Rules/Vision/TeamVisibility.h"

namespace Ordovan::Rules {
namespace {

constexpr int PlayerTeam = 1;
constexpr int EnemyTeam = 2;

class TeamVisibilityTests : public ::testing::Test, protected MatchFixture {
protected:
    std::size_t CountVisible(int team = PlayerTeam) {
        Vision.Update();
        return Vision.GetVisibleCells(team)->size();
    }
    /// Cells within this many of one.
    static std::size_t DiscSize(int radius) {
        std::size_t cells = 0;
        for (int x = -radius; x <= radius; ++x) {
            for (int z = -radius; z <= radius; ++z) {
                cells += x * x + z * z <= radius * radius ? 1 : 0;
            }
        }
        return cells;
    }

    TeamVisibility Vision{Authority.State()};
};

TEST_F(TeamVisibilityTests, SeesACircleAndRemembersIt) {
    const EntityKey unit = AddUnit(PlayerOwner, 404, 404);
    EXPECT_EQ(CountVisible(), 441u);
    EXPECT_EQ(Vision.GetVisibleCells(PlayerTeam)->front(), 38 + 50 * 96) << "column by column";
    EXPECT_EQ(*Vision.GetExploredCells(PlayerTeam), *Vision.GetVisibleCells(PlayerTeam));
    EXPECT_EQ(Vision.GetCellState(PlayerTeam, 62, 50), FogCellState::Visible);
    EXPECT_EQ(Vision.GetCellState(PlayerTeam, 63, 50), FogCellState::Unexplored);
    EXPECT_EQ(Vision.GetCellState(EnemyTeam, 50, 50), FogCellState::Unexplored);

    MoveTo(unit, 4, 4);
    EXPECT_EQ(CountVisible(), 123u) << "a quarter of the circle";
    EXPECT_EQ(Vision.GetCellState(PlayerTeam, 50, 50), FogCellState::Explored);
    EXPECT_EQ(Vision.GetExploredCells(PlayerTeam)->size(), 441 + Vision.GetVisibleCells(PlayerTeam)->size());
}

TEST_F(TeamVisibilityTests, HandsOutTheSameListsWhileNothingChanges) {
    AddBuilding(PlayerOwner, 404, 404);
    const EntityKey unit = AddUnit(AllyOwner, 420, 404);
    EXPECT_EQ(CountVisible(), 797u);
    const auto visible = Vision.GetVisibleCells(PlayerTeam);
    const auto explored = Vision.GetExploredCells(PlayerTeam);
    MoveTo(unit, 388, 404);
    Vision.Update();
    EXPECT_EQ(Vision.GetVisibleCells(PlayerTeam), visible);
    EXPECT_EQ(Vision.GetExploredCells(PlayerTeam), explored);
    EXPECT_EQ(Vision.GetRevision(PlayerTeam), 1);

    const auto entities = Authority.State().SnapshotEntities();
    for (const EntityState& entity : *entities) {
        Authority.RemoveEntity(entity.Key);
    }
    EXPECT_EQ(CountVisible(), 0u);
    EXPECT_EQ(Vision.GetRevision(PlayerTeam), 2);
    EXPECT_EQ(Vision.GetExploredCells(PlayerTeam), explored);
}

TEST_F(TeamVisibilityTests, StormAndNightShortenSight) {
    const EntityKey building = AddBuilding(PlayerOwner, 404, 404);
    const auto sees = [&](double everybody, double units) {
        Vision.SetVisionMultiplier(everybody);
        Vision.SetUnitVisionMultiplier(units);
        return CountVisible();
    };
    EXPECT_EQ(sees(0.5, 0.1), DiscSize(8));
    EXPECT_EQ(sees(0.1, 1), DiscSize(4));
    Authority.RemoveEntity(building);
    AddUnit(PlayerOwner, 404, 404);
    EXPECT_EQ(sees(1, 0.5), DiscSize(6));
    EXPECT_EQ(sees(0.375, 1), DiscSize(4)) << "4.5 rounds to even";
    EXPECT_EQ(sees(0.625, 1), DiscSize(8)) << "7.5 rounds to even";
    for (const double invalid : {0.0, 1.5, std::numeric_limits<double>::quiet_NaN()}) {
        EXPECT_EQ(sees(invalid, invalid), DiscSize(12));
    }
}

TEST_F(TeamVisibilityTests, CountsWhoSees) {
    const EntityKey unit = AddUnit(PlayerOwner, 404, 404);
    AddUnit(0, 100, 100);
    Vision.SetUnitPassive(unit, true);
    EXPECT_EQ(CountVisible(), 0u);
    EXPECT_TRUE(Vision.IsVisible(PlayerTeam, Entity(unit))) << "its own team always sees it";
    Vision.SetUnitPassive(unit, false);
    EXPECT_GT(CountVisible(), 0u);

    Vision.ExtraVisionSources.push_back([] {
        std::vector<VisionSource> towers(64, VisionSource{0, {404, 0, 404}, 5});
        towers[1] = {EnemyTeam, {404, 0, 404}, 100};
        towers.push_back({PlayerTeam, {404, 0, 404}, 30});
        return towers;
    });
    EXPECT_EQ(CountVisible(EnemyTeam), [] {
        std::size_t cells = 0;
        for (int x = 50 - 48; x < 96; ++x) {
            for (int z = 50 - 48; z < 96; ++z) {
                cells += (x - 50) * (x - 50) + (z - 50) * (z - 50) <= 48 * 48 ? 1 : 0;
            }
        }
        return cells;
    }());
    EXPECT_EQ(CountVisible(PlayerTeam), 441u) << "the 65th source does not count";
}

TEST_F(TeamVisibilityTests, TellsATeamOnlyWhatItMayKnow) {
    const EntityKey scout = AddUnit(PlayerOwner, 404, 404);
    const EntityState nearEnemy = Entity(AddUnit(EnemyOwner, 420, 404));
    const EntityState enemyBase = Entity(AddBuilding(EnemyOwner, 420, 404));
    const EntityState derrick = Entity(AddBuilding(0, 420, 404));
    const EntityState farDerrick = Entity(AddBuilding(0, 700, 700));
    Vision.Update();
    for (const EntityState& seen : {nearEnemy, enemyBase, derrick, Entity(scout)}) {
        EXPECT_TRUE(Vision.IsReplicatedTo(PlayerTeam, seen));
    }
    EXPECT_FALSE(Vision.IsReplicatedTo(PlayerTeam, farDerrick));
    EXPECT_FALSE(Vision.IsReplicatedTo(0, derrick));
    EXPECT_FALSE(Vision.IsVisible(0, derrick));

    MoveTo(scout, 20, 20);
    Vision.Update();
    EXPECT_TRUE(Vision.IsReplicatedTo(PlayerTeam, derrick)) << "neutral buildings are remembered";
    EXPECT_FALSE(Vision.IsReplicatedTo(PlayerTeam, enemyBase));
    EXPECT_FALSE(Vision.IsReplicatedTo(PlayerTeam, nearEnemy));
    EXPECT_FALSE(Vision.IsPositionVisible(PlayerTeam, {768, 0, 20}));

    Vision.SetSandboxReveal(PlayerTeam, true);
    EXPECT_TRUE(Vision.IsVisible(PlayerTeam, enemyBase));
    EXPECT_TRUE(Vision.IsReplicatedTo(PlayerTeam, farDerrick));
    Vision.SetSandboxReveal(EnemyTeam, false);
    EXPECT_FALSE(Vision.IsRevealed(PlayerTeam));
    EXPECT_THROW(Vision.SetSandboxReveal(65, true), ArgumentRangeError);
}

}  // namespace
}  // namespace Ordovan::Rules
