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

    void Kill(const EntityKey& unit) { Rules.Combat.ApplyHazardDamage(unit, 1e9, DamageCause::Cannon, {}); }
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
    const auto tank = std::ranges::find(*entities, Name("MediumTank"), &EntityState::DefinitionId);
    ASSERT_NE(tank, entities->end());
    EXPECT_EQ(tank->Owner, Human);
}

TEST_F(LivingBattlefieldTests, WhoCantBuildBecauseOfAWreckIsToldSoAndBuildsLater) {
    const auto build = [this] {
        Order(CommandKind::PlaceBuilding, Payload::Placement{"PowerPlant", 10, 20});
        return Feedback.TakeAnswers().back().Result.Reason;
    };
    Kill(Add(Computer, "MediumTank", 92, 172));
    Play(1);
    EXPECT_EQ(build(), SafeRefusal::OnWreck);
    Play(90);
    EXPECT_EQ(build(), SafeRefusal::None);
}

TEST_F(LivingBattlefieldTests, EngineersWalkToTheWreckThatTheyAreToReclaim) {
    Kill(Add(Computer, "MediumTank", 250, 100));
    const std::vector engineers{Add(Human, "Engineer", 200, 100), Add(Human, "Engineer", 190, 100)};
    for (const EntityKey& engineer : engineers) {
        // At once, or when he has been elsewhere; then home, if nothing is left for him.
        const bool isAfterRest = engineer == engineers.back();
        Order(CommandKind::Move, Payload::UnitsAt{{engineer.Id}, {150, 0, 100}});
        Order(CommandKind::UseUnitAbility, Payload::UnitsAbility{{engineer.Id}, "Reclaim", isAfterRest});
        Order(CommandKind::Move, Payload::UnitsAt{{engineer.Id}, {100, 0, 200}, true});
    }
    Play(12);
    EXPECT_FALSE(Exists(engineers.front()));
    Kill(Add(Computer, "MediumTank", 200, 200));
    Order(CommandKind::Move, Payload::UnitsAt{{engineers.back().Id}, {150, 0, 190}});
    Order(CommandKind::UseUnitAbility, Payload::UnitsAbility{{engineers.back().Id}, "Reclaim", true});
    Order(CommandKind::Move, Payload::UnitsAt{{engineers.back().Id}, {100, 0, 200}, true});
    Play(16);
    EXPECT_FALSE(Exists(engineers.back()));
}

TEST_F(LivingBattlefieldTests, AReclaimedTankGoesOnWithTheOrdersOfItsEngineer) {
    Kill(Add(Computer, "MediumTank", 250, 100));
    const EntityKey engineer = Add(Human, "Engineer", 246, 100);
    Order(CommandKind::UseUnitAbility, Payload::UnitsAbility{{engineer.Id}, "Reclaim"});
    Order(CommandKind::Move, Payload::UnitsAt{{engineer.Id}, {250, 0, 160}, true});
    Order(CommandKind::AttackMove, Payload::UnitsAt{{engineer.Id}, {190, 0, 160}, true});
    Play(25);
    ASSERT_FALSE(Exists(engineer));
    const auto entities = Rules.State().SnapshotEntities();
    const auto tank = std::ranges::find(*entities, Name("MediumTank"), &EntityState::DefinitionId);
    ASSERT_NE(tank, entities->end());
    EXPECT_LT(GroundDistance(tank->Position, {190, 0, 160}), 8);
}

TEST_F(LivingBattlefieldTests, AnEngineerReclaimsTheWreckThatHeIsSentTo) {
    Kill(Add(Computer, "Humvee", 225, 100));
    Kill(Add(Computer, "HeavyTank", 250, 100));
    const EntityKey engineer = Add(Human, "Engineer", 200, 100);
    const EntityKey guard = Add(Human, "Minigunner", 200, 110);
    Order(CommandKind::EnterStructure, Payload::UnitsAt{{engineer.Id, guard.Id}, {252, 0, 101}});
    Play(14);
    EXPECT_FALSE(Exists(engineer));
    ASSERT_EQ(See()->Wrecks->size(), 1);
    EXPECT_EQ(See()->Wrecks->front().DefinitionId, "Humvee") << "he only walked past it";
    EXPECT_LT(GroundDistance(Entity(guard).Position, {250, 0, 100}), 12);
}

TEST_F(LivingBattlefieldTests, EngineersLeaveWrecksAloneOnceTheyAreToldSomethingElse) {
    Kill(Add(Computer, "MediumTank", 250, 100));
    const EntityKey engineer = Add(Human, "Engineer", 240, 100);
    const auto tell = [&] {
        Order(CommandKind::UseUnitAbility, Payload::UnitsAbility{{engineer.Id}, "Reclaim"});
        return Feedback.TakeAnswers().back().Result.Reason;
    };
    tell();
    Play(3);
    EXPECT_GT(See()->Wrecks->front().ReclaimProgress, 0);
    Order(CommandKind::Stop, Payload::Units{{engineer.Id}});
    Play(7);
    EXPECT_TRUE(Exists(engineer));
    tell();
    EXPECT_EQ(tell(), SafeRefusal::None) << "the second time, he stops";
    Play(7);
    EXPECT_TRUE(Exists(engineer));

    Rules.Economy.RemoveCredits(Human, Rules.Economy.GetCredits(Human) - 99);
    EXPECT_EQ(tell(), SafeRefusal::InsufficientCredits);
    Rules.Economy.AddCredits(Human, 1000);
    Order(CommandKind::Move, Payload::UnitsAt{{engineer.Id}, {60, 0, 100}});
    Play(20);
    EXPECT_EQ(tell(), SafeRefusal::ProducerUnavailable) << "he is too far away";
}

TEST_F(LivingBattlefieldTests, AWreckProtectsTheSoldierBehindIt) {
    Kill(Add(Computer, "HeavyTank", 250, 104));
    const auto attack = [this](double x) {
        const EntityKey soldier = Add(Human, "Medic", x, 100);
        Add(Computer, "Minigunner", x, 112);
        return soldier;
    };
    const EntityKey covered = attack(250);
    const EntityKey bare = attack(350);
    Play(3);
    EXPECT_LT(Entity(bare).HitPoints, Entity(covered).HitPoints);
    EXPECT_LT(Entity(covered).HitPoints, Entity(covered).MaxHitPoints);
}

TEST_F(LivingBattlefieldTests, AHarvesterStaysAtAWreckUntilItIsSalvaged) {
    Kill(Add(Computer, "HeavyTank", 250, 100));
    const EntityKey harvester = Add(Human, "Harvester", 200, 100);
    const EntityKey late = Add(Human, "Harvester", 50, 100);
    for (const EntityKey& each : {harvester, late}) {
        Order(CommandKind::Move, Payload::UnitsAt{{each.Id}, {245, 0, 100}});
    }
    Play(12);
    EXPECT_EQ(Feedback.TakeSalvages(), std::deque{375.0});
    Play(2);
    const auto stateOf = [this](const EntityKey& unit) { return Rules.Harvesters.TryGetSnapshot(unit)->State; };
    EXPECT_EQ(stateOf(harvester), HarvesterState::MovingToField);

    EXPECT_EQ(stateOf(late), HarvesterState::ManualMove);
    Play(8);
    EXPECT_EQ(stateOf(late), HarvesterState::MovingToField) << "nothing is left for it there";
}

TEST_F(LivingBattlefieldTests, StormsAndNightsShortenSight) {
    const EntityKey gunship = Add(Human, "Gunship", 250, 400);
    const std::size_t byDay = CellsSeen();
    while (Rules.Clock.Now < 200) {
        Match.Advance(0.2);
    }
    const std::size_t byNight = CellsSeen();
    EXPECT_LT(byNight, byDay);

    while (!Rules.Storms.IsActive() && Rules.Clock.Now < 500) {
        Match.Advance(0.2);
    }
    EXPECT_LT(CellsSeen(), byNight);
    EXPECT_TRUE(See()->Storm->Active);
    Order(CommandKind::Move, Payload::UnitsAt{{gunship.Id}, {250, 0, 300}});
    Play(1);
    EXPECT_EQ(Entity(gunship).Position.Z, 400);
    while (Rules.Storms.IsActive()) {
        Match.Advance(0.2);
    }
    Play(1);
    EXPECT_LT(Entity(gunship).Position.Z, 400);
}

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
    while (hosted.Match.Rules().Clock.Now < 490) {
        hosted.Match.Advance(0.2);
        ASSERT_FALSE(hosted.Match.Rules().Storms.IsActive());
    }
}

}  // namespace
}  // namespace Ordovan::Hosting
