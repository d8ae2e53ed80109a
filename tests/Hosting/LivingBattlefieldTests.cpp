// Crates, wrecks, storms and nights as the players of a hosted match have them: the rules behind them work together.

#include <algorithm>
#include <gtest/gtest.h>

#include "Hosting/HostedMatch.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

class LivingBattlefieldTests : public ::testing::Test, protected HostedMatch {
protected:
    LivingBattlefieldTests() { Match.Start(); }

    // The damage exceeds what a unit can bear, and it passes through combat so that the death has
    // its usual consequences, such as a wreck.
    void Kill(const EntityKey& unit) { Rules.Combat.ApplyHazardDamage(unit, 1e9, DamageCause::Cannon, {}); }
    // Time is played first so that sight can catch up with the hour and the weather. Team 1 is the
    // human's in SmallMatch.
    std::size_t CellsSeen() {
        Play(0.6);
        return Rules.Visibility.GetVisibleCells(1)->size();
    }

    MatchRules& Rules = Match.Rules();
};

TEST_F(LivingBattlefieldTests, AWreckBecomesATankAgain) {
    Kill(Add(Computer, "MediumTank", 250, 100));
    Kill(Add(Computer, "Decoy", 250, 130));
    const EntityKey engineer = Add(Human, "Engineer", 254, 100);
    // The stance is given first so that there is an order to hold ground, which must vanish from
    // the book together with the engineer.
    Order(CommandKind::SetStance, Payload::UnitsStance{{engineer.Id}, UnitStance::Hold});
    Order(CommandKind::UseUnitAbility, Payload::UnitsAbility{{engineer.Id}, "Reclaim"});
    Play(1);
    ASSERT_EQ(See()->Wrecks->size(), 1) << "decoys leave none";
    EXPECT_TRUE(See()->Wrecks->front().BlocksVehicles);
    EXPECT_EQ(*See()->OwnReclaimArmed, std::vector{engineer});
    Play(5);
    EXPECT_FALSE(Exists(engineer));
    EXPECT_EQ(Rules.Orders.Book.Find(engineer), nullptr) << "nobody is left to hold that ground";
    EXPECT_TRUE(See()->Wrecks->empty());
    const auto entities = Rules.State().SnapshotEntities();
    // The search stops at the first MediumTank. The killed one belonged to the computer, so the
    // human as owner shows that this is the reclaimed one.
    const auto tank = std::ranges::find(*entities, Name("MediumTank"), &EntityState::DefinitionId);
    ASSERT_NE(tank, entities->end());
    EXPECT_EQ(tank->Owner, Human);
}

TEST_F(LivingBattlefieldTests, NothingIsBuiltOnAWreckUntilItHasRustedAway) {
    // Order has played a step by the time it returns, so the last answer taken is the one to this
    // placement.
    const auto build = [this] {
        Order(CommandKind::PlaceBuilding, Payload::Placement{"PowerPlant", 10, 20});
        return Feedback.TakeAnswers().back().Result.Reason;
    };
    Kill(Add(Computer, "MediumTank", 92, 172));
    Play(1);
    EXPECT_EQ(build(), SafeRefusal::InvalidPlacement);
    // The same order at the same cell now succeeds, so the wreck was all that stood in the way.
    Play(90);
    EXPECT_EQ(build(), SafeRefusal::None);
}

TEST_F(LivingBattlefieldTests, AWreckProtectsTheSoldierBehindIt) {
    Kill(Add(Computer, "HeavyTank", 250, 104));
    // Soldier and attacker face each other at z 100 and z 112. At x 250 the wreck at z 104 lies
    // between them, while at x 350 nothing does.
    const auto attack = [this](double x) {
        const EntityKey soldier = Add(Human, "Medic", x, 100);
        Add(Computer, "Minigunner", x, 112);
        return soldier;
    };
    const EntityKey covered = attack(250);
    const EntityKey bare = attack(350);
    Play(3);
    EXPECT_LT(Entity(bare).HitPoints, Entity(covered).HitPoints);
    // Cover lessens the damage but does not stop it. Both medics must outlive the three seconds,
    // because Entity unwraps the lookup.
    EXPECT_LT(Entity(covered).HitPoints, Entity(covered).MaxHitPoints);
}

TEST_F(LivingBattlefieldTests, StormsAndNightsShortenSight) {
    const EntityKey gunship = Add(Human, "Gunship", 250, 400);
    const std::size_t byDay = CellsSeen();
    while (Rules.Clock.Now < 200) {
        Match.Advance(0.2);
    }
    const std::size_t byNight = CellsSeen();
    EXPECT_LT(byNight, byDay);

    // The limit of 500 keeps the loop from running on if no storm comes. The check of
    // Storm->Active below then fails.
    while (!Rules.Storms.IsActive() && Rules.Clock.Now < 500) {
        Match.Advance(0.2);
    }
    // The storm is measured against the night's count, already the smaller of the two.
    EXPECT_LT(CellsSeen(), byNight);
    EXPECT_TRUE(See()->Storm->Active);
    // The gunship stays at exactly z 400 while the storm lasts. The order is not repeated
    // afterwards, so its leaving shows that the order was kept.
    Order(CommandKind::Move, Payload::UnitsAt{{gunship.Id}, {250, 0, 300}});
    Play(1);
    EXPECT_EQ(Entity(gunship).Position.Z, 400);
    while (Rules.Storms.IsActive()) {
        Match.Advance(0.2);
    }
    Play(1);
    EXPECT_LT(Entity(gunship).Position.Z, 400);
}

// These matches need setups of their own, so the test does without the fixture, which has already
// started a normal one.
TEST(LivingBattlefieldModesTests, PracticeIsCalm) {
    for (const MatchKind kind : {MatchKind::Normal, MatchKind::Blitz, MatchKind::Sandbox}) {
        MatchSetup setup = SmallMatch(kind);
        setup.Options.NeutralDerricks = kind == MatchKind::Sandbox;
        HostedMatch hosted(std::move(setup));
        hosted.Match.Start();
        EXPECT_EQ(hosted.Match.Rules().Crates.Snapshot().empty(), kind == MatchKind::Sandbox);
    }
    MatchSetup calm = SmallMatch();
    calm.Options.IonStorms = false;
    HostedMatch hosted(std::move(calm));
    hosted.Match.Start();
    // Storms are checked after each step of 0.2 seconds, since one could come and pass between
    // rarer checks. The clock runs to 490, close to the 500 within which the fixture's match must
    // have had its storm.
    while (hosted.Match.Rules().Clock.Now < 490) {
        hosted.Match.Advance(0.2);
        ASSERT_FALSE(hosted.Match.Rules().Storms.IsActive());
    }
}

TEST_F(LivingBattlefieldTests, AHarvesterStaysAtAWreckUntilItIsSalvaged) {
    Kill(Add(Computer, "HeavyTank", 250, 100));
    const EntityKey harvester = Add(Human, "Harvester", 200, 100);
    // The harvester is sent to x 245, 5 short of the wreck, and gets no further order. Salvaging
    // and the way back to the field are its own doing.
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, {245, 0, 100}});
    Play(12);
    // The list must hold a single entry, so the 375 is reported once and in one piece.
    EXPECT_EQ(Feedback.TakeSalvages(), std::deque{375.0});
    Play(2);
    EXPECT_EQ(Rules.Harvesters.TryGetSnapshot(harvester)->State, HarvesterState::MovingToField);
}

}  // namespace
}  // namespace Ordovan::Hosting
