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
    /// Calls `answer` with the order as the router would hand it over.
    template <typename Answer>
    auto Order(std::vector<EntityKey> selection, Answer&& answer) {
        std::vector<std::int64_t> ids;
        for (const EntityKey& key : selection) {
            ids.push_back(key.Id);
        }
        const CommandRequest request = Request(CommandKind::UseUnitAbility, Payload::UnitsAbility{ids, "DeployMcv"});
        return answer(CommandExecution{Authority.State(), Player, request, selection});
    }
    SafeRefusal Validate(std::vector<EntityKey> selection) {
        return Order(std::move(selection), [this](const auto& order) { return Rules.Validate(order); });
    }
    /// Answers the new yard.
    EntityKey Deploy(std::vector<EntityKey> selection) {
        Order(std::move(selection), [this](const auto& order) { Rules.Commit(order); });
        return Buildings.SnapshotBuildings().back().Key;
    }

    bool Moving = false;
    McvRules Rules{Buildings, [this](const EntityKey&) { return Moving; }};
};

TEST_F(McvRulesTests, TheYardStandsAroundTheVehicleAndIsAsHealthy) {
    const EntityKey tank = AddUnit(PlayerOwner, 8, 8);
    const EntityKey mcv = AddMcv(PlayerOwner, 40, 40);
    const EntityKey other = AddMcv(PlayerOwner, 60, 60);
    EntityState damaged = Entity(mcv);
    damaged.HitPoints = 50;
    Authority.TryUpdateEntity(damaged);

    const EntityKey yard = Deploy({tank, mcv, other});
    EXPECT_FALSE(Exists(mcv));
    EXPECT_TRUE(Exists(other));
    EXPECT_EQ(Buildings.TryGetBuildingSnapshot(yard)->Footprint, (CellRectangle{38, 38, 4, 4}));
    EXPECT_EQ(Entity(yard).HitPoints, 1125);
}

TEST_F(McvRulesTests, RefusedOrders) {
    EXPECT_EQ(Validate({AddUnit(PlayerOwner, 8, 8)}), SafeRefusal::MissingPrerequisites);
    EXPECT_EQ(Validate({AddMcv(PlayerOwner, 1, 40)}), SafeRefusal::InvalidPlacement);

    const EntityKey mcv = AddMcv(PlayerOwner, 40, 40);
    EXPECT_EQ(Validate({mcv}), SafeRefusal::None);
    Moving = true;
    EXPECT_EQ(Validate({mcv}), SafeRefusal::InvalidPlacement);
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
}

TEST_F(McvRulesTests, AYardOrAVehicleKeepsAPlayerAlive) {
    const auto isAlive = [this] { return McvConfig::HasYardOrMcv(*Authority.State().SnapshotEntities(), PlayerOwner); };
    AddMcv(EnemyOwner, 60, 60);
    Grant(PlayerOwner, "PowerPlant", {10, 10});
    EXPECT_FALSE(isAlive());
    const EntityKey mcv = AddMcv(PlayerOwner, 40, 40);
    EXPECT_TRUE(isAlive());
    Deploy({mcv});
    EXPECT_TRUE(isAlive());
}

}  // namespace
}  // namespace Ordovan::Rules
