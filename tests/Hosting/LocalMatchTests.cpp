#include <algorithm>
#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Hosting/HostedMatch.h"
#include "Hosting/LocalMatch.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

class LocalMatchTests : public ::testing::Test {
protected:
    void Play(double seconds) {
        for (double played = 0; played < seconds; played += 0.1) {
            Match.Advance(0.1);
        }
    }
    CommandResult Place(std::string type, int x, int z) {
        return Match.Submit(CommandKind::PlaceBuilding, Payload::Placement{std::move(type), x, z});
    }

    LocalMatch Match{SmallMatch()};
    std::vector<CommandAnswer> Answers;
    Subscription Listening =
        Match.Answered.Subscribe([this](const CommandAnswer& answer) { Answers.push_back(answer); });
};

TEST_F(LocalMatchTests, ThePlayerIsToldWhatBecameOfEachOrder) {
    EXPECT_EQ(Place("Barracks", 10, 20).Status, CommandStatus::Queued);
    EXPECT_EQ(Place("NuclearSilo", 16, 16).Status, CommandStatus::Queued);
    EXPECT_EQ(Place("Sofa", 16, 16).Status, CommandStatus::Malformed) << "refused at the door";
    EXPECT_TRUE(Answers.empty());
    Play(0.1);
    ASSERT_EQ(Answers.size(), 3u);
    const auto became = [&](const std::string& type) {
        const auto answer = std::ranges::find(
            Answers, type, [](const auto& each) { return std::get<Payload::Placement>(each.Payload).BuildingType; });
        return std::pair(answer->Result.Status, answer->Result.Reason);
    };
    EXPECT_EQ(became("Barracks"), std::pair(CommandStatus::Accepted, SafeRefusal::None));
    EXPECT_EQ(became("NuclearSilo"), std::pair(CommandStatus::Refused, SafeRefusal::MissingPrerequisites));
    EXPECT_EQ(became("Sofa"), std::pair(CommandStatus::Malformed, SafeRefusal::None));
    EXPECT_EQ(Match.Picture()->Buildings->size(), 4u);
}

TEST_F(LocalMatchTests, WhoeverHearsAnAnswerMayGiveTheNextOrder) {
    const Subscription persisting = Match.Answered.Subscribe([this](const CommandAnswer&) { Place("Sofa", 1, 1); });
    Place("Sofa", 1, 1);
    Play(0.3);
    EXPECT_EQ(Answers.size(), 3u);
}

TEST_F(LocalMatchTests, WhatDoesNotChangeStaysTheSameObject) {
    Play(0.1);
    const auto before = Match.Picture();
    EXPECT_EQ(Match.Picture(), before);
    EXPECT_EQ(before->Player, (PlayerSeat{HostedMatch::Human, 1, Faction::Vanguard}));
    Play(0.1);
    const auto after = Match.Picture();
    EXPECT_NE(after, before);
    EXPECT_EQ(after->Buildings, before->Buildings);
    EXPECT_EQ(after->Queues, before->Queues);
    EXPECT_EQ(after->Queues->size(), 3u);
    Place("Barracks", 10, 20);
    Play(0.1);
    EXPECT_NE(Match.Picture()->Buildings, before->Buildings);
    EXPECT_EQ(before->Buildings->size(), 3u);

    const auto paused = Match.Picture();
    Match.Advance(0);
    EXPECT_EQ(Match.Picture(), paused);
    Match.Submit(CommandKind::SellBuilding, Payload::Entity{paused->Buildings->back().Key});
    Match.Advance(0);
    EXPECT_EQ(Match.Picture()->Buildings->size(), 3u) << "orders count at once";
}

TEST_F(LocalMatchTests, InAPauseNobodyRunsOutOfOrders) {
    const auto admitted = [&](double frame) {
        int count = 0;
        for (int i = 0; i < 40; ++i) {
            count += Place("Wall", 4 + i, 30).Status == CommandStatus::Queued ? 1 : 0;
            Match.Advance(frame);
        }
        return count;
    };
    EXPECT_EQ(admitted(0), 40);
    EXPECT_LT(admitted(0.001), 20) << "as ever while the match goes on";
}

TEST_F(LocalMatchTests, WhatIsSoldInAPauseGivesNeitherPowerNorRoomAnyMore) {
    Play(1.5);
    const auto before = Match.Picture();
    ASSERT_GT(before->Economy.EnergyProduced, 0);
    for (const BuildingSnapshot& building : *before->Buildings) {
        Match.Submit(CommandKind::SellBuilding, Payload::Entity{building.Key});
    }
    Match.Advance(0);
    EXPECT_EQ(Match.Picture()->Economy.EnergyProduced, 0);
    EXPECT_LT(Match.Picture()->Economy.MaxStorage, before->Economy.MaxStorage);
}

TEST_F(LocalMatchTests, LongFramesAreCut) {
    Match.Advance(5);
    EXPECT_EQ(Match.Picture()->ElapsedSeconds, 0.2);
}

TEST_F(LocalMatchTests, AFinishedMatchEarnsExperience) {
    EXPECT_FALSE(Match.TryCreateAwardResult(20000));
    Play(3);
    Match.Forfeit();
    const auto award = Match.TryCreateAwardResult(20000);
    ASSERT_TRUE(award);
    EXPECT_EQ(award->MatchKey, "local:" + Match.Rules().Stamp().MatchUid.ToString());
    EXPECT_EQ(award->Outcome, LocalAwardOutcome::Forfeit);
    EXPECT_TRUE(award->Ended);
    EXPECT_FALSE(award->Acted);
    EXPECT_NEAR(award->ElapsedSeconds, 3, 0.2);
    EXPECT_EQ(award->UtcDay, 20000);
}

TEST_F(LocalMatchTests, MapPlayersAndOptionsMustGoTogether) {
    const auto message = [&](MapBlueprintParts parts, std::vector<RosterEntry> roster, MatchOptions options = {},
                             std::int64_t human = 0) -> std::string {
        try {
            LocalMatch({.Blueprint = std::make_shared<const MapBlueprint>(std::move(parts)),
                        .Roster = std::move(roster),
                        .HumanOwner = human,
                        .Options = std::move(options)});
        } catch (const ArgumentError& error) {
            return error.what();
        }
        return "";
    };
    const std::vector<RosterEntry> twoHumans{{1, 1, ActorNamespace::Human}, {2, 2, ActorNamespace::Human}};
    EXPECT_EQ(message(SmallBattlefield(), twoHumans), "Ambiguous local human; set HumanOwner.");
    EXPECT_EQ(message(SmallBattlefield(), twoHumans, {}, 2), "");
    EXPECT_EQ(message(SmallBattlefield(), twoHumans, {}, 3), "A participating local human is required.");
    EXPECT_EQ(message(SmallBattlefield(), {{1, 5, ActorNamespace::Human}}),
              "Every participating team needs a blueprint base site.");

    MapBlueprintParts old = SmallBattlefield();
    old.RulesRevision = "1.0.0";
    EXPECT_EQ(message(old, SmallMatch().Roster), "Blueprint rules revision is incompatible with pinned definitions.");

    MatchOptions options;
    options.AiDifficulty = std::string(33, 'x');
    EXPECT_EQ(message(SmallBattlefield(), SmallMatch().Roster, options), "Bounded AI difficulty required.");
    options = {};
    options.MaxFrameSeconds = 1.0000001;
    EXPECT_THROW(options.Check(), ArgumentRangeError);
    options.MaxFrameSeconds = 1;
    EXPECT_NO_THROW(options.Check());
}

TEST_F(LocalMatchTests, ThePlayerSteersAUnitAndUsesItsAbility) {
    Play(1);
    const EntityKey unit = Match.Picture()->Harvesters->at(0).Key;
    const double heading = Match.Rules().State().TryGetEntity(unit)->HeadingRadians;
    std::vector<PossessionRefusal> refusals;
    const Subscription listening =
        Match.SteeringRefused.Subscribe([&](PossessionRefusal refusal) { refusals.push_back(refusal); });
    Match.UseSteeredAbility();
    Match.Steer({.Unit = unit, .Seq = 1});
    Match.BeginSteering({unit.MatchUid, EntityKind::Unit, 9999});
    Match.BeginSteering(unit);
    Match.Steer({.Unit = unit, .Seq = 1, .MoveX = 1});
    Play(0.1);
    EXPECT_EQ(refusals, std::vector{PossessionRefusal::NotOwned});
    ASSERT_TRUE(Match.Picture()->Steered);
    EXPECT_EQ(Match.Picture()->Steered->Unit, unit);
    EXPECT_TRUE(Match.Picture()->Steered->Turret);
    EXPECT_EQ(Match.Picture()->Steered->Special->CooldownSeconds, 0);

    Match.UseSteeredAbility();
    Play(1);
    const auto ability = Match.Picture()->Steered->Special;
    EXPECT_EQ(ability->Id, "TurboEscape");
    EXPECT_GT(ability->ActiveSeconds, 3);
    EXPECT_GT(ability->CooldownSeconds, 40);
    EXPECT_NE(Match.Rules().State().TryGetEntity(unit)->HeadingRadians, heading);

    Match.EndSteering();
    Play(0.1);
    EXPECT_FALSE(Match.Picture()->Steered);
}

}  // namespace
}  // namespace Ordovan::Hosting
