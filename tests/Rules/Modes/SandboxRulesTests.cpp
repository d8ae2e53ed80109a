#include <gtest/gtest.h>

#include "Rules/EconomyFixture.h"
#include "Rules/Modes/SandboxRules.h"

namespace Ordovan::Rules {
namespace {

class NoSpawns final : public IProductionSpawnSink {
public:
    void OnUnitSpawned(const EntityKey&, const EntityKey&, const WorldPosition&) override {}
};

/// The player alone against a computer: the ally of other tests does not take part.
class SandboxRulesTests : public ::testing::Test {
protected:
    // Runs after all the members below are built, so the match starts with every rule already in
    // place.
    SandboxRulesTests() { Authority.Start(); }

    static constexpr std::int64_t Player = 1;
    static constexpr std::int64_t Friend = 2;
    static constexpr std::int64_t Enemy = 3;

    // All units stand on one spot, the same one the visibility test asks about. A refused unit
    // throws here through value().
    EntityKey AddUnit(std::int64_t owner, Name type = "HeavyTank") {
        return Authority.TryAddEntity(EntityKind::Unit, type, owner, {100, 0, 100}, 400, 400).value();
    }

    // Members are built in the order they are declared, and each takes the ones above it. Moving
    // one up would hand its constructor something not yet built.
    MatchClock Clock;
    MatchAuthority Authority{Clock,
                             {{Player, 1, ActorNamespace::Human},
                              {Friend, 1, ActorNamespace::Human, /*participating=*/false},
                              {Enemy, 2, ActorNamespace::Ai}},
                             {.Kind = MatchKind::Sandbox, .ContentRevision = "3", .RulesRevision = "1.1.0"}};
    OccupancyGrid Grid{std::make_shared<const MapBlueprint>(OpenGround())};
    EconomyRules Economy{Authority, Grid, EconomyRulesOptions::FromMode(MatchKind::Sandbox, "normal", 1, Player)};
    BuildingRules Buildings{Economy, BuildingRulesOptions::FromMode(MatchKind::Sandbox, Player)};
    TransportRules Transports{Authority, Grid};
    NoSpawns Spawns;
    ProductionRules Production{Economy, Buildings, Transports, Spawns,
                               ProductionRulesOptions::FromMode(MatchKind::Sandbox)};
    TeamVisibility Visibility{Authority.State()};
    SandboxRules Sandbox{Player, Economy, Buildings, Production, Visibility};
};

TEST_F(SandboxRulesTests, TheOwnerSwitchesWhatIsAllowed) {
    EXPECT_EQ(Sandbox.GetOptions(), ModeDefinitions::Sandbox.Options);
    EXPECT_TRUE(Visibility.IsRevealed(1));

    // Three switches are off and the last is on: credits, tech and sight become limited, while
    // building stays instant.
    const SandboxOptionsDefinition strict{false, false, false, true};
    Sandbox.SetOptions(strict);
    EXPECT_EQ(Sandbox.GetOptions(), strict);
    EXPECT_EQ(Sandbox.Revision(), 1);
    Economy.RemoveCredits(Player, 1);
    EXPECT_FALSE(Economy.HasCredits(Player, 20000)) << "they run out now";
    EXPECT_FALSE(Buildings.HasTechUnlockFor(Player));
    EXPECT_TRUE(Buildings.IsInstantFor(Player));
    EXPECT_FALSE(Visibility.IsRevealed(1));
}

TEST_F(SandboxRulesTests, UnitsOfAllOwnersShareOneLimit) {
    for (int unit = 0; unit < 193; ++unit) {
        AddUnit(unit % 2 ? Player : Enemy);
    }
    const EntityKey carrier = AddUnit(Player, "APC");
    for (int rider = 0; rider < 5; ++rider) {
        ASSERT_TRUE(Transports.TryBoard(AddUnit(Player, "Minigunner"), carrier));
    }
    // 193 tanks, the carrier and its five riders make 199, so riders count while aboard and one
    // place is left. The friend is asked now, before the limit is reached, so that only its
    // absence from the match can be the reason for a no.
    EXPECT_TRUE(Sandbox.CanCreateUnit(Enemy));
    EXPECT_FALSE(Sandbox.CanCreateUnit(Friend)) << "does not play";
    AddUnit(Enemy);
    EXPECT_EQ(Sandbox.UnitCount(), 200);
    EXPECT_FALSE(Sandbox.CanCreateUnit(Player));
}

TEST_F(SandboxRulesTests, PracticeTargetsSeeNothing) {
    const EntityKey target = AddUnit(Enemy);
    Sandbox.MarkPassive(target);
    EXPECT_TRUE(Sandbox.IsPassive(target));
    // Sight is worked out anew after the mark is set. The target is the only unit of team 2 and
    // stands on this very spot, so the spot stays dark only if a passive unit lends no sight.
    Visibility.Update();
    EXPECT_FALSE(Visibility.IsPositionVisible(2, {100, 0, 100}));

    Sandbox.Forget(target);
    EXPECT_FALSE(Sandbox.IsPassive(target));
}

}  // namespace
}  // namespace Ordovan::Rules
