#include <gtest/gtest.h>

#include "Rules/EconomyFixture.h"
#include "Rules/Support/SupportRules.h"

namespace Ordovan::Rules {
namespace {

class SupportRulesTests : public ::testing::Test, protected EconomyFixture {
protected:
    EntityKey AddDamaged(double hitPoints, double x, Name definition, std::int64_t owner = PlayerOwner) {
        const EntityKey unit = AddUnit(owner, x, 100, definition, 100);
        SetHitPoints(unit, hitPoints);
        return unit;
    }
    void Step(double seconds = 0.5) {
        Clock.Now += seconds;
        Support.Tick(seconds);
    }

    PaidRepairs Repairs{Economy, Buildings};
    SupportRules Support{Authority, Buildings, Repairs};
};

TEST_F(SupportRulesTests, AMedicHealsTheWorstOfItsOwnersInfantry) {
    const EntityKey medic = AddDamaged(10, 100, "Medic");  // not itself
    const EntityKey older = AddDamaged(40, 110, "Minigunner");
    const EntityKey younger = AddDamaged(40, 112, "Minigunner");
    const EntityKey others[] = {AddDamaged(20, 125, "Minigunner"), AddDamaged(20, 101, "HeavyTank"),
                                AddDamaged(20, 101, "Minigunner", AllyOwner), AddDamaged(50, 101, "Minigunner")};
    Step();
    EXPECT_EQ(Entity(older).HitPoints, 49);
    EXPECT_EQ(Entity(younger).HitPoints, 40);
    EXPECT_EQ(Entity(medic).HitPoints, 10);
    EXPECT_EQ(Support.SnapshotSupport(), (std::vector<SupportSnapshot>{{older, PlayerOwner, medic, true, 51 / 18.0}}));

    Support.PreferredHealTarget = [&](const EntityKey&) { return others[3]; };
    Step();
    EXPECT_EQ(Entity(others[3]).HitPoints, 59);
    Support.PreferredHealTarget = [&](const EntityKey&) { return others[0]; };  // too far
    Step();
    EXPECT_EQ(Entity(younger).HitPoints, 49);

    Support.IsPassive = [&](const EntityKey& unit) { return unit == medic; };
    Step();
    EXPECT_TRUE(Support.SnapshotSupport().empty());
}

TEST_F(SupportRulesTests, RepairVehiclesLookAfterBuildingsWhenNoVehicleNeedsThem) {
    const EntityKey plant = Grant(PlayerOwner, "PowerPlant", {12, 12});
    const double full = Entity(plant).MaxHitPoints;
    SetHitPoints(plant, full / 2);
    AddUnit(PlayerOwner, 100, 100, "RepairVehicle");
    const EntityKey tank = AddDamaged(98, 101, "HeavyTank");
    AddDamaged(50, 101, "Minigunner");
    Step();
    EXPECT_EQ(Entity(tank).HitPoints, 99.25);
    EXPECT_EQ(Entity(plant).HitPoints, full / 2);
    Step();
    EXPECT_EQ(Entity(tank).HitPoints, 100);
    EXPECT_TRUE(Support.SnapshotSupport().empty());
    Step();
    EXPECT_DOUBLE_EQ(Entity(plant).HitPoints, full / 2 + full * 0.0125);

    const EntityKey aircraft = AddDamaged(50, 101, "Gunship");
    Step();
    EXPECT_EQ(Entity(aircraft).HitPoints, 51.25);
}

TEST_F(SupportRulesTests, ADepotRepairsAVehicleAndABuildingEvenItself) {
    const EntityKey depot = Grant(PlayerOwner, "ServiceDepot", {12, 12});
    const double full = Entity(depot).MaxHitPoints;
    SetHitPoints(depot, full - 100);
    const EntityKey tank = AddDamaged(20, Entity(depot).Position.X, "HeavyTank");
    Step();
    EXPECT_EQ(Entity(tank).HitPoints, 42.5);
    EXPECT_EQ(Entity(depot).HitPoints, full - 77.5);
}

TEST_F(SupportRulesTests, APaidRepairIsShownUntilTheBuildingChangesHands) {
    Router.RegisterHandler(CommandKind::RepairBuilding, Repairs);
    const EntityKey plant = Grant(PlayerOwner, "PowerPlant", {12, 12});
    SetHitPoints(plant, 100);
    Command(Player, CommandKind::RepairBuilding, Payload::Entity{plant});
    EXPECT_EQ(Support.SnapshotSupport(),
              (std::vector<SupportSnapshot>{{.Recipient = plant, .Owner = PlayerOwner, .RemainingSeconds = 12}}));
    Buildings.TransferOwnership(plant, EnemyOwner);
    EXPECT_TRUE(Support.SnapshotSupport().empty());
}

}  // namespace
}  // namespace Ordovan::Rules
