// Trucks, decoys and repairs as a player has them: the rules behind them work together.

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>

#include "Hosting/HostedMatch.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

class SupportTests : public ::testing::Test, protected HostedMatch {
protected:
    SupportTests() { Match.Start(); }

    int Count(Name type) {
        const auto entities = Rules.State().SnapshotEntities();
        return static_cast<int>(std::ranges::count(*entities, type, &EntityState::DefinitionId));
    }

    MatchRules& Rules = Match.Rules();
};

TEST_F(SupportTests, SuppliesWinADuel) {
    // Two pairs of equal tanks, far apart; one has a truck.
    const auto fight = [this](double z) {
        return std::pair{Add(Human, "HeavyTank", 250, z), Add(Computer, "MediumTank", 262, z)};
    };
    const auto [supplied, itsEnemy] = fight(120);
    const auto [alone, otherEnemy] = fight(360);
    const EntityKey truck = Add(Human, "SupplyTruck", 242, 120);
    Play(9);
    EXPECT_LT(Rules.Supply.TryGet(truck)->Pool, 1000);
    const auto hitPoints = [this](const EntityKey& key) {
        const auto entity = Rules.State().TryGetEntity(key);
        return entity ? entity->HitPoints : 0;
    };
    EXPECT_LT(hitPoints(itsEnemy), hitPoints(otherEnemy));
}

TEST_F(SupportTests, ADestroyedTruckTakesItsEnemiesAlong) {
    const EntityKey truck = Add(Human, "SupplyTruck", 250, 120);
    const EntityKey next = Add(Computer, "SupplyTruck", 260, 120);
    EntityState weak = Entity(next);
    weak.HitPoints = 100;
    Rules.Authority.TryUpdateEntity(weak);
    const EntityKey friendly = Add(Human, "Minigunner", 255, 120);
    Rules.Combat.ApplyHazardDamage(truck, 1e9, DamageCause::Cannon, {});
    Play(1);
    EXPECT_FALSE(Rules.State().TryGetEntity(next));
    EXPECT_FALSE(Rules.State().TryGetEntity(friendly)) << "killed by the truck of the enemy";
}

TEST_F(SupportTests, RepairsAreBoughtAndDone) {
    const auto buildings = Rules.Buildings.SnapshotBuildings();
    EntityState yard = Entity(buildings.front().Key);
    ASSERT_EQ(yard.Owner, Human);
    yard.HitPoints /= 2;
    Rules.Authority.TryUpdateEntity(yard);
    Order(CommandKind::RepairBuilding, Payload::Entity{yard.Key});
    Play(13);
    EXPECT_EQ(Entity(yard.Key).HitPoints, yard.MaxHitPoints);
}

TEST_F(SupportTests, HarvestersUnloadWhereTheyCanGet) {
    // Another refinery lies nearer to the crystal, but within a wall.
    ASSERT_TRUE(Rules.Buildings.TryCreateStartingBuilding(Human, "Refinery", {24, 24}));
    for (int i = 21; i <= 30; ++i) {
        for (const CellRectangle& stone : {CellRectangle{i, 21, 1, 1}, {i, 30, 1, 1}, {21, i, 1, 1}, {30, i, 1, 1}}) {
            Rules.Grid.TryReserveFootprint(stone, 9000);
        }
    }
    double unloaded = 0;
    Rules.Harvesters.DepositHook = [&](std::int64_t owner, double amount) { unloaded += owner == Human ? amount : 0; };
    Play(150);
    EXPECT_GT(unloaded, 0);
}

TEST_F(SupportTests, HarvestersDriveAroundARefineryThatIsBuiltInOnTheirSide) {
    const auto buildings = Rules.Buildings.SnapshotBuildings();
    const auto refinery = std::ranges::find_if(buildings, [](const BuildingSnapshot& building) {
        return building.Owner == Human && building.DefinitionId == "Refinery";
    });
    const CellRectangle& site = refinery->Footprint;
    const int right = site.X + site.Width;
    const int bottom = site.Z + site.Height;
    // Between these walls and the refinery, there is room, but no way in.
    for (const CellRectangle& wall : {CellRectangle{right + 1, site.Z - 1, 1, site.Height + 3},
                                      {right, site.Z - 1, 1, 1},
                                      {site.X - 1, bottom + 1, site.Width + 2, 1},
                                      {site.X - 1, bottom, 1, 1}}) {
        ASSERT_TRUE(Rules.Grid.TryReserveFootprint(wall, 9000));
    }
    double unloaded = 0;
    Rules.Harvesters.DepositHook = [&](std::int64_t owner, double amount) { unloaded += owner == Human ? amount : 0; };
    Play(150);
    EXPECT_GT(unloaded, 0);
}

TEST_F(SupportTests, ATruckStopsToDeployAndSetsOutDecoys) {
    const EntityKey truck = Add(Human, "SupplyTruck", 250, 100);
    const auto use = [&](const char* ability) {
        Order(CommandKind::UseUnitAbility, Payload::UnitsAbility{{truck.Id}, ability});
    };
    Order(CommandKind::Move, Payload::UnitsAt{{truck.Id}, {250, 0, 300}});
    Play(1);
    use("SupplyDeploy");
    Play(0.2);
    const WorldPosition stop = Entity(truck).Position;
    EXPECT_GT(stop.Z, 105);
    use("LoadDecoy");
    Play(7);
    EXPECT_EQ(Entity(truck).Position, stop);
    EXPECT_EQ(Rules.Supply.TryGet(truck)->State, SupplyDeployState::Deployed);

    Order(CommandKind::UnloadTransport, Payload::Entity{truck});
    ASSERT_EQ(Count("Decoy"), 1);
    const auto entities = Rules.State().SnapshotEntities();
    const EntityState decoy = *std::ranges::find(*entities, Name("Decoy"), &EntityState::DefinitionId);
    Order(CommandKind::Move, Payload::UnitsAt{{decoy.Key.Id}, {250, 0, 300}});
    Play(2);
    EXPECT_EQ(Entity(decoy.Key).Position, decoy.Position);
    Order(CommandKind::UnloadTransport, Payload::Entity{decoy.Key});
    EXPECT_EQ(Count("Decoy"), 0);
    EXPECT_EQ(Rules.Supply.TryGet(truck)->Cargo, 1);
}

}  // namespace
}  // namespace Ordovan::Hosting
