/*
 * Checks what a match lets in: which rosters and settings it can be built with, whose session
 * counts, which entity records it accepts, and that its entities stay as they are once it has
 * ended. Bad rosters, settings and owners are answered with an error, whose text or parameter is
 * compared, while the entity calls refuse with false or an empty optional. Many cases start from
 * something sound and spoil it, so a refusal can be traced to the change.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <limits>
#include <span>

#include "Base/Errors.h"
#include "Rules/MatchFixture.h"

namespace Ordovan::Rules {
namespace {

constexpr double NaN = std::numeric_limits<double>::quiet_NaN();
constexpr double Infinity = std::numeric_limits<double>::infinity();

class MatchAuthorityTests : public ::testing::Test, protected MatchFixture {};

// Only Error is caught; another kind of exception goes on to the test framework and fails the
// test. Success also yields a text, so both outcomes can be compared in the same way.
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
    const auto create = [&](std::vector<RosterEntry> roster, MatchSettings settings) {
        return MessageOf([&] { MatchAuthority(Clock, std::move(roster), std::move(settings)); });
    };
    EXPECT_EQ(create(two, good), "no error");
    EXPECT_EQ(create({}, good), "Clock and bounded roster required.");
    // The same entry 65 times is also full of duplicates, but the size is judged first. Three
    // entries with one repeated then get the other message.
    EXPECT_EQ(create(std::vector(65, two[0]), good), "Clock and bounded roster required.");
    EXPECT_EQ(create({two[0], two[1], two[0]}, good), "Invalid roster.");

    const auto altered = [&](auto change) {
        MatchSettings settings = good;
        change(settings);
        return create(two, settings);
    };
    const char* invalid = "Invalid effective match configuration.";
    EXPECT_EQ(altered([](MatchSettings& s) { s.RulesRevision.clear(); }), invalid);
    EXPECT_EQ(altered([](MatchSettings& s) { s.ContentRevision = std::string(129, 'a'); }), invalid);
    // NaN is neither below nor above a bound, so a check that only looks for values too small or
    // too large would let it pass. The tiny 1e-9 shows that being above zero isn't enough.
    for (const double bad : {0.0, -8.0, 769.0, NaN, Infinity, 1e-9}) {
        EXPECT_EQ(altered([&](MatchSettings& s) { s.GridSize = bad; }), invalid) << bad;
    }
    for (const double bad : {0.0, 7.9, 1'000'001.0, NaN, Infinity}) {
        EXPECT_EQ(altered([&](MatchSettings& s) { s.MapHeight = bad; }), invalid) << bad;
    }
}

TEST_F(MatchAuthorityTests, RefusesImpossiblePlayers) {
    const auto parameter = [](std::int64_t owner, int team, bool participating, int faction) -> std::string {
        try {
            RosterEntry(owner, team, ActorNamespace::Human, participating, static_cast<Faction>(faction));
        } catch (const ArgumentRangeError& error) {
            return error.Parameter();
        }
        return "";
    };
    EXPECT_EQ(parameter(-5, 64, true, 1), "");
    EXPECT_EQ(parameter(1, 0, false, 0), "");
    // A bad team, 0 or 65, is reported under the name of the owner as well. In the last case the
    // owner is bad too, but the faction is named, so it is judged first.
    EXPECT_EQ(parameter(1, 0, true, 0), "owner");
    EXPECT_EQ(parameter(1, 65, true, 0), "owner");
    EXPECT_EQ(parameter(0, 1, true, 0), "owner");
    EXPECT_EQ(parameter(MaxExactInteger + 1, 1, true, 0), "owner");
    EXPECT_EQ(parameter(0, 1, true, 2), "faction");
}

TEST_F(MatchAuthorityTests, OnlyTheNewestSessionOfAPlayerCounts) {
    // A new session displaces the older one at once, without a revocation. Revoking the displaced
    // handle afterwards mustn't touch the newer one.
    const ActorHandle second = Authority.IssueActor(PlayerOwner, ActorNamespace::Human);
    EXPECT_FALSE(Authority.Admitted(Player));
    Authority.RevokeActor(Player);
    EXPECT_TRUE(Authority.Admitted(second));
    EXPECT_NE(second->SessionId(), Player->SessionId());
    Authority.RevokeActor(second);
    EXPECT_FALSE(Authority.Admitted(second));
    EXPECT_FALSE(Authority.Admitted(nullptr));
    // A handle counts only in the match that issued it: another one refuses it although it is
    // built by the same fixture.
    EXPECT_FALSE(MatchFixture().Authority.Admitted(Ally));
    EXPECT_EQ(MessageOf([&] { Authority.IssueActor(PlayerOwner, ActorNamespace::Ai); }), "Owner not admitted.");
    EXPECT_EQ(MessageOf([&] { Authority.IssueActor(99, ActorNamespace::Human); }), "Owner not admitted.");
}

TEST_F(MatchAuthorityTests, EndsAtTheDeadlineAndThenChangesNoMore) {
    EXPECT_FALSE(Authority.Start()) << "it runs already";
    Authority.CheckDeadline();
    EXPECT_TRUE(Authority.State().IsRunning()) << "without a deadline";

    MatchAuthority authority(Clock, {{PlayerOwner, 1, ActorNamespace::Human}},
                             {.Kind = MatchKind::Blitz, .ContentRevision = "3", .RulesRevision = "1.1.0"});
    ASSERT_TRUE(authority.Start(20.0));
    const EntityKey tank = authority.TryAddEntity(EntityKind::Unit, "HeavyTank", PlayerOwner, {}, 1, 1).value();
    // The deadline itself is already too late: at 19.9 the match runs on, at 20 the check ends it.
    Clock.Now = 19.9;
    authority.CheckDeadline();
    EXPECT_TRUE(authority.State().IsRunning());
    Clock.Now = 20;
    authority.CheckDeadline();
    EXPECT_EQ(authority.State().Phase(), MatchPhase::Ended);
    EXPECT_FALSE(authority.RemoveEntity(tank));
    // The record goes back unchanged, so only the end of the match can be the reason.
    // Dereferencing it relies on the refused removal above having left the tank in place.
    EXPECT_FALSE(authority.TryUpdateEntity(*authority.State().TryGetEntity(tank)));
    EXPECT_FALSE(authority.TryAddEntity(EntityKind::Unit, "HeavyTank", PlayerOwner, {}, 1, 1));
    EXPECT_FALSE(authority.Start());
}

TEST_F(MatchAuthorityTests, AdmitsOnlySoundEntities) {
    // The defaults make a sound tank, so a case names only what differs from it.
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
    // Bounds are tried from both sides. A coordinate of 768 is still on the map and 768.1 isn't; a
    // height of 99 is accepted, but it must be a number. Hit points may not pass the maximum of
    // 100. A maximum of zero is fine for a resource and refused for a unit.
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
    // Each change starts from the same sound record, so a refused one doesn't carry over into the
    // next.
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

    // A sound update is taken, but only in part: the new maximum and definition are ignored
    // without a refusal. Zero hit points are allowed and leave the entity in the match.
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

TEST(MatchAuthority, IdsThatPlayersElsewhereSeeDontCount) {
    const MatchClock clock;
    MatchAuthority authority(clock, {{1, 1, ActorNamespace::Human}, {2, 2, ActorNamespace::Human}},
                             {.ContentRevision = "3", .RulesRevision = "1.1.0", .IdSeed = 5});
    std::vector<std::int64_t> ids;
    for (int unit = 0; unit < 300; ++unit) {
        const auto key = authority.TryAddEntity(EntityKind::Unit, "HeavyTank", 1 + unit % 2, {9, 0, 9}, 50, 50);
        ids.push_back(key.value().Id);
        EXPECT_TRUE(authority.State().TryGetEntity(*key));
    }
    const auto first = std::span(ids).first(10);
    // Ids counted up from one would put these ten at 10 or below, and even all 300 units wouldn't
    // pass 300.
    EXPECT_GT(std::ranges::max(first), 300) << "the first of them have high numbers too";
    EXPECT_FALSE(std::ranges::is_sorted(first));
    // Must come after the checks above: first is a view into ids, and sorting would change what it
    // shows. Duplicates then lie side by side, where adjacent_find sees them, and the order fits
    // that of the snapshot, which is ascending by id.
    std::ranges::sort(ids);
    EXPECT_EQ(std::ranges::adjacent_find(ids), ids.end());
    EXPECT_TRUE(std::ranges::equal(*authority.State().SnapshotEntities(), ids, {},
                                   [](const EntityState& entity) { return entity.Key.Id; }));
}

}  // namespace
}  // namespace Ordovan::Rules
