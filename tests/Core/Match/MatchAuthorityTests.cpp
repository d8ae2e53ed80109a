/*
 * Drives match authorities through lobby, running and ended phases, to pin down what they refuse
 * and what a change of phase leaves behind. The fixture hands over a running match, so tests that
 * need the lobby restart it first. Time stands still until a test sets the clock, and planned work
 * waits until a drain finds it due. Several tests check a refusal twice: by its result, and by the
 * state that must stay as it was.
 */
#include <gtest/gtest.h>
#include <limits>

#include "Base/Errors.h"
#include "Base/Log.h"
#include "Core/Match/MatchBinding.h"
#include "Core/MatchFixture.h"

namespace Ordovan::Core {
namespace {

constexpr double NaN = std::numeric_limits<double>::quiet_NaN();
constexpr double Infinity = std::numeric_limits<double>::infinity();

class MatchAuthorityTests : public ::testing::Test, protected MatchFixture {};

// Turns the outcome into text, so that one comparison covers both success and the exact reason of
// a refusal. Exceptions not derived from Error pass through and fail the test.
std::string MessageOf(const std::function<void()>& work) {
    try {
        work();
    } catch (const Error& error) {
        return error.what();
    }
    return "no error";
}

TEST_F(MatchAuthorityTests, RefusesAnImpossibleMatch) {
    const std::vector<RosterEntry> two{{1, 1, ActorNamespace::Human}, {2, 2, ActorNamespace::Ai}};
    const MatchSettings good{.Kind = MatchKind::Normal, .ContentRevision = "3", .RulesRevision = "1.1.0"};
    // Takes roster and settings by value, so each call moves from its own copies and leaves the
    // shared two and good intact for the next.
    const auto create = [&](std::vector<RosterEntry> roster, MatchSettings settings) {
        return MessageOf([&] { MatchAuthority(Clock, std::move(roster), std::move(settings)); });
    };
    EXPECT_EQ(create(two, good), "no error");
    EXPECT_EQ(create({}, good), "Clock and bounded roster required.");
    // These 65 entries are also copies of one another, so the message shows that the size is
    // checked before the entries.
    EXPECT_EQ(create(std::vector(65, two[0]), good), "Clock and bounded roster required.");
    // Owner 1 stands in the roster twice, which is refused although each entry is sound by itself.
    EXPECT_EQ(create({two[0], two[1], two[0]}, good), "Invalid roster.");

    // Starts from the good settings each time, so a refusal can come only from the one change made
    // here.
    const auto altered = [&](auto change) {
        MatchSettings settings = good;
        change(settings);
        return create(two, settings);
    };
    const char* invalid = "Invalid effective match configuration.";
    EXPECT_EQ(altered([](MatchSettings& s) { s.RulesRevision.clear(); }), invalid);
    EXPECT_EQ(altered([](MatchSettings& s) { s.ContentRevision = std::string(129, 'a'); }), invalid);
    // NaN has a place of its own in the list: it compares false with every number, so a check that
    // merely rejects what is too small or too large would let it in. The last value is positive
    // and finite, yet too small.
    for (const double bad : {0.0, -8.0, 769.0, NaN, Infinity, 1e-9}) {
        EXPECT_EQ(altered([&](MatchSettings& s) { s.GridSize = bad; }), invalid) << bad;
    }
    for (const double bad : {0.0, 7.9, 1'000'001.0, NaN, Infinity}) {
        EXPECT_EQ(altered([&](MatchSettings& s) { s.MapHeight = bad; }), invalid) << bad;
    }
}

TEST_F(MatchAuthorityTests, RefusesImpossiblePlayers) {
    // Gives the name of the argument that was refused, or an empty string if the entry was
    // accepted.
    const auto parameter = [](std::int64_t owner, int team, bool participating, int faction) -> std::string {
        try {
            RosterEntry(owner, team, ActorNamespace::Human, participating, static_cast<Faction>(faction));
        } catch (const ArgumentRangeError& error) {
            return error.Parameter();
        }
        return "";
    };
    EXPECT_EQ(parameter(-5, 64, true, 1), "");
    // Team 0 is allowed to those who do not take part; the next case differs only in that flag and
    // is refused.
    EXPECT_EQ(parameter(1, 0, false, 0), "");
    EXPECT_EQ(parameter(1, 0, true, 0), "owner");
    EXPECT_EQ(parameter(1, 65, true, 0), "owner");
    EXPECT_EQ(parameter(0, 1, true, 0), "owner");
    EXPECT_EQ(parameter(MaxExactInteger + 1, 1, true, 0), "owner");
    // Owner 0 is wrong here as well, as shown above, but the faction is reported, so it is checked
    // first.
    EXPECT_EQ(parameter(0, 1, true, 2), "faction");
}

TEST_F(MatchAuthorityTests, OnlyTheNewestSessionOfAPlayerCounts) {
    // A second handle for the same owner replaces the first at once. Revoking the replaced one
    // afterwards must not touch its successor.
    const ActorHandle second = Authority.IssueActor(PlayerOwner, ActorNamespace::Human);
    EXPECT_FALSE(Authority.Admitted(Player));
    Authority.RevokeActor(Player);
    EXPECT_TRUE(Authority.Admitted(second));
    EXPECT_NE(second->SessionId(), Player->SessionId());
    Authority.RevokeActor(second);
    EXPECT_FALSE(Authority.Admitted(second));
    EXPECT_FALSE(Authority.Admitted(nullptr));
    // The handle belongs to this fixture's match, so the authority of a freshly made fixture must
    // not know it, although the owners are alike.
    EXPECT_FALSE(MatchFixture().Authority.Admitted(Ally));
    // The owner is on the roster, but as a human; owner and namespace must both fit.
    EXPECT_EQ(MessageOf([&] { Authority.IssueActor(PlayerOwner, ActorNamespace::Ai); }), "Owner not admitted.");
    EXPECT_EQ(MessageOf([&] { Authority.IssueActor(99, ActorNamespace::Human); }), "Owner not admitted.");
}

TEST_F(MatchAuthorityTests, BelievesOnlyAClockThatRises) {
    Clock.Now = 5;
    EXPECT_EQ(Authority.TryNow(), 5);
    // 4.9 lies below the 5 already seen. None of these readings may be remembered: if Infinity
    // were, every later time would seem to run backwards.
    for (const double wrong : {4.9, -1.0, NaN, Infinity}) {
        Clock.Now = wrong;
        EXPECT_EQ(Authority.TryNow(), std::nullopt) << wrong;
    }
    // The clock still stands at Infinity from the loop, and without a believable time nothing can
    // be planned.
    EXPECT_FALSE(Authority.TrySchedule(100, [] {}));
    Clock.Now = 5;
    // The same time as before is accepted, so the clock may stand still but not go back.
    EXPECT_EQ(Authority.TryNow(), 5);
}

TEST_F(MatchAuthorityTests, EndsAtTheDeadlineAndThenChangesNoMore) {
    Authority.RestartToLobby();
    Clock.Now = 10;
    // The deadline 9 has already passed at time 10, and an infinite one is no deadline. Both
    // refusals leave the match in the lobby, so the later start can still succeed.
    EXPECT_FALSE(Authority.Start(9.0));
    EXPECT_FALSE(Authority.Start(Infinity));
    EXPECT_EQ(Authority.State().Phase(), MatchPhase::Lobby);
    ASSERT_TRUE(Authority.Start(20.0));
    EXPECT_FALSE(Authority.Start()) << "it runs already";

    const EntityKey tank = AddUnit(PlayerOwner, 1, 1);
    // This work is due at the very moment the match ends. The deadline goes first, so the work
    // must not run.
    ASSERT_TRUE(Authority.TrySchedule(20, [] { FAIL(); }));
    EXPECT_TRUE(Authority.CheckDeadline(19.9));
    Clock.Now = 20;
    // Nobody has called CheckDeadline for time 20; the drain itself notices that the deadline is
    // reached, ends the match and drops what was planned.
    EXPECT_EQ(Authority.DrainScheduled(1), 0);
    EXPECT_EQ(Authority.State().Phase(), MatchPhase::Ended);
    EXPECT_EQ(Authority.PendingEvents(), 0u);
    EXPECT_FALSE(Authority.RemoveEntity(tank));
    EXPECT_FALSE(Authority.TryUpdateEntity(Entity(tank)));
    EXPECT_FALSE(Authority.TryAddEntity(EntityKind::Unit, "HeavyTank", PlayerOwner, {}, 1, 1));
}

TEST_F(MatchAuthorityTests, AdmitsOnlySoundEntities) {
    // The defaults describe a sound tank, so each row names only what sets it apart. Designated
    // initializers must follow the order of these fields, which matters when one is added or
    // moved.
    struct Case {
        const char* What;
        bool Admitted;
        EntityKind Kind = EntityKind::Unit;
        const char* Definition = "HeavyTank";
        std::int64_t Owner = PlayerOwner;
        WorldPosition Position{1, 2, 3};
        double HitPoints = 50;
        double MaxHitPoints = 100;
        double Resources = 0;
    };
    // The rows come in pairs around a rule: 768 is still on the map and 768.1 is not, and a
    // resource may have no health where a unit may not.
    const Case cases[] = {
        {.What = "a tank", .Admitted = true},
        {.What = "a neutral one", .Admitted = true, .Owner = 0},
        {.What = "on the far edge, in the air", .Admitted = true, .Position = {768, 99, 768}},
        {.What = "a crystal without health",
         .Admitted = true,
         .Kind = EntityKind::Resource,
         .HitPoints = 0,
         .MaxHitPoints = 0,
         .Resources = 9},
        {.What = "no kind", .Admitted = false, .Kind = EntityKind{}},
        {.What = "unknown kind", .Admitted = false, .Kind = static_cast<EntityKind>(4)},
        {.What = "bad definition", .Admitted = false, .Definition = "1x"},
        {.What = "no definition", .Admitted = false, .Definition = ""},
        {.What = "a stranger's", .Admitted = false, .Owner = 99},
        {.What = "off the map", .Admitted = false, .Position = {0, 0, 768.1}},
        {.What = "left of the map", .Admitted = false, .Position = {-0.1, 0, 0}},
        {.What = "height unknown", .Admitted = false, .Position = {0, NaN, 0}},
        {.What = "too healthy", .Admitted = false, .HitPoints = 101},
        {.What = "negative health", .Admitted = false, .HitPoints = -1},
        {.What = "health unknown", .Admitted = false, .HitPoints = NaN},
        {.What = "a unit without health", .Admitted = false, .HitPoints = 0, .MaxHitPoints = 0},
        {.What = "immortal", .Admitted = false, .MaxHitPoints = Infinity},
        {.What = "negative cargo", .Admitted = false, .Resources = -1},
        {.What = "endless cargo", .Admitted = false, .Resources = Infinity},
    };
    for (const Case& c : cases) {
        const auto key =
            Authority.TryAddEntity(c.Kind, c.Definition, c.Owner, c.Position, c.HitPoints, c.MaxHitPoints, c.Resources);
        EXPECT_EQ(key.has_value(), c.Admitted) << c.What;
    }
}

TEST_F(MatchAuthorityTests, UpdatesOnlyToSoundRecords) {
    const EntityKey tank = AddUnit(PlayerOwner, 1, 1);
    const EntityState before = Entity(tank);
    // Changes a fresh copy of the first record each time, so a refused change does not carry over
    // into the next attempt.
    const auto update = [&](auto change) {
        EntityState record = before;
        change(record);
        return Authority.TryUpdateEntity(record);
    };
    EXPECT_FALSE(update([](EntityState& r) { r.Key.Id = 99; }));
    EXPECT_FALSE(update([](EntityState& r) { r.Owner = 99; }));
    EXPECT_FALSE(update([](EntityState& r) { r.Position.X = 1000; }));
    EXPECT_FALSE(update([](EntityState& r) { r.HeadingRadians = NaN; }));
    EXPECT_FALSE(update([](EntityState& r) { r.HitPoints = 100.5; }));
    EXPECT_FALSE(update([](EntityState& r) { r.ResourceAmount = -1; }));
    EXPECT_EQ(Entity(tank), before);

    // One accepted update mixes fields that may change with two that may not. Those two are
    // ignored and do not make the update fail. Zero hit points are accepted, and the entity can
    // still be looked up afterwards.
    EXPECT_TRUE(update([](EntityState& r) {
        r.Owner = EnemyOwner;
        r.HitPoints = 0;
        r.MaxHitPoints = 5;
        r.DefinitionId = "Harvester";
    }));
    EntityState expected = before;
    expected.Owner = EnemyOwner;
    expected.HitPoints = 0;
    EXPECT_EQ(Entity(tank), expected) << "definition and maximum stay";
}

TEST_F(MatchAuthorityTests, RunsPlannedWorkInOrder) {
    std::string order;
    // Makes work that appends one letter to the shared string, so the string shows the order in
    // which things ran.
    const auto note = [&](char name) { return [&order, name] { order += name; }; };
    EXPECT_TRUE(Authority.TrySchedule(2, note('b')));
    EXPECT_TRUE(Authority.TrySchedule(2, note('c')));
    // Planned third but due first, so it must overtake b and c, which share a deadline and keep
    // the order of planning.
    EXPECT_TRUE(Authority.TrySchedule(1, note('a')));
    EXPECT_TRUE(Authority.TrySchedule(3, note('d')));
    EXPECT_FALSE(Authority.TrySchedule(-1, note('x')));
    EXPECT_FALSE(Authority.TrySchedule(NaN, note('x')));
    EXPECT_EQ(Authority.DrainScheduled(64), 0);
    Clock.Now = 2;
    // At time 2 the letters a, b and c are due; d waits for 3 and is the one event still pending.
    EXPECT_EQ(Authority.DrainScheduled(64), 3);
    EXPECT_EQ(order, "abc");
    EXPECT_EQ(Authority.PendingEvents(), 1u);
    EXPECT_THROW(Authority.DrainScheduled(65), ArgumentRangeError);
    EXPECT_THROW(Authority.DrainScheduled(0), ArgumentRangeError);
}

TEST_F(MatchAuthorityTests, PlannedWorkThatFailsIsCountedAndHoldsNothingUp) {
    std::string log;
    // The new sink writes to a local string, so the former one is kept and put back before that
    // string goes out of scope.
    const auto former = Log::Redirect([&](LogLevel, std::string_view line) { log += line; });
    int ran = 0;
    for (int event = 0; event < 100; ++event) {
        ASSERT_TRUE(Authority.TrySchedule(1, [&] {
            // Every second run throws, so 100 runs make 50 faults.
            if (++ran % 2 == 0) {
                throw InvalidOperationError("The bomb is a dud.");
            }
        }));
    }
    Clock.Now = 1;
    // Work that throws still counts towards the batch: 64 of the 100 events go now and 36 are
    // left.
    EXPECT_EQ(Authority.DrainScheduled(64), 64);
    EXPECT_EQ(Authority.DrainScheduled(64), 36);
    Log::Redirect(former);
    EXPECT_EQ(ran, 100);
    EXPECT_EQ(Authority.ScheduledFaults(), 50);
    EXPECT_NE(log.find("The bomb is a dud."), std::string::npos);
}

TEST_F(MatchAuthorityTests, PlannedWorkMayPlanMoreAndEndTheMatch) {
    int ran = 0;
    // The new work is due at once, so the same drain picks it up. The first event plans two more;
    // the first of these restarts the match and thereby drops the second, which leaves two runs.
    Authority.TrySchedule(0, [&] {
        ++ran;
        Authority.TrySchedule(0, [&] {
            ++ran;
            Authority.RestartToLobby();
        });
        Authority.TrySchedule(0, [&] { ++ran; });
    });
    EXPECT_EQ(Authority.DrainScheduled(64), 2);
    EXPECT_EQ(ran, 2) << "what was planned for the former match is dropped";
}

TEST_F(MatchAuthorityTests, PlansSoMuchAndNoMore) {
    for (int event = 0; event < CoreLimits::MaxScheduledEvents; ++event) {
        ASSERT_TRUE(Authority.TrySchedule(1, [] {}));
    }
    // The list is full at the limit, and one more is refused without an exception.
    EXPECT_FALSE(Authority.TrySchedule(1, [] {}));
}

TEST_F(MatchAuthorityTests, BindingsFollowTheMatchToItsEndAndNoFurther) {
    int invalidated = 0;
    // The callback reads the stamp while it is being told of the change, so the authority must
    // take its new identity before it notifies anyone.
    const MatchBinding binding(Authority, [&] {
        ++invalidated;
        EXPECT_NE(Authority.State().Stamp().Generation, 1) << "the new identity shows already";
    });
    EXPECT_TRUE(binding.IsCurrent());
    Authority.End();
    // The end of a match is enough to make its bindings invalid; no restart is needed.
    EXPECT_FALSE(binding.IsValid());

    Authority.RestartToLobby();
    // End and restart have both happened by now, yet together they called back once.
    EXPECT_EQ(invalidated, 1);
    const MatchBinding next(Authority);
    EXPECT_TRUE(next.IsValid());
    EXPECT_FALSE(next.IsCurrent()) << "the lobby is valid, but nothing runs";
    Authority.Start();
    // Starting from the lobby keeps the identity, so a binding made there stays valid and becomes
    // current.
    EXPECT_TRUE(next.IsCurrent());
    EXPECT_FALSE(binding.IsValid());

    const MatchStamp before = Authority.State().Stamp();
    AddUnit(PlayerOwner, 1, 1);
    Authority.ResetViewEpoch();
    // Epoch and generation each rise by one while the match and its entities stay. That is enough
    // to make older bindings invalid.
    EXPECT_EQ(Authority.State().Stamp(), (MatchStamp{before.MatchUid, before.Epoch + 1, before.Generation + 1}));
    EXPECT_EQ(Authority.State().EntityCount(), 1u);
    EXPECT_FALSE(next.IsValid());
    EXPECT_EQ(MessageOf([&] { RequireSameMatch(Authority.State().Stamp(), before, "OccupancyGrid", "occupancy"); }),
              "OccupancyGrid stamp must match MatchAuthority stamp.");
}

}  // namespace
}  // namespace Ordovan::Core
