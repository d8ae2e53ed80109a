/*
 * Tests repairs that a player orders and pays for at once, and that then run for twelve seconds.
 * An order goes through the router to the repairs, which check it, take the credits and list it in
 * their snapshot; each tick then adds hit points for the time gone by on the clock. The numbers
 * follow from the share of hit points missing when the order is given.
 */
#include <cmath>
#include <gtest/gtest.h>

#include "Rules/EconomyFixture.h"
#include "Rules/Support/PaidRepairs.h"

namespace Ordovan::Rules {
namespace {

class PaidRepairsTests : public ::testing::Test, protected EconomyFixture {
protected:
    PaidRepairsTests() { Router.RegisterHandler(CommandKind::RepairBuilding, Repairs); }

    void Step(double seconds = 0.5) {
        // The tick is given no duration, so the clock has to move first or no time would have
        // passed.
        Clock.Now += seconds;
        Repairs.Tick();
    }
    CommandResult Repair(const EntityKey& building) {
        return Command(Player, CommandKind::RepairBuilding, Payload::Entity{building});
    }

    PaidRepairs Repairs{Economy, Buildings};
};

TEST_F(PaidRepairsTests, APaidRepairTakesTwelveSeconds) {
    const EntityKey plant = Grant(PlayerOwner, "PowerPlant", {12, 12});
    const double full = Entity(plant).MaxHitPoints;
    EXPECT_EQ(Repair(plant).Reason, SafeRefusal::InvalidPlacement);
    SetHitPoints(plant, full / 2);
    // Half the hit points are missing, so the price is half of 45 percent of the cost, rounded
    // down.
    const double price = std::floor(BuildingDefinitions::Get("PowerPlant").Cost * 0.45 / 2);
    EXPECT_EQ(Repair(plant).Status, CommandStatus::Accepted);
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 5000 - price);
    EXPECT_EQ(Repairs.Snapshot(),
              (std::vector<SupportSnapshot>{{.Recipient = plant, .Owner = PlayerOwner, .RemainingSeconds = 12}}));
    EXPECT_EQ(Repair(plant).Reason, SafeRefusal::ProducerUnavailable);

    Step(0.3);
    // Half of all hit points in 12 seconds is a 24th of them per second, here for 0.3 seconds.
    EXPECT_DOUBLE_EQ(Entity(plant).HitPoints, full / 2 + full / 24 * 0.3);
    SetHitPoints(plant, full / 4);  // what is lost meanwhile is not part of the bargain
    // Of the 20 seconds only the 11.7 still owed count. The building ends below full and can be
    // ordered again.
    Step(20);
    EXPECT_DOUBLE_EQ(Entity(plant).HitPoints, full / 4 + full / 24 * 11.7);
    EXPECT_TRUE(Repairs.Snapshot().empty());
    EXPECT_EQ(Repair(plant).Status, CommandStatus::Accepted);
}

TEST_F(PaidRepairsTests, RepairsThatCannotBePaid) {
    const EntityKey plant = Grant(PlayerOwner, "PowerPlant", {12, 12});
    SetHitPoints(plant, Entity(plant).MaxHitPoints - 0.5);
    const EntityKey enemys = Grant(EnemyOwner, "PowerPlant", {22, 12});
    SetHitPoints(enemys, 50);
    EXPECT_NE(Repair(enemys).Status, CommandStatus::Accepted);
    Economy.RemoveCredits(PlayerOwner, 5000);
    EXPECT_EQ(Repair(plant).Reason, SafeRefusal::InsufficientCredits);
    Economy.AddCredits(PlayerOwner, 1);  // the least that a repair costs
    EXPECT_EQ(Repair(plant).Status, CommandStatus::Accepted);
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 0);
}

TEST_F(PaidRepairsTests, WhatNobodyCanBuyIsRepairedForWhatAnotherOneWouldTake) {
    const EntityKey yard = Grant(PlayerOwner, "ConstructionYard", {12, 12});
    SetHitPoints(yard, Entity(yard).MaxHitPoints / 2);
    const EntityKey derrick = Grant(PlayerOwner, "OilDerrick", {22, 12});
    SetHitPoints(derrick, Entity(derrick).MaxHitPoints / 2);
    Repair(yard);
    // 3000 * 0.45 / 2 is 675. For the derrick 500 * 0.45 / 2 is 112.5, rounded down to 112.
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 5000 - 675) << "of the 3000 for a construction vehicle";
    Repair(derrick);
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 5000 - 675 - 112) << "of the 500 for taking it";
}

TEST_F(PaidRepairsTests, APaidRepairEndsWithTheOwner) {
    const EntityKey plant = Grant(PlayerOwner, "PowerPlant", {12, 12});
    SetHitPoints(plant, 100);
    Repair(plant);
    Buildings.TransferOwnership(plant, EnemyOwner);
    // The tick after the change of owner drops the repair without adding a hit point.
    Step();
    EXPECT_TRUE(Repairs.Snapshot().empty());
    EXPECT_EQ(Entity(plant).HitPoints, 100);
}

}  // namespace
}  // namespace Ordovan::Rules
