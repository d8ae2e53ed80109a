#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Hosting/HostedMatch.h"
#include "Hosting/MatchSession.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

class MatchSessionTests : public ::testing::Test, protected HostedMatch {
protected:
    std::vector<std::string> Buildings(std::int64_t owner) {
        std::vector<std::string> names;
        for (const BuildingSnapshot& building : Match.Rules().Buildings.SnapshotBuildings()) {
            if (building.Owner == owner) {
                names.push_back(building.DefinitionId.ToString());
            }
        }
        return names;
    }
};

TEST_F(MatchSessionTests, EverybodyStartsWithABaseAndAHarvester) {
    for (const std::int64_t owner : {Human, Computer}) {
        EXPECT_EQ(Buildings(owner), (std::vector<std::string>{"ConstructionYard", "PowerPlant", "Refinery"}));
    }
    EXPECT_EQ(Match.Rules().State().EntityCount(), 8u);
    ASSERT_TRUE(Match.Start());
    EXPECT_FALSE(Match.Start());

    Play(60);
    EXPECT_FALSE(Match.Referee().Result());
    EXPECT_NEAR(Match.Referee().ElapsedSeconds(), 60, 0.2);
}

TEST_F(MatchSessionTests, WithoutRoomForABaseThereIsNoMatch) {
    MatchSetup setup = SmallMatch();
    MapBlueprintParts parts = SmallBattlefield();
    parts.Obstacles.push_back({ObstacleKind::Rock, "", 150, 150, 300, 300, 1, 0, true});
    setup.Blueprint = std::make_shared<const MapBlueprint>(std::move(parts));
    EXPECT_THROW(MatchSession{setup}, InvalidOperationError);
}

TEST_F(MatchSessionTests, TheLastTeamWithABaseWins) {
    Match.Start();
    Play(2);
    EXPECT_FALSE(Match.Referee().Result());
    TakeBase(Human);
    Play(2);
    ASSERT_TRUE(Match.Referee().Result());
    EXPECT_EQ(Match.Referee().Result()->WinnerTeam, 2);
    EXPECT_EQ(Match.Referee().Result()->Reason, "bases");
    EXPECT_EQ(Match.Referee().VerdictFor(1)->Outcome, MatchOutcome::Defeat);
    EXPECT_EQ(Match.Referee().VerdictFor(2)->Outcome, MatchOutcome::Victory);
    EXPECT_EQ(Match.Rules().State().Phase(), MatchPhase::Ended);

    // Decided is decided, and the clock of the result stands.
    const double elapsed = Match.Referee().ElapsedSeconds();
    TakeBase(Computer);
    Play(3);
    EXPECT_EQ(Match.Referee().Result()->WinnerTeam, 2);
    EXPECT_EQ(Match.Referee().ElapsedSeconds(), elapsed);
}

TEST_F(MatchSessionTests, WhenAllBasesFallAtOnceNobodyWins) {
    Match.Start();
    TakeBase(Human);
    TakeBase(Computer);
    Play(2);
    ASSERT_TRUE(Match.Referee().Result());
    EXPECT_EQ(Match.Referee().Result()->WinnerTeam, 0);
    EXPECT_EQ(Match.Referee().VerdictFor(1)->Outcome, MatchOutcome::Draw);
}

TEST(MatchRefereeTests, AtTheDeadlineOnlyConstructionYardsCount) {
    MatchSetup setup = SmallMatch();
    setup.Options.DeadlineSeconds = 10;
    for (const bool isHiding : {false, true}) {
        HostedMatch hosted(setup);
        hosted.Match.Start();
        if (isHiding) {
            hosted.Add(HostedMatch::Human, "MCV", 100, 300);
            hosted.TakeBase(HostedMatch::Human);
        }
        hosted.Play(9);
        EXPECT_FALSE(hosted.Match.Referee().Result());
        hosted.Play(2);
        ASSERT_TRUE(hosted.Match.Referee().Result());
        EXPECT_EQ(hosted.Match.Referee().Result()->Reason, isHiding ? "bases" : "timeout");
        EXPECT_EQ(hosted.Match.Referee().Result()->WinnerTeam, isHiding ? 2 : 0);
    }
}

TEST(MatchRefereeTests, WhoeverStillStandsWinsByForfeit) {
    MatchSetup setup = SmallMatch();
    MapBlueprintParts parts = SmallBattlefield();
    parts.BaseSites.push_back({3, TestGrid::At(53, 10), 0});
    setup.Blueprint = std::make_shared<const MapBlueprint>(std::move(parts));
    setup.Roster.emplace_back(2002, 3, ActorNamespace::Ai);
    HostedMatch hosted(setup);

    EXPECT_FALSE(hosted.Match.Referee().Forfeit(3)) << "in the lobby";
    hosted.Match.Start();
    hosted.TakeBase(HostedMatch::Human);
    ASSERT_TRUE(hosted.Match.Referee().Forfeit(3));
    EXPECT_EQ(hosted.Match.Referee().Result()->WinnerTeam, 2);
    EXPECT_EQ(hosted.Match.Referee().Result()->Reason, "abandon");
    EXPECT_FALSE(hosted.Match.Referee().Forfeit(2));
}

TEST(MatchRefereeTests, SandboxesAreNeitherWonNorLost) {
    HostedMatch hosted(SmallMatch(MatchKind::Sandbox));
    hosted.Match.Start();
    hosted.TakeBase(HostedMatch::Computer);
    hosted.Play(3);
    EXPECT_FALSE(hosted.Match.Referee().Result());
    EXPECT_FALSE(hosted.Match.Referee().Forfeit(1));
}

TEST(MatchSetupTests, EachThingDrawnByLotHasItsOwnSeed) {
    MatchSetup setup = SmallMatch();
    setup.Options.Seed = 7;
    EXPECT_EQ(setup.SeedOf(Salt("CRAT")), 2945738083u);
    EXPECT_EQ(setup.SeedOf(Salt("IONS")), 3622231060u);
    EXPECT_EQ(setup.SeedOf(Salt("OILD")), 857630035u);
    EXPECT_EQ(setup.SeedOf(7), 7u) << "a stream needs a seed other than 0";
}

}  // namespace
}  // namespace Ordovan::Hosting
