/*
 * Tests the entity store of a match through the authority that changes it, and the checks on names
 * and match stamps that come in from outside. The fixture adds units and buildings; the tests then
 * read them back as one list from the state, or one by one by key. List and look-ups have to tell
 * the same story after additions, updates and removals. The last test needs no match and calls the
 * checks directly.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <map>

#include "Base/RandomStream.h"
#include "Rules/MatchFixture.h"

namespace Ordovan::Rules {
namespace {

class MatchStateTests : public ::testing::Test, protected MatchFixture {};

// The entities go in as building, resource, unit, unit and have to come out as units, building,
// resource, so neither the order of adding nor the owner decides, only the key.
TEST_F(MatchStateTests, ListsEntitiesByKindThenId) {
    const EntityKey plant = AddBuilding(PlayerOwner, 10, 10);
    const EntityKey crystal = *Authority.TryAddEntity(EntityKind::Resource, "Crystal", 0, {5, 0, 5}, 0, 0, 300);
    const EntityKey tank = AddUnit(PlayerOwner, 20, 20);
    const EntityKey secondTank = AddUnit(EnemyOwner, 30, 30);

    const auto entities = Authority.State().SnapshotEntities();
    std::vector<EntityKey> keys;
    for (const EntityState& entity : *entities) {
        keys.push_back(entity.Key);
    }
    EXPECT_EQ(keys, (std::vector{tank, secondTank, plant, crystal}));
}

// A player who could see gaps between the ids of their own units could count what the enemy built.
// So the step from the second unit to the third must equal that from the first to the second,
// though five enemy units and one removal lie between.
TEST_F(MatchStateTests, IdsDontCountWhatTheEnemyBuilds) {
    const EntityKey first = AddUnit(PlayerOwner, 20, 20);
    const EntityKey second = AddUnit(PlayerOwner, 20, 20);
    std::vector<EntityKey> enemies;
    for (int i = 0; i < 5; ++i) {
        enemies.push_back(AddUnit(EnemyOwner, 30.0 + i, 30));
    }
    Authority.RemoveEntity(enemies[0]);
    const EntityKey third = AddUnit(PlayerOwner, 40, 20);
    EXPECT_EQ(third.Id - second.Id, second.Id - first.Id);

    const auto entities = Authority.State().SnapshotEntities();
    EXPECT_TRUE(std::ranges::is_sorted(*entities, {}, &EntityState::Key));
    EXPECT_FALSE(Authority.State().TryGetEntity(enemies[0]));
    EXPECT_EQ(Entity(third).Position.X, 40);
    EXPECT_EQ(Entity(enemies[4]).Position.X, 34);
}

TEST_F(MatchStateTests, SnapshotIsSharedUntilSomethingChangesAndThenStays) {
    const EntityKey tank = AddUnit(PlayerOwner, 20, 20);
    const auto before = Authority.State().SnapshotEntities();

    // The same record written back is accepted, but the snapshot taken afterwards must still equal
    // the earlier one.
    EXPECT_TRUE(Authority.TryUpdateEntity(Entity(tank)));
    EXPECT_EQ(Authority.State().SnapshotEntities(), before) << "an update without a difference is no change";

    EntityState moved = Entity(tank);
    moved.Position.X = 25;
    EXPECT_TRUE(Authority.TryUpdateEntity(moved));
    AddUnit(PlayerOwner, 40, 40);
    // The old snapshot keeps its single unit at X 20, although that unit has moved to 25 and
    // another has joined since.
    EXPECT_EQ(before->size(), 1u);
    EXPECT_EQ(before->front().Position.X, 20);
    EXPECT_EQ(Entity(tank).Position.X, 25);
}

// Plays long random lives and deaths beside a plain sorted map: the list and every look-up must agree with it.
TEST_F(MatchStateTests, FindsEveryEntityThroughManyRemovals) {
    // The fixed seed plays the same rounds on every run, so a failure can be repeated.
    RandomStream random(7);
    std::map<EntityKey, double> expected;
    std::vector<EntityKey> dead;
    for (int round = 0; round < 6000; ++round) {
        const int action = random.Inclusive(0, 9);
        // Of ten actions five add, four remove and one updates, so the population grows by about a
        // tenth of the rounds. With nothing alive there is nothing to choose, so an empty map
        // forces an addition.
        if (expected.empty() || action < 5) {
            const auto kind = static_cast<EntityKind>(random.Inclusive(1, 3));
            const auto key = Authority.TryAddEntity(kind, "Thing", 0, {double(round % 700), 0, 1}, 1, 1);
            ASSERT_TRUE(key);
            ASSERT_TRUE(expected.emplace(*key, round % 700).second);
            continue;
        }
        const auto chosen = std::next(expected.begin(), random.Inclusive(0, static_cast<int>(expected.size()) - 1));
        if (action < 9) {
            ASSERT_TRUE(Authority.RemoveEntity(chosen->first));
            // The key is noted before the erase, which ends the life of the iterator it is read
            // through.
            dead.push_back(chosen->first);
            expected.erase(chosen);
        } else {
            EntityState record = Entity(chosen->first);
            record.Position.X = chosen->second = round % 500;
            ASSERT_TRUE(Authority.TryUpdateEntity(record));
        }
    }

    const auto entities = Authority.State().SnapshotEntities();
    ASSERT_EQ(entities->size(), expected.size());
    auto entity = entities->begin();
    // The map walks its keys in ascending order, so going through both side by side checks the
    // order of the list as well as its content.
    for (const auto& [key, x] : expected) {
        EXPECT_EQ(entity->Key, key);
        EXPECT_EQ((entity++)->Position.X, x);
        EXPECT_EQ(Entity(key).Position.X, x);
    }
    for (const EntityKey& key : dead) {
        EXPECT_FALSE(Exists(key));
        EXPECT_FALSE(Authority.RemoveEntity(key));
    }
}

TEST_F(MatchStateTests, KnowsNoStrangeKeys) {
    const EntityKey tank = AddUnit(PlayerOwner, 20, 20);
    const Uid other = FreshUid();
    // Tries the empty key, ids of zero, below zero and not handed out, wrong and undefined kinds,
    // and the uid of another match. Each must simply be reported as absent.
    for (const EntityKey& key :
         {EntityKey{}, EntityKey{tank.MatchUid, EntityKind::Unit, 0}, EntityKey{tank.MatchUid, EntityKind::Unit, -1},
          EntityKey{tank.MatchUid, EntityKind::Unit, 2}, EntityKey{tank.MatchUid, EntityKind::Building, 1},
          EntityKey{tank.MatchUid, {}, 1}, EntityKey{tank.MatchUid, static_cast<EntityKind>(4), 1},
          EntityKey{other, EntityKind::Unit, 1}}) {
        EXPECT_FALSE(Exists(key)) << static_cast<int>(key.Kind) << ' ' << key.Id;
    }
}

TEST_F(MatchStateTests, HoldsSoManyEntitiesAndNoMore) {
    for (int count = 0; count < CoreLimits::MaxEntities; ++count) {
        AddUnit(PlayerOwner, 1, 1);
    }
    // Units alone have filled the match, and yet a building is refused: the limit counts all kinds
    // together.
    EXPECT_FALSE(Authority.TryAddEntity(EntityKind::Building, "PowerPlant", PlayerOwner, {1, 0, 1}, 1, 1));
    EXPECT_EQ(Authority.State().EntityCount(), 16384u);
}

TEST(MatchIds, AreCheckedWhereTheyEnter) {
    for (const char* good : {"a", "Minigunner", "Bridge_1"}) {
        EXPECT_TRUE(CoreLimits::DefinitionId(good)) << good;
    }
    EXPECT_TRUE(CoreLimits::DefinitionId(std::string(64, 'a')));
    // Refused are the empty name, a leading underscore or digit, a hyphen, a space and bytes
    // beyond ASCII, whether they lead or follow a letter. With the lengths around this, 64
    // characters pass and 65 don't.
    for (const char* bad : {"", "_a", "1a", "a-b", "a b", "\xC3\xA9", "a\xC3\xA9"}) {
        EXPECT_FALSE(CoreLimits::DefinitionId(bad)) << bad;
    }
    EXPECT_FALSE(CoreLimits::DefinitionId(std::string(65, 'a')));

    const std::string uid = "0123456789abcdef0123456789abcdef";
    EXPECT_EQ(MatchStamp::TryCreate(uid, 1, 2)->MatchUid.ToString(), uid);
    // The first number may go up to MaxExactInteger and no further, and the second may not be 0.
    // The uid needs all of its 32 hex digits, in lower case.
    EXPECT_TRUE(MatchStamp::TryCreate(uid, MaxExactInteger, 1));
    EXPECT_FALSE(MatchStamp::TryCreate(uid, MaxExactInteger + 1, 1));
    EXPECT_FALSE(MatchStamp::TryCreate(uid, 1, 0));
    EXPECT_FALSE(MatchStamp::TryCreate(uid.substr(1), 1, 1));
    EXPECT_FALSE(MatchStamp::TryCreate("0123456789ABCDEF0123456789ABCDEF", 1, 1));
}

}  // namespace
}  // namespace Ordovan::Rules
