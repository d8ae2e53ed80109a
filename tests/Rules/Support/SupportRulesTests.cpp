/*
 * Tests everything that restores hit points here, and mines. Medics, repair vehicles and service
 * depots choose their own patients at each tick, while paid repairs begin with an order through
 * the router and run for twelve seconds. What is under way shows in one common snapshot, with the
 * time that remains. Most tests damage something, step half a second and compare exact hit points,
 * so they also pin the rates and who comes first.
 */
#include <gtest/gtest.h>

#include "Rules/Combat/CombatFixture.h"
#include "Rules/EconomyFixture.h"
#include "Rules/Support/SupportRules.h"

namespace Ordovan::Rules {
namespace {

class SupportRulesTests : public ::testing::Test, protected EconomyFixture {
protected:
    SupportRulesTests() { Router.RegisterHandler(CommandKind::RepairBuilding, Support); }

    EntityKey AddDamaged(double hitPoints, double x, Name definition, std::int64_t owner = PlayerOwner) {
        // The maximum is 100 and Z is the same for all, so hit points read as percent and
        // distances are differences in X.
        const EntityKey unit = AddUnit(owner, x, 100, definition, 100);
        SetHitPoints(unit, hitPoints);
        return unit;
    }
    void SetHitPoints(const EntityKey& key, double hitPoints) {
        EntityState entity = Entity(key);
        entity.HitPoints = hitPoints;
        Authority.TryUpdateEntity(entity);
    }
    void Step(double seconds = 0.5) {
        Clock.Now += seconds;
        Support.Tick(seconds);
    }
    CommandResult Repair(const EntityKey& building) {
        return Command(Player, CommandKind::RepairBuilding, Payload::Entity{building});
    }

    // These three are built in the order they are declared and each needs the one before, so the
    // order has to stay.
    TestCombatPolicy Weapons;
    CombatRules Combat{Authority, Weapons};
    SupportRules Support{Economy, Buildings, Combat};
};

TEST_F(SupportRulesTests, AMedicHealsTheWorstOfItsOwnersInfantry) {
    const EntityKey medic = AddDamaged(10, 100, "Medic");  // not itself
    const EntityKey older = AddDamaged(40, 110, "Minigunner");
    const EntityKey younger = AddDamaged(40, 112, "Minigunner");
    // None of these may be chosen: one is out of reach at 25, one is no infantry, one belongs to
    // an ally, and the last is less hurt than the two at 40.
    const EntityKey others[] = {AddDamaged(20, 125, "Minigunner"), AddDamaged(20, 101, "HeavyTank"),
                                AddDamaged(20, 101, "Minigunner", AllyOwner), AddDamaged(50, 101, "Minigunner")};
    Step();
    // Of two equally hurt the older one is healed, by 18 a second or 9 a step. The 51 still
    // missing then take 51 / 18 seconds.
    EXPECT_EQ(Entity(older).HitPoints, 49);
    EXPECT_EQ(Entity(younger).HitPoints, 40);
    EXPECT_EQ(Entity(medic).HitPoints, 10);
    EXPECT_EQ(Support.SnapshotSupport(), (std::vector<SupportSnapshot>{{older, PlayerOwner, medic, true, 51 / 18.0}}));

    // A preferred target comes before the worst one, even at 50 against 40.
    Support.PreferredHealTarget = [&](const EntityKey&) { return others[3]; };
    Step();
    EXPECT_EQ(Entity(others[3]).HitPoints, 59);
    Support.PreferredHealTarget = [&](const EntityKey&) { return others[0]; };  // too far
    Step();
    // A preference out of reach is ignored and the usual choice returns. That is now the younger
    // one, at 40 against 49.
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
    const EntityKey aircraft = AddDamaged(50, 101, "Gunship");
    AddDamaged(50, 101, "Minigunner");
    Step();
    // A step restores 1.25 percent. The building waits although it is hurt far worse, because a
    // vehicle still needs repair.
    EXPECT_EQ(Entity(tank).HitPoints, 99.25);
    EXPECT_EQ(Entity(plant).HitPoints, full / 2);
    Step();
    EXPECT_EQ(Entity(tank).HitPoints, 100);
    // The step that finishes the tank does not turn to the building as well; that begins with the
    // next one.
    EXPECT_TRUE(Support.SnapshotSupport().empty());
    Step();
    EXPECT_DOUBLE_EQ(Entity(plant).HitPoints, full / 2 + full * 0.0125);
    EXPECT_EQ(Entity(aircraft).HitPoints, 50);
}

TEST_F(SupportRulesTests, ADepotRepairsAVehicleAndABuildingEvenItself) {
    const EntityKey depot = Grant(PlayerOwner, "ServiceDepot", {12, 12});
    const double full = Entity(depot).MaxHitPoints;
    SetHitPoints(depot, full - 100);
    const EntityKey tank = AddDamaged(20, Entity(depot).Position.X, "HeavyTank");
    Step();
    // Both gain 22.5 in the same step, so the depot does not have to choose between a vehicle and
    // a building.
    EXPECT_EQ(Entity(tank).HitPoints, 42.5);
    EXPECT_EQ(Entity(depot).HitPoints, full - 77.5);
}

TEST_F(SupportRulesTests, APaidRepairTakesTwelveSeconds) {
    const EntityKey plant = Grant(PlayerOwner, "PowerPlant", {12, 12});
    const double full = Entity(plant).MaxHitPoints;
    EXPECT_EQ(Repair(plant).Reason, SafeRefusal::InvalidPlacement);
    SetHitPoints(plant, full / 2);
    const double price = std::floor(BuildingDefinitions::Get("PowerPlant").Cost * 0.45 / 2);
    EXPECT_EQ(Repair(plant).Status, CommandStatus::Accepted);
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 5000 - price);
    EXPECT_EQ(Support.SnapshotSupport(),
              (std::vector<SupportSnapshot>{{.Recipient = plant, .Owner = PlayerOwner, .RemainingSeconds = 12}}));
    EXPECT_EQ(Repair(plant).Reason, SafeRefusal::ProducerUnavailable);

    Clock.Now += 0.3;
    // The tick covers half a second, but the order is only 0.3 seconds old, and only that time may
    // count. The remaining 11.7 seconds are still owed afterwards.
    Support.Tick(0.5);  // ordered in the middle of the step
    EXPECT_DOUBLE_EQ(Entity(plant).HitPoints, full / 2 + full / 24 * 0.3);
    SetHitPoints(plant, full / 4);  // what is lost meanwhile is not part of the bargain
    Step(20);
    EXPECT_DOUBLE_EQ(Entity(plant).HitPoints, full / 4 + full / 24 * 11.7);
    EXPECT_TRUE(Support.SnapshotSupport().empty());
    EXPECT_EQ(Repair(plant).Status, CommandStatus::Accepted);
}

TEST_F(SupportRulesTests, RepairsThatCannotBePaid) {
    const EntityKey plant = Grant(PlayerOwner, "PowerPlant", {12, 12});
    SetHitPoints(plant, Entity(plant).MaxHitPoints - 0.5);
    const EntityKey enemys = Grant(EnemyOwner, "PowerPlant", {22, 12});
    SetHitPoints(enemys, 50);
    EXPECT_NE(Repair(enemys).Status, CommandStatus::Accepted);
    Economy.RemoveCredits(PlayerOwner, 5000);
    // With no credits even the smallest repair is refused; one credit is enough for the half point
    // that is missing.
    EXPECT_EQ(Repair(plant).Reason, SafeRefusal::InsufficientCredits);
    Economy.AddCredits(PlayerOwner, 1);  // the least that a repair costs
    EXPECT_EQ(Repair(plant).Status, CommandStatus::Accepted);
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 0);
}

TEST_F(SupportRulesTests, WhatNobodyCanBuildIsRepairedForWhatItIsWorth) {
    const EntityKey yard = Grant(PlayerOwner, "ConstructionYard", {12, 12});
    SetHitPoints(yard, Entity(yard).MaxHitPoints / 2);
    const EntityKey derrick = Grant(PlayerOwner, "OilDerrick", {22, 12});
    SetHitPoints(derrick, Entity(derrick).MaxHitPoints / 2);
    Repair(yard);
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 5000 - 675) << "of the 3000 for a construction vehicle";
    Repair(derrick);
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 5000 - 675 - 112) << "of the 500 for taking it";
    // Twelve seconds in a single step restore the whole half that was paid for.
    Step(12);
    EXPECT_EQ(Entity(yard).HitPoints, Entity(yard).MaxHitPoints);
    EXPECT_EQ(Entity(derrick).HitPoints, Entity(derrick).MaxHitPoints);
}

TEST_F(SupportRulesTests, APaidRepairEndsWithTheOwner) {
    const EntityKey plant = Grant(PlayerOwner, "PowerPlant", {12, 12});
    SetHitPoints(plant, 100);
    Repair(plant);
    Buildings.TransferOwnership(plant, EnemyOwner);
    // The repair is gone from the snapshot as soon as the owner changes, before any tick.
    EXPECT_TRUE(Support.SnapshotSupport().empty());
    Step();
    EXPECT_EQ(Entity(plant).HitPoints, 100);
}

TEST_F(SupportRulesTests, MinesGoOffUnderEnemies) {
    const EntityKey mine = Grant(PlayerOwner, "Mine", {12, 12});
    // Cell 12 spans 96 to 104, so 100 is its middle and the ally stands right on the mine. Only
    // the enemy at the same spot sets it off.
    AddUnit(AllyOwner, 100, 100);
    Step();
    EXPECT_TRUE(Exists(mine));
    AddUnit(EnemyOwner, 100, 100);
    Step();
    EXPECT_FALSE(Exists(mine));
}

}  // namespace
}  // namespace Ordovan::Rules
