/*
 * Checks what the owner of a sandbox may switch, how many units fit in it and which of them are
 * blind. The fixture builds a whole small match, with economy, production and visibility bound to
 * one authority, and each test puts the sandbox rules on top. Options set there are read back from
 * those other rules, not just from the sandbox. Two derived fixtures change the roster or the kind
 * of match.
 */
#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Core/EconomyFixture.h"
#include "Core/Modes/SandboxRules.h"

namespace Ordovan::Core {
namespace {

// Production needs somewhere to report its units; these tests add theirs directly, so the reports
// are dropped.
class NoSpawns final : public IProductionSpawnSink {
public:
    void OnUnitSpawned(const EntityKey&, const EntityKey&, const WorldPosition&) override {}
};

/// The player alone against a computer: the ally of other tests does not take part.
class SandboxRulesTests : public ::testing::Test {
protected:
    explicit SandboxRulesTests(MatchKind kind = MatchKind::Sandbox, bool withFriend = false)
        : Authority(Clock,
                    {{Player, 1, ActorNamespace::Human},
                     {Friend, 1, ActorNamespace::Human, withFriend},
                     {Enemy, 2, ActorNamespace::Ai}},
                    {.Kind = kind, .ContentRevision = "3", .RulesRevision = "1.1.0"}) {
        // Runs after all members below are made, so the actor is issued and the grid takes its
        // stamp before the match starts.
        Authority.Start();
    }

    static constexpr std::int64_t Player = 1;
    static constexpr std::int64_t Friend = 2;
    static constexpr std::int64_t Enemy = 3;

    EntityKey AddUnit(std::int64_t owner) {
        return Authority.TryAddEntity(EntityKind::Unit, "HeavyTank", owner, {100, 0, 100}, 400, 400).value();
    }

    // The order of these members matters: each is initialised from those above it, beginning with
    // the clock for the authority.
    ManualClock Clock;
    MatchAuthority Authority;
    ActorHandle Actor = Authority.IssueActor(Player, ActorNamespace::Human);
    OccupancyGrid Grid{Authority.State().Stamp(), std::make_shared<const MapBlueprint>(OpenGround())};
    BudgetForwarder Budget;
    BuildingRules Buildings{Authority, Grid, Budget, BuildingRulesOptions::FromMode(MatchKind::Sandbox, Player)};
    EconomyRules Economy{Buildings, EconomyRulesOptions::FromMode(MatchKind::Sandbox, "normal", 1, Player)};
    NoSpawns Spawns;
    int Passengers = 0;
    ProductionRules Production{Economy, Spawns, ProductionRulesOptions::FromMode(MatchKind::Sandbox, "normal", Player),
                               [this](std::int64_t owner) { return owner == Player ? Passengers : 0; }};
    TeamVisibility Visibility{Authority};
};

TEST_F(SandboxRulesTests, TheOwnerSwitchesWhatIsAllowed) {
    SandboxRules sandbox(Player, Economy, Production, Visibility);
    EXPECT_EQ(sandbox.GetOptions(), ModeDefinitions::Sandbox.Options);
    // Making the rules applies the default options at once, without a call to set them.
    EXPECT_TRUE(Visibility.IsRevealed(1));

    // The one flag that is on is for instant work; the checks below find it on and the other three
    // off.
    const SandboxOptionsDefinition strict{false, false, false, true};
    ASSERT_TRUE(sandbox.TrySetOptions(Actor, strict));
    EXPECT_EQ(sandbox.GetOptions(), strict);
    EXPECT_EQ(sandbox.Revision(), 1);
    EXPECT_FALSE(Economy.HasFreeCredits(Player));
    EXPECT_FALSE(Buildings.HasTechUnlockFor(Player) || Production.HasTechUnlockFor(Player));
    EXPECT_TRUE(Buildings.IsInstantFor(Player) && Production.IsInstantFor(Player));
    EXPECT_FALSE(Visibility.IsRevealed(1));

    const ActorHandle enemy = Authority.IssueActor(Enemy, ActorNamespace::Ai);
    // Neither a player who does not own the sandbox nor, further down, the owner after the end can
    // change options. The revision stays at 1 because refusals do not count.
    EXPECT_FALSE(sandbox.TrySetOptions(enemy, {}));
    Authority.End();
    EXPECT_FALSE(sandbox.TrySetOptions(Actor, {}));
    EXPECT_EQ(sandbox.Revision(), 1);
}

TEST_F(SandboxRulesTests, UnitsOfAllOwnersShareOneLimit) {
    const SandboxRules sandbox(Player, Economy, Production, Visibility);
    for (int unit = 0; unit < 189; ++unit) {
        // Even numbers go to the enemy and odd ones to the player: 95 and 94. With 10 passengers
        // that makes 199 of 200, so one more unit fits, whoever owns it.
        AddUnit(unit % 2 ? Player : Enemy);
    }
    Passengers = 10;
    EXPECT_TRUE(sandbox.CanCreateUnit(Enemy));
    EXPECT_FALSE(sandbox.CanCreateUnit(Friend)) << "does not play";
    AddUnit(Enemy);
    EXPECT_EQ(sandbox.UnitCount(), 200);
    EXPECT_FALSE(sandbox.CanCreateUnit(Player));
}

TEST_F(SandboxRulesTests, PracticeTargetsSeeNothing) {
    SandboxRules sandbox(Player, Economy, Production, Visibility);
    const EntityKey target = AddUnit(Enemy);
    EXPECT_TRUE(sandbox.TryMarkPassive(target));
    EXPECT_TRUE(sandbox.IsPassive(target));
    Visibility.Update();
    // Team 2 is the target's own team. It cannot see even the spot where its unit stands, as
    // passive units give no sight.
    EXPECT_FALSE(Visibility.IsPositionVisible(2, {100, 0, 100}));

    Authority.RemoveEntity(target);
    EXPECT_FALSE(sandbox.TryMarkPassive(target));
    // Removing the entity leaves its mark to be cleared by the next tick.
    sandbox.Tick();
    EXPECT_FALSE(sandbox.IsPassive(target));
}

class SharedSandboxTests : public SandboxRulesTests {
protected:
    // Lets the second human take part, who is otherwise on the roster without playing.
    SharedSandboxTests() : SandboxRulesTests(MatchKind::Sandbox, true) {}
};

TEST_F(SharedSandboxTests, NobodySeesTheWholeMapWhileASecondHumanPlays) {
    SandboxRules sandbox(Player, Economy, Production, Visibility);
    EXPECT_FALSE(sandbox.IsSoloPresenceValid());
    // The caller owns the sandbox and the match is running, so the refusal comes from the second
    // human alone.
    EXPECT_FALSE(sandbox.TrySetOptions(Actor, {}));
    sandbox.Tick();
    EXPECT_FALSE(Visibility.IsRevealed(1));
}

class OrdinaryMatchTests : public SandboxRulesTests {
protected:
    OrdinaryMatchTests() : SandboxRulesTests(MatchKind::Normal) {}
};

TEST_F(OrdinaryMatchTests, HaveNoSandboxRules) {
    // The fixture still gives the other rules their sandbox options, so what is refused here is
    // the kind of the match itself.
    EXPECT_THROW(SandboxRules(Player, Economy, Production, Visibility), ArgumentError);
}

}  // namespace
}  // namespace Ordovan::Core
