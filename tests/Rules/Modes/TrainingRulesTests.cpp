/*
 * Plays the training lesson through its six steps against a match authority and checks which
 * proofs the rules accept, when they ask for a reset and what the plan for it contains. The
 * fixture changes the match directly by adding and removing entities, then reports a proof or
 * ticks the clock so that the rules take notice. Proofs and plans name an attempt, so the helpers
 * read the current one from the snapshot at every call. Where a reset is pending, a plan is
 * fetched and then committed with the scenario that holds from there on.
 */
#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Rules/MatchFixture.h"
#include "Rules/Modes/TrainingRules.h"

namespace Ordovan::Rules {
namespace {

using Proof = TrainingProof;
using Reason = TrainingResetReason;

constexpr std::int64_t Player = 1;
constexpr std::int64_t Opponent = 2;

class TrainingRulesTests : public ::testing::Test {
protected:
    TrainingRulesTests() {
        Authority.Start();
        // Braces are evaluated from left to right, so the marked unit, the target and the outpost
        // are added in that order. The assignment inside the call gives the test the same keys
        // that the rules are bound to.
        EXPECT_TRUE(Rules.BindScenario(Scenario = {Unit(Player), Unit(Opponent), Building(Opponent, "PowerPlant")}));
    }

    EntityKey Add(EntityKind kind, std::int64_t owner, Name type) {
        return Authority.TryAddEntity(kind, type, owner, {100, 0, 100}, 100, 100).value();
    }
    EntityKey Unit(std::int64_t owner, Name type = "Minigunner") { return Add(EntityKind::Unit, owner, type); }
    EntityKey Building(std::int64_t owner, Name type) { return Add(EntityKind::Building, owner, type); }
    void Remove(const EntityKey& key) { ASSERT_TRUE(Authority.RemoveEntity(key)); }

    // The clock moves first, so that the rules see the new time. Tests tick after a removal
    // because the step and the pending reset follow from it only then.
    void Tick(double seconds = 0.5) {
        Clock.Now += seconds;
        Rules.Tick();
    }
    TrainingAttempt Attempt() const { return Rules.Snapshot().Attempt; }
    int Step() const { return Rules.Snapshot().CurrentStep(); }
    bool Observe(Proof proof, const EntityKey& subject) { return Rules.Observe(Attempt(), proof, subject); }
    /// The match does all that is asked without changing whom the lesson is about.
    TrainingResetPlan Reset() {
        const TrainingResetPlan plan = Rules.TryPlanReset(Attempt()).value();
        EXPECT_TRUE(Rules.CommitReset(plan, Scenario));
        return plan;
    }
    /// Goes on to the step of that number.
    void PlayTo(int step) {
        // The blocks build on each other: PlayTo(4) runs those for 2, 3 and 4. They start from
        // step 1, so a test calls this once.
        const auto reach = [&](int next) { return step >= next; };
        if (reach(2)) {
            Observe(Proof::Selection, Scenario.MarkedUnit);
        }
        if (reach(3)) {
            // The attack is reported while the target still lives. A first death without that
            // proof would ask for a new target instead of ending the step.
            Observe(Proof::Attack, Scenario.Target);
            Remove(Scenario.Target);
            Tick();
            Reset();
        }
        if (reach(4)) {
            Observe(Proof::BuildingCompleted, Barracks = Building(Player, "Barracks"));
        }
        if (reach(5)) {
            Observe(Proof::Economy, Building(Player, "Refinery"));
            // Step 5 refuses its proof until this reset is committed, and a soldier made before it
            // does not count as new.
            Reset();
        }
        if (reach(6)) {
            Observe(Proof::UnitProduced, Unit(Player));
        }
        // A failed ASSERT returns from this helper only, and it needs a function that returns
        // void.
        ASSERT_EQ(Step(), step);
    }

    // Members are built in the order of their declaration: the authority needs the clock, and the
    // rules need the authority.
    MatchClock Clock;
    MatchAuthority Authority{
        Clock,
        {{Player, 1, ActorNamespace::Human}, {Opponent, 2, ActorNamespace::Ai}},
        {.Kind = MatchKind::Training, .ContentRevision = "3", .RulesRevision = "1.1.0", .IdSeed = 5}};
    TrainingRules Rules{Authority, Player};
    TrainingScenario Scenario;
    EntityKey Barracks;
};

TEST_F(TrainingRulesTests, SixProofsCompleteTheLesson) {
    PlayTo(6);
    Remove(Scenario.Outpost);
    EXPECT_TRUE(Observe(Proof::OutpostResolved, Scenario.Outpost));
    const TrainingSnapshot snapshot = Rules.Snapshot();
    EXPECT_TRUE(snapshot.Completed() && snapshot.Valid);
    EXPECT_EQ(snapshot.CurrentStep(), 6);
    EXPECT_FALSE(Observe(Proof::OutpostResolved, Scenario.Outpost));
    EXPECT_FALSE(Rules.RequestRetry(Attempt()));
}

TEST_F(TrainingRulesTests, OnlyTheRightProofCounts) {
    EXPECT_FALSE(Observe(Proof::Selection, Unit(Player)));
    EXPECT_FALSE(Observe(Proof::Attack, Scenario.Target));
    // Kept from step 1. Moving on to step 2 starts another attempt, so this one is stale below.
    const TrainingAttempt first = Attempt();
    PlayTo(2);
    EXPECT_FALSE(Rules.Observe(first, Proof::Attack, Scenario.Target)) << "of an earlier attempt";
    EXPECT_TRUE(Observe(Proof::Attack, Scenario.Target));
    EXPECT_EQ(Step(), 2) << "the target must die";
}

TEST_F(TrainingRulesTests, OnlyANewSoldierProvesTraining) {
    PlayTo(4);
    const EntityKey old = Unit(Player);
    Observe(Proof::Economy, Building(Player, "Refinery"));
    EXPECT_FALSE(Observe(Proof::UnitProduced, Unit(Player))) << "the base is not ready yet";
    Reset();
    // It has the right type and owner, but it stood there before the reset was committed.
    EXPECT_FALSE(Observe(Proof::UnitProduced, old));
    EXPECT_FALSE(Observe(Proof::UnitProduced, Unit(Player, "Medic")));
    EXPECT_TRUE(Observe(Proof::UnitProduced, Unit(Player)));
}

TEST_F(TrainingRulesTests, ATakenOutpostIsResolvedToo) {
    PlayTo(6);
    EXPECT_FALSE(Observe(Proof::OutpostResolved, Scenario.Outpost));
    EntityState outpost = *Authority.State().TryGetEntity(Scenario.Outpost);
    // The outpost stays where it is and only changes hands, which resolves it just as its removal
    // does.
    outpost.Owner = Player;
    Authority.TryUpdateEntity(outpost);
    EXPECT_TRUE(Observe(Proof::OutpostResolved, Scenario.Outpost));
}

TEST_F(TrainingRulesTests, ATargetThatDiesTooEarlyComesBack) {
    PlayTo(2);
    Remove(Scenario.Target);
    Tick();
    EXPECT_TRUE(Rules.Snapshot().NeedAttack);
    const auto plan = Rules.TryPlanReset(Attempt());
    ASSERT_TRUE(plan);
    EXPECT_EQ(plan->Reason, Reason::TargetLost);
    EXPECT_TRUE(plan->RespawnTarget);

    TrainingScenario next = Scenario;
    next.Target = Unit(Player);
    EXPECT_FALSE(Rules.CommitReset(*plan, next)) << "no enemy";
    next.Target = Unit(Opponent);
    // A refused commit does not use up the plan: the same one goes through with a proper target.
    EXPECT_TRUE(Rules.CommitReset(*plan, next));
    EXPECT_TRUE(Rules.Snapshot().NeedAttack);
    EXPECT_TRUE(Observe(Proof::Attack, next.Target));
    EXPECT_FALSE(Rules.Snapshot().NeedAttack);
}

TEST_F(TrainingRulesTests, ATargetDiesTooEarlyOnlyOnce) {
    PlayTo(2);
    Remove(Scenario.Target);
    Tick();
    Scenario.Target = Unit(Opponent);
    Reset();
    Tick();
    EXPECT_EQ(Step(), 2);
    // The replacement dies without an attack as well. This time the lesson moves on to step 3
    // rather than asking for a third target.
    Remove(Scenario.Target);
    Tick();
    EXPECT_EQ(Step(), 3);
}

TEST_F(TrainingRulesTests, AMarkedSoldierWhoDiesIsReplaced) {
    // With a second fighter alive, the reset can only come from the loss of the marked one.
    Unit(Player);
    Remove(Scenario.MarkedUnit);
    Tick();
    EXPECT_EQ(Rules.Snapshot().PendingReset, Reason::Auto);
}

TEST_F(TrainingRulesTests, TheBaseComesBackWhenItIsNeeded) {
    // Step 1 needs no base, so the report leaves nothing pending; in step 4 the same report asks
    // for a reset.
    Rules.ReportGapInBase();
    EXPECT_FALSE(Rules.Snapshot().PendingReset);
    PlayTo(4);
    const TrainingAttempt attempt = Attempt();
    Rules.ReportGapInBase();
    ASSERT_EQ(Rules.Snapshot().PendingReset, Reason::Prerequisite);
    Reset();
    EXPECT_EQ(Attempt(), attempt) << "the step goes on";
}

TEST_F(TrainingRulesTests, WithoutTheBarracksItIsBuiltAgain) {
    PlayTo(5);
    const TrainingAttempt attempt = Attempt();
    Remove(Barracks);
    Tick();
    EXPECT_EQ(Step(), 3);
    EXPECT_NE(Attempt(), attempt);
    EXPECT_EQ(Rules.Snapshot().PendingReset, Reason::Prerequisite);
}

TEST_F(TrainingRulesTests, WhoHasNoFightersLeftStartsTheStepAgain) {
    PlayTo(2);
    Remove(Scenario.MarkedUnit);
    // A Harvester is no fighter, so the player counts as having none although a unit is left.
    Unit(Player, "Harvester");
    Tick();
    EXPECT_EQ(Rules.Snapshot().PendingReset, Reason::Auto);

    // A reset that fails is not tried again at once.
    EXPECT_TRUE(Rules.ReportResetFailed(Attempt()));
    // The wait after a failure is three seconds: at 2.9 nothing is pending, and the 0.1 below
    // completes it.
    Tick(2.9);
    EXPECT_TRUE(Rules.Snapshot().ResetFailed);
    EXPECT_FALSE(Rules.Snapshot().PendingReset);
    Tick(0.1);
    const auto plan = Rules.TryPlanReset(Attempt());
    ASSERT_TRUE(plan);
    // Fields not named here keep their defaults, so the comparison also proves that nothing else
    // is asked for. The target is alive and only gets its hit points back.
    EXPECT_EQ(*plan, (TrainingResetPlan{.Reason = Reason::Auto,
                                        .Attempt = Attempt(),
                                        .RetryStep = 2,
                                        .ResumeStep = 2,
                                        .RemoveCombatUnits = true,
                                        .SpawnSquad = 3,
                                        .RestoreTargetHp = true}));
    Scenario.MarkedUnit = Unit(Player);
    EXPECT_TRUE(Rules.CommitReset(*plan, Scenario));
    EXPECT_TRUE(Rules.Snapshot().Retrying);
    EXPECT_FALSE(Rules.Snapshot().ResetFailed);
    Tick(4);
    EXPECT_FALSE(Rules.Snapshot().Retrying);
}

TEST_F(TrainingRulesTests, ARetryResumesWhereItIsPossible) {
    PlayTo(5);
    ASSERT_TRUE(Rules.RequestRetry(Attempt()));
    EXPECT_FALSE(Rules.RequestRetry(Attempt()));
    EXPECT_EQ(Rules.TryPlanReset(Attempt())->ResumeStep, 5);
    Remove(Barracks);
    // No tick lies between the removal and this call: each plan is worked out from the match as it
    // stands.
    EXPECT_EQ(Rules.TryPlanReset(Attempt())->ResumeStep, 3);
    Reset();
    EXPECT_EQ(Step(), 3);
    EXPECT_FALSE(Rules.Snapshot().PendingReset);
}

TEST_F(TrainingRulesTests, ARetryAtTheOutpostBringsWhoeverIsMissing) {
    PlayTo(6);
    Rules.RequestRetry(Attempt());
    // A squad is three. The marked soldier and the one produced in step 5 are there, so one is
    // missing; with three and then four soldiers the number stays at 0 and does not turn negative.
    for (const int missing : {1, 0, 0}) {
        EXPECT_EQ(Rules.TryPlanReset(Attempt())->SpawnSquad, missing);
        Unit(Player);
    }
    EXPECT_TRUE(Rules.TryPlanReset(Attempt())->RestoreOutpostHp);
}

}  // namespace
}  // namespace Ordovan::Rules
