/*
 * Checks whom the combat rules let an entity shoot at. CanTarget judges a pair whatever the
 * distance, CanAttack adds the weapon's range, and TryFindTarget, reached through Find, picks one
 * key from a list of candidates. The tests fill a match with entities and ask the rules about
 * their keys without firing a shot. Visibility comes from the policy Weapons, which a test may
 * change midway.
 */
#include <gtest/gtest.h>

#include "Rules/Combat/CombatFixture.h"

namespace Ordovan::Rules {
namespace {

class CombatTargetingTests : public ::testing::Test, protected CombatFixture {
protected:
    // A name that BuildingDefinitions does not know is added as a unit, so one helper serves both
    // columns of the table below.
    EntityKey Add(std::int64_t owner, Name definition, double x) {
        return BuildingDefinitions::TryGet(definition) ? AddBuilding(owner, x, 100, definition)
                                                       : AddUnit(owner, x, 100, definition);
    }
    // The attacker must be armed, because the shooter is dereferenced without a check.
    std::optional<EntityKey> Find(const EntityKey& attacker, std::vector<EntityKey> candidates) {
        return Combat.TryFindTarget(*Combat.TryShooter(attacker), candidates);
    }
};

TEST_F(CombatTargetingTests, WhoMayShootAtWhat) {
    // The two sides stand 600 apart, so a true here also shows that CanTarget leaves range out of
    // account.
    const struct {
        Name Attacker;
        Name Target;
        bool Can;
    } cases[] = {
        {"MediumTank", "HeavyTank", true},     {"MediumTank", "Fighter", false},
        {"MediumTank", "PowerPlant", true},    {"MediumTank", "Mine", false},
        {"RocketSoldier", "Fighter", true},    {"AttackDog", "Minigunner", true},
        {"AttackDog", "Humvee", false},        {"AttackDog", "PowerPlant", false},
        {"AATower", "Fighter", true},          {"AATower", "HeavyTank", false},
        {"AntiTankBunker", "HeavyTank", true}, {"AntiTankBunker", "PowerPlant", false},
        {"Engineer", "HeavyTank", false},      {"PowerPlant", "HeavyTank", false},
        {"MediumTank", "Unheard", false},
    };
    for (const auto& [attacker, target, can] : cases) {
        EXPECT_EQ(Combat.CanTarget(Add(PlayerOwner, attacker, 100), Add(EnemyOwner, target, 700)), can)
            << attacker.Text() << " at " << target.Text();
    }
}

TEST_F(CombatTargetingTests, OnlyVisibleEntitiesOfOthersAreTargets) {
    const EntityKey tank = AddUnit(PlayerOwner, 100, 100, "MediumTank");
    const EntityKey enemy = AddUnit(EnemyOwner, 110, 100);
    EXPECT_FALSE(Combat.CanTarget(tank, AddUnit(AllyOwner, 110, 100)));
    // Owner 0 is neutral: its units may be shot at, though they attack nobody themselves.
    EXPECT_TRUE(Combat.CanTarget(tank, AddUnit(0, 110, 100)));
    EXPECT_FALSE(Combat.CanTarget(AddUnit(0, 110, 100), enemy)) << "neutral units are peaceful";
    // An empty Sees shows everything, so hiding has to come last or it would spoil the checks
    // above.
    Weapons.Sees = [](const EntityState&) { return false; };
    EXPECT_FALSE(Combat.CanTarget(tank, enemy));
}

TEST_F(CombatTargetingTests, RangeCountsFromTheEdgeOfBuildings) {
    // Both limits are inclusive: with the gun at 100, targets at 114 and 140 are hit, those at
    // 113.9 and 140.1 are not.
    const EntityKey artillery = AddUnit(PlayerOwner, 100, 100, "Artillery");  // 14 to 40
    EXPECT_FALSE(Combat.CanAttack(artillery, AddUnit(EnemyOwner, 113.9, 100)));
    EXPECT_TRUE(Combat.CanAttack(artillery, AddUnit(EnemyOwner, 114, 100)));
    EXPECT_TRUE(Combat.CanAttack(artillery, AddUnit(EnemyOwner, 140, 100)));
    EXPECT_FALSE(Combat.CanAttack(artillery, AddUnit(EnemyOwner, 140.1, 100)));
    // A cell is 8 wide, so half a footprint is its cell count times 4. A tower two cells wide has
    // its edge 8 from its centre and may stand at 148.
    const double edge = BuildingDefinitions::Get("GuardTower").FootprintX * 4;
    EXPECT_TRUE(Combat.CanAttack(artillery, AddBuilding(EnemyOwner, 140 + edge, 100, "GuardTower")));
    EXPECT_FALSE(Combat.CanAttack(artillery, AddBuilding(EnemyOwner, 140.1 + edge, 100, "GuardTower")));

    const EntityKey tower = AddBuilding(EnemyOwner, 300, 100, "GuardTower");
    EXPECT_NEAR(Combat.TryShooter(tower)->Reach, 34 * 1.1, 1e-9) << "Syndicate's towers see farther";
}

TEST_F(CombatTargetingTests, WhoCanShootBackIsChosenBeforeOthersAndAmongEqualsTheNearest) {
    // The first two tanks are both 10 away. The soldier picks near although same is listed before
    // it, so the order of the list does not settle a tie.
    const EntityKey near = AddUnit(EnemyOwner, 110, 100, "HeavyTank");
    const EntityKey same = AddUnit(EnemyOwner, 100, 110, "HeavyTank");
    const EntityKey plane = AddUnit(EnemyOwner, 125, 100, "Fighter");
    const EntityKey tower = AddBuilding(EnemyOwner, 117, 100, "GuardTower");  // its edge is 9 away
    const EntityKey plant = AddBuilding(EnemyOwner, 100, 115, "PowerPlant");
    const EntityKey wall = AddBuilding(EnemyOwner, 104, 100, "Wall");
    const EntityKey dog = AddUnit(EnemyOwner, 102, 100, "AttackDog");
    const EntityKey truck = AddUnit(EnemyOwner, 103, 100, "SupplyTruck");
    const EntityKey enemyAntiAir = AddUnit(EnemyOwner, 118, 100, "AntiAir");
    const EntityKey soldier = AddUnit(PlayerOwner, 100, 100, "RocketSoldier");
    const EntityKey antiAir = AddUnit(PlayerOwner, 100, 100, "AntiAir");
    const EntityKey tank = AddUnit(PlayerOwner, 100, 100, "MediumTank");
    const EntityKey gunship = AddUnit(PlayerOwner, 100, 100, "Gunship");
    // The tank prefers near at 10 to the dog at 2, which cannot hurt it, while the soldier picks
    // the dog. Power plants go before walls even when the wall is closer, and antiAir takes a
    // plane at 25 before tanks at 10. The last two rows hold the limit: 256 candidates are
    // searched, but 257 give no target at all, not the best of the first 256.
    const struct {
        EntityKey Attacker;
        std::vector<EntityKey> Candidates;
        std::optional<EntityKey> Choice;
    } cases[] = {
        {soldier, {plane, same, near}, near},
        {soldier, {near, tower}, tower},
        {soldier, {near, dog}, dog},
        {tank, {near, dog}, near},
        {tank, {plant, tower, wall}, tower},
        {tank, {plant, wall, truck}, truck},
        {tank, {plant, wall}, plant},
        {tank, {wall}, wall},
        {gunship, {near, enemyAntiAir}, enemyAntiAir},
        {antiAir, {near, plane, same}, plane},
        {antiAir, {near, same}, near},
        {soldier, {AddUnit(EnemyOwner, 130, 100), soldier}, std::nullopt},
        {soldier, std::vector<EntityKey>(256, near), near},
        {soldier, std::vector<EntityKey>(257, near), std::nullopt},
    };
    for (const auto& c : cases) {
        // The other entities stay in the match and in reach, yet only the listed candidates count,
        // as the tank with nothing but a wall shows.
        EXPECT_EQ(Find(c.Attacker, c.Candidates), c.Choice)
            << Entity(c.Attacker).DefinitionId.Text() << " among " << c.Candidates.size();
    }
}

}  // namespace
}  // namespace Ordovan::Rules
