/*
 * Drives a LocalMatchHost from the outside, as an application would. Commands enter through the
 * ingress, which merely queues them; the next Advance decides them, and the outcome is read from
 * the feedback, the human's own view or the state. Restarting replaces the match, so stamps and
 * actors taken earlier no longer serve. Several tests build a second host of their own where they
 * need another kind of match, a computer player that interferes, or arguments that must be
 * refused.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <limits>

#include "Base/Errors.h"
#include "Hosting/HostedMatch.h"
#include "Hosting/LocalMatchHost.h"

namespace Ordovan::Hosting {
namespace {

// The host is built but left in the lobby, so a test that plays has to call Start itself.
class LocalMatchHostTests : public ::testing::Test {
protected:
    // Steps of 0.1 stay below the 0.2 seconds to which the host cuts a frame, so no time is lost.
    // The reports are dropped here; tests that care about them call Advance directly.
    void Play(double seconds) {
        for (double played = 0; played < seconds; played += 0.1) {
            Host.Advance(0.1);
        }
    }
    // Returns the ingress's answer, which says no more than that the command was queued. Whether
    // it is accepted shows in the feedback after a step.
    CommandResult Place(std::string type, int x, int z) {
        return Host.Ingress().Submit(CommandKind::PlaceBuilding, CommandPayload::Placement(std::move(type), x, z));
    }

    // Declared before Host, whose initialiser reads it. The map and the roster are passed on, but
    // the setup's options are not.
    MatchSetup Setup = SmallMatch();
    LocalMatchHost Host{Setup.Blueprint, Setup.Roster};
};

TEST_F(LocalMatchHostTests, TheHumanBuildsAndIsToldOfIt) {
    EXPECT_EQ(Host.Own().CheckPlacement("Barracks", {10, 20}), SafeRefusal::InvalidPlacement) << "in the lobby";
    Host.Start();
    EXPECT_EQ(Place("Barracks", 10, 20).Status, CommandStatus::Queued);
    // The silo is queued just like the barracks, although its prerequisites are missing, because
    // the rules are consulted when the step runs.
    EXPECT_EQ(Place("NuclearSilo", 16, 16).Status, CommandStatus::Queued);
    EXPECT_FALSE(Host.Feedback().HasActed());
    Play(0.1);

    const auto accepted = Host.Feedback().TryPollAcceptedCommand();
    ASSERT_TRUE(accepted);
    EXPECT_EQ(accepted->Payload.Definition, "Barracks");
    EXPECT_EQ(accepted->Stamp, Host.Stamp());
    EXPECT_EQ(Host.Feedback().TryPollRefusal(),
              (HostRefusal{SafeRefusal::MissingPrerequisites, CommandKind::PlaceBuilding}));
    // Polling takes an entry out, so after one acceptance and one refusal both queues are empty.
    EXPECT_FALSE(Host.Feedback().TryPollAcceptedCommand());
    EXPECT_FALSE(Host.Feedback().TryPollRefusal());
    EXPECT_TRUE(Host.Feedback().HasActed());
    // Three buildings stand at the start, as the restart test also finds, and the barracks is the
    // fourth.
    EXPECT_EQ(Host.Own().GetOwnBuildings().size(), 4u);
}

TEST_F(LocalMatchHostTests, OthersCannotSpeakForTheHuman) {
    Host.Start();
    // Stamp, sequence and placement are all in order, so the missing actor is the sole reason for
    // the refusal.
    const CommandRequest request{Host.Stamp().MatchUid, Host.Stamp().Epoch, 1, CommandKind::PlaceBuilding,
                                 CommandPayload::Placement("Barracks", 10, 20)};
    EXPECT_EQ(Host.Ingress().Submit(nullptr, request).Status, CommandStatus::Unauthorized);
}

TEST_F(LocalMatchHostTests, LongFramesAreCutAndImpossibleOnesRefused) {
    Host.Start();
    // The report gives both the 5 seconds asked for and the 0.2 played. The two refused frames
    // after it add nothing, so the server time is still 0.2.
    EXPECT_EQ(Host.Advance(5), (AdvanceReport{FrameStatus::Advanced, 5, 0.2}));
    EXPECT_EQ(Host.Advance(-0.1).Status, FrameStatus::InvalidElapsedTime);
    EXPECT_EQ(Host.Advance(std::numeric_limits<double>::infinity()).Status, FrameStatus::InvalidElapsedTime);
    EXPECT_EQ(Host.ServerTime(), 0.2);
}

TEST_F(LocalMatchHostTests, ARestartIsAnotherMatchThatTheIngressFollowsTo) {
    Host.Start();
    Place("Barracks", 10, 20);
    Play(1);
    const MatchStamp before = Host.Stamp();
    // Kept from before the restart to show that the old handle is worthless afterwards.
    const ActorHandle actor = Host.Ingress().Actor();
    int rebound = 0;
    const Subscription listening = Host.Rebound.Subscribe([&] {
        ++rebound;
        // Listeners are called when the new match is already in place, so they read the new stamp.
        // One that throws does not undo the restart, which still returns true and leaves the match
        // running.
        EXPECT_NE(Host.Stamp(), before);
        throw std::runtime_error("a listener that fails");
    });

    ASSERT_TRUE(Host.Restart());
    EXPECT_EQ(rebound, 1);
    EXPECT_EQ(Host.Generation(), 2);
    EXPECT_EQ(Host.Phase(), MatchPhase::Running);
    EXPECT_EQ(Host.Own().GetOwnBuildings().size(), 3u);
    // The ingress has moved to the new match by itself, so the caller need not fetch it again.
    EXPECT_EQ(Place("Barracks", 10, 20).Status, CommandStatus::Queued);
    const CommandRequest late{before.MatchUid, before.Epoch, 9, CommandKind::PlaceBuilding,
                              CommandPayload::Placement("Barracks", 10, 20)};
    // The same late request is sent twice. The old actor is Unauthorized, while the new one gets
    // as far as StaleMatch, so the actor is checked before the stamp.
    EXPECT_EQ(Host.Ingress().Submit(actor, late).Status, CommandStatus::Unauthorized);
    EXPECT_EQ(Host.Ingress().Submit(Host.Ingress().Actor(), late).Status, CommandStatus::StaleMatch);

    Host.Retire();
    EXPECT_FALSE(Host.Restart());
}

/// Does something to its host in the middle of an advance.
class Meddler final : public IHostAiDriver {
public:
    explicit Meddler(std::function<void()> meddle) : meddle_(std::move(meddle)) {}
    // Runs inside the host's Advance, which is what lets the test call the host while it is busy.
    void Tick(double, double) override { meddle_(); }

private:
    std::function<void()> meddle_;
};

TEST_F(LocalMatchHostTests, WhatIsAskedDuringAnAdvanceWaitsUntilItIsDone) {
    // The driver holds this by reference and calls whatever is assigned at the moment, so the test
    // can change the meddling between steps. It is declared before the host in order to outlive
    // it, and it must be assigned before it is called, as an empty std::function throws.
    std::function<void()> meddle;
    LocalMatchOptions options;
    options.AiFactory = [&](const HostAiContext&) { return std::make_unique<Meddler>([&] { meddle(); }); };
    LocalMatchHost host(Setup.Blueprint, Setup.Roster, MatchKind::Normal, options);
    host.Start();
    // Plays up to 30 steps, or 3 seconds. Each step must report Advanced, even the one in which
    // the driver meddles.
    const auto playUntil = [&](auto&& done) {
        for (int i = 0; i < 30 && !done(); ++i) {
            EXPECT_EQ(host.Advance(0.1).Status, FrameStatus::Advanced);
        }
        return done();
    };

    meddle = [&] {
        EXPECT_EQ(host.Advance(0.1).Status, FrameStatus::Reentrant);
        EXPECT_FALSE(host.Forfeit());
        // Restart says yes at once but is carried out after the advance, so the generation is
        // still 1 here and becomes 2 outside.
        EXPECT_TRUE(host.Restart());
        EXPECT_EQ(host.Generation(), 1);
        // Lets the restart be asked for just once. It has to stay the last statement, because the
        // assignment destroys the lambda that is still running, captures included.
        meddle = [] {};
    };
    EXPECT_TRUE(playUntil([&] { return host.Generation() == 2; }));

    meddle = [&] {
        // Retiring blocks a restart immediately, but the phase stays Running until the advance is
        // over and then falls back to Lobby.
        host.Retire();
        EXPECT_FALSE(host.Restart());
        EXPECT_EQ(host.Phase(), MatchPhase::Running);
    };
    EXPECT_TRUE(playUntil([&] { return host.Phase() == MatchPhase::Lobby; }));
}

TEST_F(LocalMatchHostTests, AFinishedMatchEarnsExperience) {
    Host.Start();
    // A match that is still running gives no award.
    EXPECT_FALSE(Host.TryCreateAwardResult(20000));
    Play(3);
    ASSERT_TRUE(Host.Forfeit());
    const auto award = Host.TryCreateAwardResult(20000);
    ASSERT_TRUE(award);
    EXPECT_EQ(award->MatchKey, "local:" + Host.Stamp().MatchUid.ToString());
    EXPECT_EQ(award->Outcome, LocalAwardOutcome::Forfeit);
    EXPECT_TRUE(award->Ended);
    // Giving up does not count as acting; no command was accepted in this match.
    EXPECT_FALSE(award->Acted);
    // The tolerance leaves room for a step of 0.1 more or less, since Play adds up fractions that
    // are not exact.
    EXPECT_NEAR(award->ElapsedSeconds, 3, 0.2);
    EXPECT_EQ(award->UtcDay, 20000);
}

TEST_F(LocalMatchHostTests, ASandboxStartsAnewEveryThreeSecondsAtMost) {
    // The fixture's host runs a normal match, which cannot be reset this way.
    EXPECT_FALSE(Host.TrySandboxReset());
    LocalMatchHost sandbox(Setup.Blueprint, Setup.Roster, MatchKind::Sandbox);
    EXPECT_TRUE(sandbox.TrySandboxReset());
    EXPECT_FALSE(sandbox.TrySandboxReset());
    // Sixteen steps of 0.2 make 3.2 seconds, just past the wait of three. The refused reset leaves
    // no trace: two successful ones bring the generation from 1 to 3.
    for (int i = 0; i < 16; ++i) {
        sandbox.Advance(0.2);
    }
    EXPECT_TRUE(sandbox.TrySandboxReset());
    EXPECT_EQ(sandbox.Generation(), 3);
}

TEST_F(LocalMatchHostTests, MapPlayersAndOptionsMustGoTogether) {
    // Builds a host, lets it go and returns the text of the error, or an empty string if the
    // arguments were accepted. Exceptions other than ArgumentError pass through and fail the test.
    const auto message = [&](MapBlueprintParts parts, std::vector<RosterEntry> roster,
                             LocalMatchOptions options = {}) -> std::string {
        try {
            LocalMatchHost(std::make_shared<const MapBlueprint>(std::move(parts)), std::move(roster), MatchKind::Normal,
                           std::move(options));
        } catch (const ArgumentError& error) {
            return error.what();
        }
        return "";
    };
    const std::vector<RosterEntry> twoHumans{{1, 1, ActorNamespace::Human}, {2, 2, ActorNamespace::Human}};
    EXPECT_EQ(message(SmallBattlefield(), twoHumans), "Ambiguous local human; set LocalHumanOwner.");
    LocalMatchOptions options;
    options.LocalHumanOwner = 2;
    EXPECT_EQ(message(SmallBattlefield(), twoHumans, options), "");
    options.LocalHumanOwner = 3;
    EXPECT_EQ(message(SmallBattlefield(), twoHumans, options), "A participating local human is required.");
    // The small map has base sites for teams 1 and 2, so team 5 has nowhere to start.
    EXPECT_EQ(message(SmallBattlefield(), {{1, 5, ActorNamespace::Human}}),
              "Every participating team needs a blueprint base site.");

    MapBlueprintParts old = SmallBattlefield();
    old.RulesRevision = "1.0.0";
    EXPECT_EQ(message(old, Setup.Roster), "Blueprint rules revision is incompatible with pinned definitions.");

    // Cleared because the owner 3 set above would otherwise remain and could be refused first.
    options = {};
    options.AiDifficulty = std::string(33, 'x');
    EXPECT_EQ(message(SmallBattlefield(), Setup.Roster, options), "Bounded AI difficulty required.");
    options = {};
    // The limit of one second is inclusive: a hair above it throws, and exactly 1 passes.
    options.MaxFrameSeconds = 1.0000001;
    EXPECT_THROW(options.Check(), ArgumentRangeError);
    options.MaxFrameSeconds = 1;
    EXPECT_NO_THROW(options.Check());
}

TEST_F(LocalMatchHostTests, TheHumanSteersAUnitAndUsesItsAbility) {
    Host.Start();
    Play(1);
    const auto entities = Host.State().SnapshotEntities();
    const auto harvester = std::ranges::find_if(*entities, [&](const EntityState& entity) {
        return entity.Owner == Host.HumanOwner() && entity.DefinitionId == "Harvester";
    });
    ASSERT_NE(harvester, entities->end());
    // A reference into the snapshot, which entities keeps alive. The snapshot does not follow the
    // match, so the heading compared below is the one from before the steering.
    const EntityKey& unit = harvester->Key;
    EXPECT_FALSE(Host.TryUsePossessedAbility());
    // Input for a unit that is not possessed is refused and does not use up its number: Seq 1 is
    // accepted once possession has begun.
    EXPECT_FALSE(Host.SubmitPossessionInput({.Unit = unit, .Seq = 1}));
    ASSERT_EQ(Host.TryBeginPossession(unit), PossessionRefusal::None);
    EXPECT_TRUE(Host.SubmitPossessionInput({.Unit = unit, .Seq = 1, .MoveX = 1}));
    EXPECT_TRUE(Host.TryGetPossessedTurret());

    EXPECT_EQ(Host.TryGetPossessedAbility()->CooldownSeconds, 0);
    EXPECT_TRUE(Host.TryUsePossessedAbility());
    // The ability takes effect as the match advances. A second later more than 3 seconds of it and
    // more than 40 of the cooldown must remain, so both are counting.
    Play(1);
    const auto ability = Host.TryGetPossessedAbility();
    EXPECT_EQ(ability->Kind, UnitAbilityKind::TurboEscape);
    EXPECT_GT(ability->ActiveSeconds, 3);
    EXPECT_GT(ability->CooldownSeconds, 40);
    EXPECT_NE(Host.State().TryGetEntity(unit)->HeadingRadians, harvester->HeadingRadians);

    // Returns the unit that was let go. After that there is no possessed ability to ask about.
    EXPECT_EQ(Host.TryEndPossession(), unit);
    EXPECT_FALSE(Host.IsPossessed(unit));
    EXPECT_FALSE(Host.TryGetPossessedAbility());
}

}  // namespace
}  // namespace Ordovan::Hosting
