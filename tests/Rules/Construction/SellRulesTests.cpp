#include <gtest/gtest.h>

#include "Match/Economy/BuildingPrices.h"
#include "Rules/Construction/SellRules.h"
#include "Rules/EconomyFixture.h"

namespace Ordovan::Rules {
namespace {

class SellRulesTests : public ::testing::Test, protected EconomyFixture {
protected:
    SellRulesTests() { Router.RegisterHandler(CommandKind::SellBuilding, Rules); }

    CommandResult Sell(const EntityKey& building) {
        return Command(Player, CommandKind::SellBuilding, Payload::Entity{building});
    }

    SellRules Rules{Economy, Buildings};
};

TEST_F(SellRulesTests, HalfThePriceComesBackInWholeCredits) {
    const EntityKey plant = Grant(PlayerOwner, "PowerPlant", {10, 10});
    EXPECT_EQ(Sell(plant).Status, CommandStatus::Accepted);
    EXPECT_FALSE(Exists(plant));
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 5150);
    EXPECT_EQ(Economy.GetSnapshot(PlayerOwner)->Earned, 0) << "that is no income";
    EXPECT_EQ(RefundFor({.Cost = 301}), 150);
}

TEST_F(SellRulesTests, ADerrickGoesForNothing) {
    const EntityKey derrick = Grant(PlayerOwner, "OilDerrick", {30, 10});
    EXPECT_EQ(Sell(derrick).Status, CommandStatus::Accepted);
    EXPECT_FALSE(Exists(derrick));
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 5000);
}

TEST_F(SellRulesTests, WhatCannotBeSold) {
    const EntityKey yard = Grant(PlayerOwner, "ConstructionYard", {10, 10});
    const EntityKey untracked = AddBuilding(PlayerOwner, 400, 400);
    for (const EntityKey& building : {yard, untracked}) {
        EXPECT_EQ(Sell(building).Reason, SafeRefusal::InvalidPlacement);
        EXPECT_TRUE(Exists(building));
    }
    EXPECT_EQ(Sell(Grant(AllyOwner, "PowerPlant", {20, 20})).Status, CommandStatus::Unauthorized);
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 5000);
}

}  // namespace
}  // namespace Ordovan::Rules
