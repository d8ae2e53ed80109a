// Matches from their first base to their last, on maps as players get them.

#include <algorithm>
#include <gtest/gtest.h>

#include "Commanders/ComputerCommanders.h"
#include "Definitions/ContentRevision.h"
#include "Hosting/HostedMatch.h"
#include "Hosting/MatchDigest.h"
#include "Hosting/MatchSession.h"
#include "Rules/Maps/MapGenerator.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
using namespace Commanders;
namespace {

MatchSetup GeneratedMatch(std::string_view biome, std::uint32_t seed) {
    MatchSetup setup;
    setup.Blueprint = std::make_shared<const MapBlueprint>(MapGenerator::Generate(biome, seed));
    setup.Roster = {{1001, 1, ActorNamespace::Human}, {2001, 2, ActorNamespace::Ai}};
    setup.HumanOwner = 1001;
    setup.Options.AiFactory = ComputerCommanders();
    setup.Options.Ids = SeededIds(seed);
    return setup;
}

MatchSetup BetweenComputers(std::string_view biome, std::uint32_t seed) {
    MatchSetup setup = GeneratedMatch(biome, seed);
    setup.Roster[0].Namespace = ActorNamespace::Ai;
    setup.HumanOwner = 0;
    return setup;
}

/// Until the match is decided or the time is up.
void Play(MatchSession& match, double minutes) {
    while (!match.Referee().Result() && match.Referee().ElapsedSeconds() < 60 * minutes) {
        match.Advance(1.0 / 30);
    }
}

TEST(WholeMatchTests, TheSameMapSeedAndOrdersGiveTheSameMatch) {
    const auto play = [] {
        const MatchSetup setup = BetweenComputers("temperate", 2);
        MatchSession match(setup);
        match.Start();
        Play(match, 10);
        return match.Rules().State().SnapshotEntities();
    };
    const auto first = play();
    EXPECT_GT(first->size(), 20u);
    EXPECT_EQ(*first, *play());
}

/// Friends can only play together by the same rules, and RulesVersion tells whether theirs are.
TEST(WholeMatchTests, OtherRulesHaveAnotherVersion) {
    const MatchSetup setup = BetweenComputers("river", 7);
    MatchSession match(setup);
    match.Start();
    Play(match, 12);
    EXPECT_EQ(DigestOf(match.Rules()).substr(0, 16), "012ce424b78090a8")
        << "The same orders lead to another match than before. If players have " << RulesVersion
        << " already, raise RulesVersion, unless only tables have changed: those they compare as well. Then write down "
           "here where the match leads now.";
}

class BiomeTests : public ::testing::TestWithParam<const char*> {};
INSTANTIATE_TEST_SUITE_P(WholeMatchTests, BiomeTests,
                         ::testing::Values("temperate", "desert", "arctic", "river", "wasteland"));

TEST_P(BiomeTests, ACommanderDefeatsWhoeverDoesNothing) {
    const MatchSetup setup = GeneratedMatch(GetParam(), 3);
    MatchSession match(setup);
    match.Start();
    Play(match, 30);
    ASSERT_TRUE(match.Referee().Result());
    EXPECT_EQ(match.Referee().Result()->WinnerTeam, 2);
    EXPECT_EQ(match.Referee().Result()->Reason, "bases");
}

TEST_P(BiomeTests, AnEasyCommanderLeavesBeginnersTwelveMinutes) {
    MatchSetup setup = GeneratedMatch(GetParam(), 4);
    setup.Options.AiDifficulty = "easy";
    MatchSession match(setup);
    match.Start();
    const auto buildings = [&] {
        return std::ranges::count(match.Rules().Buildings.SnapshotBuildings(), 1001, &BuildingSnapshot::Owner);
    };
    const auto atFirst = buildings();
    Play(match, 12);
    EXPECT_EQ(buildings(), atFirst);
    Play(match, 60);
    EXPECT_LT(buildings(), atFirst) << "but not for ever";
}

TEST(WholeMatchTests, ACommanderRebuildsABridgeWhenNoneIsLeft) {
    const MatchSetup setup = GeneratedMatch("river", 3);
    MatchSession match(setup);
    match.Start();
    Play(match, 1);
    BridgeRules& bridges = match.Rules().Bridges;
    for (const BridgeSnapshot& bridge : bridges.Snapshot()) {
        bridges.Find(bridge.Center, 0)->TakeHit(bridge.HitPoints);
    }
    Play(match, 30);
    ASSERT_TRUE(match.Referee().Result()) << "the enemy can't be reached";
    EXPECT_EQ(match.Referee().Result()->WinnerTeam, 2);
}

/// On the small map, with a computer player who plays.
class AttackedBaseTests : public ::testing::Test, protected HostedMatch {
protected:
    AttackedBaseTests() : HostedMatch(AgainstComputer()) {
        Match.Start();
        Yard = FindYard();
        // The computer overruns whoever has no guard.
        for (int i = 0; i < 8; ++i) {
            Add(Human, "HeavyTank", 60 + 12 * i, 90);
        }
    }

    EntityKey Yard{};

private:
    EntityKey FindYard() const {
        const auto buildings = Match.Rules().Buildings.SnapshotBuildings();
        return std::ranges::find_if(buildings,
                                    [](const BuildingSnapshot& building) {
                                        return building.Owner == Computer &&
                                               building.DefinitionId == "ConstructionYard";
                                    })
            ->Key;
    }

    static MatchSetup AgainstComputer() {
        MatchSetup setup = SmallMatch();
        setup.Options.AiFactory = ComputerCommanders();
        return setup;
    }
};

TEST_F(AttackedBaseTests, TanksThatDriveAtTheYardRunOverFewSoldiers) {
    std::vector<EntityKey> soldiers;
    std::vector<std::int64_t> tanks;
    for (int i = 0; i < 12; ++i) {
        soldiers.push_back(Add(Computer, "RocketSoldier", 385 + 3 * (i % 4), 385 + 3 * (i / 4)));
        tanks.push_back(Add(Human, "MediumTank", 100 + 12 * (i % 4), 100 + 12 * (i / 4)).Id);
    }
    Order(CommandKind::Move, Payload::UnitsAt{tanks, Entity(Yard).Position});
    Play(28);
    const auto alive = std::ranges::count_if(soldiers, [&](const EntityKey& soldier) { return Exists(soldier); });
    EXPECT_GE(alive, 4) << "whoever goes to meet them is crushed";
}

TEST_F(AttackedBaseTests, AStrikeOnTheGuardDoesNotOpenTheBaseToAFewTanks) {
    Play(190);
    std::vector<std::int64_t> tanks;
    for (int i = 0; i < 4; ++i) {
        tanks.push_back(Add(Human, "MediumTank", 290 + 10 * i, 310).Id);
    }
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{tanks, Yard});
    Play(4);
    // Where it hits most soldiers.
    const GameDefinition& game = GameDefinition::Default;
    const auto entities = Match.Rules().State().SnapshotEntities();
    const auto hits = [&](const EntityState& middle) {
        return std::ranges::count_if(*entities, [&](const EntityState& unit) {
            return unit.Owner == Computer && unit.Key.Kind == EntityKind::Unit &&
                   GroundDistance(unit.Position, middle.Position) < game.IonRadius;
        });
    };
    Match.Rules().Combat.ApplyAreaDamage(Human, std::ranges::max(*entities, {}, hits).Position, game.IonRadius,
                                         game.IonDamage, DamageCause::IonStrike);
    Play(60);
    EXPECT_TRUE(Exists(Yard));
}

TEST_F(AttackedBaseTests, ACrowdOnFootFallsAtTheYard) {
    Play(100);
    std::vector<EntityKey> crowd;
    std::vector<std::int64_t> ids;
    for (int i = 0; i < 30; ++i) {
        crowd.push_back(Add(Human, "Grenadier", 260 - 6 * (i / 5), 240 + 4 * (i % 5)));
        ids.push_back(crowd.back().Id);
    }
    Order(CommandKind::AttackMove, Payload::UnitsAt{ids, {424, 0, 424}});
    Play(70);
    EXPECT_TRUE(std::ranges::none_of(crowd, [&](const EntityKey& unit) { return Exists(unit); }));
    EXPECT_TRUE(Exists(Yard));
}

}  // namespace
}  // namespace Ordovan::Hosting
