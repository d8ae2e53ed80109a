/*
 * Exercises the possession rules on their own, with hand-made entities and the time passed in as a
 * plain number. One test tries units that can't be taken and compares the reasons, the other walks
 * through a chain of beginnings and endings whose steps rely on the state left by earlier ones.
 */
#include <gtest/gtest.h>

#include "Rules/Possession/PossessionRules.h"

namespace Ordovan::Rules {
namespace {

EntityState Entity(std::int64_t id, std::int64_t owner = 1, EntityKind kind = EntityKind::Unit) {
    EntityState entity;
    entity.Key = {{}, kind, id};
    entity.Owner = owner;
    entity.HitPoints = 10;
    return entity;
}

TEST(PossessionRulesTests, AUnitMustBeOnesOwnAliveAndOutside) {
    PossessionRules rules;
    EntityState dead = Entity(5);
    dead.HitPoints = 0;
    EXPECT_EQ(rules.TryBeginPossession(1, Entity(5, 2), false, 0), PossessionRefusal::NotOwned);
    EXPECT_EQ(rules.TryBeginPossession(1, Entity(5, 1, EntityKind::Building), false, 0), PossessionRefusal::NotAUnit);
    // Dead and garrisoned at once: death is the reason given.
    EXPECT_EQ(rules.TryBeginPossession(1, dead, true, 0), PossessionRefusal::Dead);
    EXPECT_EQ(rules.TryBeginPossession(1, Entity(5), true, 0), PossessionRefusal::Garrisoned);
    EXPECT_FALSE(rules.IsPossessed(Entity(5).Key));
}

TEST(PossessionRulesTests, OneAtATimeAndWithAPauseBetween) {
    PossessionRules rules;
    EXPECT_EQ(rules.TryBeginPossession(1, Entity(5), false, 9), PossessionRefusal::None);
    EXPECT_EQ(rules.TryGetPossessed(1), Entity(5).Key);
    EXPECT_EQ(rules.TryBeginPossession(1, Entity(6), false, 9), PossessionRefusal::AlreadyPossessing);
    // It has changed hands, and its new owner wants it.
    EXPECT_EQ(rules.TryBeginPossession(2, Entity(5, 2), false, 9), PossessionRefusal::AlreadyPossessing);

    EXPECT_EQ(rules.TryEndPossession(1, 10), Entity(5).Key);
    // Possession ended at 10 and the pause is over by 10.5, while 10.4 is still too early. If this
    // second, failed ending restarted the pause, 10.5 would be refused too.
    EXPECT_FALSE(rules.TryEndPossession(1, 10.2)) << "and doesn't lengthen the pause";
    EXPECT_EQ(rules.TryBeginPossession(1, Entity(6), false, 10.4), PossessionRefusal::Cooldown);
    EXPECT_EQ(rules.TryBeginPossession(1, Entity(6), false, 10.5), PossessionRefusal::None);
    EXPECT_FALSE(rules.IsPossessed(Entity(5).Key));
}

}  // namespace
}  // namespace Ordovan::Rules
