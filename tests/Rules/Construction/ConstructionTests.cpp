#include <gtest/gtest.h>

#include "Rules/EconomyFixture.h"

namespace Ordovan::Rules {
namespace {

class ConstructionTests : public ::testing::Test, protected EconomyFixture {
protected:
    ConstructionTests() {
        Router.RegisterHandler(CommandKind::PlaceBuilding, Buildings);
        Grant(PlayerOwner, "ConstructionYard", {20, 20});
    }

    EntityKey Order(std::string type, int x, int z) {
        Command(Player, CommandKind::PlaceBuilding, Payload::Placement{std::move(type), x, z});
        return Buildings.SnapshotBuildings().back().Key;
    }
    void Build(int tenthsOfSeconds) {
        for (int tick = 0; tick < tenthsOfSeconds; ++tick) {
            Buildings.ConstructionTick(0.1);
        }
    }
};

TEST_F(ConstructionTests, APowerPlantTakesEightSecondsAndIsAnnouncedOnce) {
    const EntityKey plant = Order("PowerPlant", 25, 20);
    Build(79);
    EXPECT_FALSE(Buildings.TryGetBuildingSnapshot(plant)->IsBuilt);
    EXPECT_NEAR(Buildings.TryGetBuildingSnapshot(plant)->BuildProgress, 79 / 80.0, 1e-9);
    Build(1);
    EXPECT_EQ(Buildings.TryGetBuildingSnapshot(plant)->BuildProgress, 1);
    Build(5);
    const auto finished = Buildings.TakeCompleted();
    ASSERT_EQ(finished.size(), 1u);
    EXPECT_EQ(finished[0].Key, plant);
    EXPECT_TRUE(Buildings.TakeCompleted().empty());
}

TEST_F(ConstructionTests, ACapturedBuildingIsFinishedForItsNewOwner) {
    const EntityKey plant = Order("PowerPlant", 25, 20);
    Build(40);
    Buildings.TransferOwnership(plant, EnemyOwner);
    Build(40);
    const auto finished = Buildings.TakeCompleted();
    ASSERT_EQ(finished.size(), 1u);
    EXPECT_EQ(finished[0].Owner, EnemyOwner);
    EXPECT_EQ(finished[0].Team, 2);
}

TEST_F(ConstructionTests, ADestroyedBuildingFreesItsGroundAndIsNeverFinished) {
    const EntityKey shot = Order("PowerPlant", 25, 20);
    const EntityKey torn = Order("PowerPlant", 20, 25);
    const EntityKey standing = Order("PowerPlant", 25, 24);
    Build(80);
    SetHitPoints(shot, 0);
    ASSERT_TRUE(Buildings.DestroyBuilding(torn));
    EXPECT_FALSE(Buildings.TryGetBuildingSnapshot(shot));

    Build(1);
    EXPECT_EQ(Buildings.BuildingCount(), 2u);
    EXPECT_EQ(Grid.TryGetOccupant({25, 20}), std::nullopt);
    const auto finished = Buildings.TakeCompleted();
    ASSERT_EQ(finished.size(), 1u);
    EXPECT_EQ(finished[0].Key, standing);
}

}  // namespace
}  // namespace Ordovan::Rules
