#include <gtest/gtest.h>

#include "Match/Entities/McvConfig.h"
#include "Rules/Construction/McvRules.h"
#include "Rules/EconomyFixture.h"

namespace Ordovan::Rules {
namespace {

class McvRulesTests : public ::testing::Test, protected EconomyFixture {
protected:
    EntityKey AddMcv(std::int64_t owner, int cellX, int cellZ) {
        const WorldPosition place = TestGrid::At(cellX, cellZ);
        return AddUnit(owner, place.X, place.Z, "MCV", 100);
    }
    /// Answers the new yard.
    EntityKey Unfold(const EntityKey& vehicle) {
        Rules.Unfold(Entity(vehicle));
        return Buildings.SnapshotBuildings().back().Key;
    }

    std::vector<EntityKey> Forgotten{};
    McvRules Rules{Buildings, [this](const EntityKey& vehicle) { Forgotten.push_back(vehicle); }};
};

TEST_F(McvRulesTests, TheYardStandsAroundTheVehicleAndIsAsHealthy) {
    const EntityKey mcv = AddMcv(PlayerOwner, 40, 40);
    SetHitPoints(mcv, 50);

    const EntityKey yard = Unfold(mcv);
    EXPECT_FALSE(Exists(mcv));
    EXPECT_EQ(Forgotten, std::vector{mcv});
    EXPECT_EQ(Buildings.TryGetBuildingSnapshot(yard)->Footprint, (CellRectangle{38, 38, 4, 4}));
    EXPECT_EQ(Entity(yard).HitPoints, 1125);
}

TEST_F(McvRulesTests, EnemyBuildingsKeepAYardAway) {
    const WorldPosition place = TestGrid::At(40, 40);  // columns 38 to 41
    Grant(AllyOwner, "PowerPlant", {42, 38});
    Grant(0, "OilDerrick", {36, 38});
    EXPECT_EQ(Rules.CheckSite(PlayerOwner, place), SafeRefusal::None);
    Grant(EnemyOwner, "Wall", {46, 38});  // 32 units away
    EXPECT_EQ(Rules.CheckSite(PlayerOwner, place), SafeRefusal::None);
    Grant(EnemyOwner, "Wall", {45, 38});  // 24 units away
    EXPECT_EQ(Rules.CheckSite(PlayerOwner, place), SafeRefusal::InvalidPlacement);
    EXPECT_EQ(Rules.CheckSite(PlayerOwner, TestGrid::At(1, 40)), SafeRefusal::InvalidPlacement) << "beside the map";
}

TEST_F(McvRulesTests, AYardOrAVehicleKeepsAPlayerAlive) {
    const auto isAlive = [this] { return McvConfig::HasYardOrMcv(*Authority.State().SnapshotEntities(), PlayerOwner); };
    AddMcv(EnemyOwner, 60, 60);
    Grant(PlayerOwner, "PowerPlant", {10, 10});
    EXPECT_FALSE(isAlive());
    const EntityKey mcv = AddMcv(PlayerOwner, 40, 40);
    EXPECT_TRUE(isAlive());
    Unfold(mcv);
    EXPECT_TRUE(isAlive());
}

}  // namespace
}  // namespace Ordovan::Rules
