#include <cmath>
#include <gtest/gtest.h>
#include <numbers>

#include "Match/Steering/AimVolumeConfig.h"
#include "Rules/Combat/CombatFixture.h"

namespace Ordovan::Rules {
namespace {

using namespace AimVolumeConfig;

TEST(AimVolumeTests, RaysMeetSegments) {
    const struct {
        WorldPosition Origin;
        WorldPosition Direction;
        Pass Expected;
    } cases[] = {
        {{0, 1, 0}, {1, 0, 0}, {10, 0}},  {{0, 1, 2}, {1, 0, 0}, {10, 2}},
        {{0, 5, 0}, {1, 0, 0}, {10, 3}},   // over the top
        {{10, 8, 0}, {0, -1, 0}, {6, 0}},  // from above
        {{0, 1, 0}, {-1, 0, 0}, {0, 10}},  // away from it
    };
    for (const auto& [origin, direction, expected] : cases) {
        const Pass pass = RayToVerticalSegment(origin, direction, {10, 0, 0}, 0, 2);
        EXPECT_NEAR(pass.Along, expected.Along, 1e-9);
        EXPECT_NEAR(pass.Miss, expected.Miss, 1e-9);
    }
}

TEST(AimVolumeTests, RaysEnterBoxes) {
    const Box box{{4, 0, -1}, {6, 2, 1}};
    EXPECT_EQ(RayBox({0, 1, 0}, {1, 0, 0}, box), 4);
    EXPECT_EQ(RayBox({5, 1, 0}, {1, 0, 0}, box), 0) << "from inside";
    EXPECT_EQ(RayBox({0, 1, 0}, {-1, 0, 0}, box), std::nullopt) << "behind";
    EXPECT_EQ(RayBox({0, 3, 0}, {1, 0, 0}, box), std::nullopt);
}

TEST(AimVolumeTests, BodiesHaveTheirSizes) {
    const UnitShape tank = UnitVolume(UnitDefinitions::Get("HeavyTank"), {0, 1, 0}, 32);  // 6 wide, of a large model
    EXPECT_NEAR(tank.Radius, 0.55 * 7.5, 1e-9);
    EXPECT_NEAR(tank.TopY, 1 + 0.45 * 7.5, 1e-9);
    const UnitShape dog = UnitVolume(UnitDefinitions::Get("AttackDog"), {}, 32);
    EXPECT_EQ(dog.TopY, 1);
    EXPECT_EQ(dog.Radius, 1);
    const UnitShape plane = UnitVolume(UnitDefinitions::Get("Bomber"), {}, 32);
    EXPECT_EQ(plane.BaseY, 30.5);
    EXPECT_EQ(plane.TopY, 33.5);
    EXPECT_EQ(plane.Radius, 3);
}

class AimedFireTests : public ::testing::Test, protected CombatFixture {
protected:
    /// From 1.5 above the ground at (100, 100), along x and a little to the side.
    std::optional<EntityKey> FindAlongX(const EntityKey& attacker, double side, double extraRange = 0) {
        return Combat.TryFindAimedTarget(attacker, {100, 1.5, 100}, {1, 0, side}, extraRange);
    }
};

TEST_F(AimedFireTests, TheFirstEnemyAlongTheRayIsHit) {
    const EntityKey sniper = AddUnit(PlayerOwner, 100, 100, "Sniper");  // range 42
    const EntityKey behind = AddUnit(EnemyOwner, 130, 100, "Minigunner");
    const EntityKey front = AddUnit(EnemyOwner, 120, 100, "Minigunner");
    AddUnit(AllyOwner, 110, 100, "Minigunner");
    EXPECT_EQ(FindAlongX(sniper, 0), front);
    EXPECT_EQ(FindAlongX(sniper, 0.99 / 20), front);
    EXPECT_EQ(FindAlongX(sniper, 1.1 / 20), std::nullopt);
    EXPECT_EQ(Combat.TryFindAimedTarget(sniper, {100, 1.5, 100}, {1, 0.3, 0}), std::nullopt);
    EXPECT_EQ(Combat.TryFindAimedTarget(sniper, {100, 1.5, 100}, {0, 0, 0}), std::nullopt);

    EXPECT_TRUE(Combat.TryFireAimed(sniper, {100, 1.5, 100}, {1, 0, 0}));
    EXPECT_FALSE(Exists(front) && HitPoints(front) == 100);
    Clock.Now = 100;
    EXPECT_EQ(Combat.TryFireAimed(sniper, {100, 1.5, 100}, {1, 0, 0})->Shots, 1) << "one for each pull";
    EXPECT_TRUE(Exists(behind));
}

TEST_F(AimedFireTests, AVehicleIsHitOverItsWholeLength) {
    const EntityKey sniper = AddUnit(PlayerOwner, 100, 100, "Sniper");
    const EntityKey harvester = AddUnit(EnemyOwner, 120, 100, "Harvester");
    const auto turn = [&](double heading) {
        EntityState turned = Entity(harvester);
        turned.HeadingRadians = heading;
        ASSERT_TRUE(Authority.TryUpdateEntity(turned));
    };
    for (const double side : {-3.5 / 20, 3.5 / 20}) {
        turn(0);
        EXPECT_EQ(FindAlongX(sniper, side), harvester) << "it stands across";
        turn(std::numbers::pi / 2);
        EXPECT_EQ(FindAlongX(sniper, side), std::nullopt) << "it stands along";
    }
}

TEST_F(AimedFireTests, ADogLooksBeyondItsReach) {
    const EntityKey dog = AddUnit(PlayerOwner, 100, 100, "AttackDog");  // range 5
    const EntityKey prey = AddUnit(EnemyOwner, 109, 100, "Minigunner");
    EXPECT_EQ(FindAlongX(dog, 0), std::nullopt);
    EXPECT_EQ(FindAlongX(dog, 0, 3.9), std::nullopt);
    EXPECT_EQ(FindAlongX(dog, 0, 4), prey);
}

TEST_F(AimedFireTests, BuildingsStandInTheWay) {
    const EntityKey sniper = AddUnit(PlayerOwner, 100, 100, "Sniper");
    AddUnit(EnemyOwner, 135, 100, "Minigunner");
    const EntityKey tower = AddBuilding(EnemyOwner, 120, 100, "GuardTower");
    EXPECT_EQ(FindAlongX(sniper, 0), tower);
}

TEST_F(AimedFireTests, ShellsSeekTheEnemyNearestToTheirPlace) {
    const EntityKey artillery = AddUnit(PlayerOwner, 100, 100, "Artillery");
    const EntityKey tank = AddUnit(EnemyOwner, 126, 100, "HeavyTank", 1000);
    AddUnit(EnemyOwner, 136, 100, "HeavyTank", 1000);
    EXPECT_FALSE(Combat.TryFireAtPoint(artillery, {120, 0, 100}, 5.9));
    EXPECT_TRUE(Combat.TryFireAtPoint(artillery, {120, 0, 100}, 6));
    EXPECT_LT(HitPoints(tank), 1000);
}

TEST_F(AimedFireTests, HelicoptersAimAtTheGround) {
    const EntityKey gunship = AddUnit(PlayerOwner, 100, 100, "Gunship");  // range 24
    const EntityKey bomber = AddUnit(PlayerOwner, 100, 100, "Bomber");
    const EntityKey tank = AddUnit(EnemyOwner, 112, 100, "HeavyTank", 1000);
    const auto fire = [&](const EntityKey& attacker, const WorldPosition& at) {
        Clock.Now += 1;
        const WorldPosition origin{100, 32, 100};
        return Combat.TryFireAirToGround(attacker, origin, {at.X - origin.X, at.Y - origin.Y, at.Z - origin.Z})
            .has_value();
    };
    EXPECT_TRUE(fire(gunship, {110, 0, 100}));
    EXPECT_FALSE(fire(bomber, {110, 0, 100}));
    EXPECT_FALSE(fire(gunship, {110, 32, 100})) << "level";
    EXPECT_TRUE(fire(gunship, {120, 0, 100})) << "beyond it, in line";
    EXPECT_FALSE(fire(gunship, {120, 0, 108})) << "beside it";
    EXPECT_LT(HitPoints(tank), 1000);
}

}  // namespace
}  // namespace Ordovan::Rules
