#include <gtest/gtest.h>

#include "Match/TestGrid.h"
#include "Rules/Battlefield/Structures/GarrisonRules.h"
#include "Rules/MatchFixture.h"

namespace Ordovan::Rules {
namespace {

/// A small house at (200, 200), a large hangar at (300, 200) and a tent, which nobody can hold.
MapBlueprint Village() {
    const auto piece = [](LandmarkRole role, double x, double sizeX) {
        const std::string name = MapFeatureLayout::LandmarkName({.Role = role}, 0);
        return ObstacleGeometry(ObstacleKind::Custom, name, x, 200, sizeX, 10, 8, 2, true);
    };
    MapBlueprintParts parts = TestGrid::Open(96, 96);
    parts.Obstacles = {piece(LandmarkRole::Tent, 100, 10), piece(LandmarkRole::CivilianBuilding, 200, 10),
                       piece(LandmarkRole::Hangar, 300, 20)};
    return MapBlueprint(std::move(parts));
}

class GarrisonRulesTests : public ::testing::Test, protected MatchFixture {
protected:
    EntityKey AddSoldier(std::int64_t owner = PlayerOwner, double x = 200, Name type = "Minigunner") {
        return AddUnit(owner, x, 190, type, 120);
    }
    /// Rebuilds the structure and moves so many soldiers in.
    std::vector<EntityKey> Hold(GarrisonStructure& structure, int soldiers) {
        const double x = structure.Center().X;
        EXPECT_TRUE(Rules.TryRepair(AddSoldier(PlayerOwner, x, "Engineer"), structure));
        std::vector<EntityKey> held;
        for (int i = 0; i < soldiers; ++i) {
            held.push_back(AddSoldier(PlayerOwner, x));
            EXPECT_TRUE(Rules.TryEnter(held.back(), structure));
        }
        return held;
    }
    bool IsOutside(const EntityKey& unit) const {
        return !Rules.IsGarrisoned(unit) && House.DistanceTo(Entity(unit).Position) > 2;
    }

    MapBlueprint Map = Village();
    GarrisonRules Rules{Authority, Map};
    GarrisonStructure& House = *Rules.Find({200, 0, 200}, 0);
    GarrisonStructure& Hangar = *Rules.Find({300, 0, 200}, 0);
};

TEST_F(GarrisonRulesTests, AnEngineerRebuildsARuinAndThenATeamMovesIn) {
    EXPECT_EQ(Rules.Find({100, 0, 200}, 2), nullptr) << "nobody can hold a tent";
    const EntityKey first = AddSoldier();
    const EntityKey engineer = AddSoldier(EnemyOwner, 200, "Engineer");
    EXPECT_EQ(Rules.UseOf(House, Entity(first)), GarrisonUse::EnterOnceRepaired);
    EXPECT_FALSE(Rules.TryEnter(first, House));
    EXPECT_FALSE(Rules.TryEnter(engineer, House));
    EXPECT_TRUE(Rules.TryRepair(engineer, House));
    EXPECT_FALSE(Exists(engineer));

    EXPECT_TRUE(Rules.TryEnter(first, House));
    EXPECT_FALSE(Rules.TryEnter(first, Hangar));
    EXPECT_FALSE(Rules.TryEnter(AddSoldier(EnemyOwner), House));
    EXPECT_FALSE(Rules.TryEnter(AddUnit(PlayerOwner, 200, 180.5, "Minigunner"), House)) << "too far away";
    EXPECT_FALSE(Rules.TryEnter(AddUnit(PlayerOwner, 200, 190), House)) << "a tank";
    for (const std::int64_t owner : {AllyOwner, PlayerOwner, PlayerOwner}) {
        EXPECT_TRUE(Rules.TryEnter(AddSoldier(owner), House));
    }
    EXPECT_FALSE(Rules.TryEnter(AddSoldier(), House)) << "it is full";

    const GarrisonStructureSnapshot house = Rules.Snapshot().front();
    EXPECT_EQ(house.Occupants.size(), 4);
    EXPECT_EQ(house.OccupantOwner, PlayerOwner);
    const WorldPosition slots[] = {{200, 0, 196}, {204, 0, 200}, {200, 0, 204}, {196, 0, 200}};
    for (std::size_t i = 0; i < 4; ++i) {
        EXPECT_EQ(Entity(house.Occupants[i]).Position, slots[i]);
    }
}

TEST_F(GarrisonRulesTests, LargeStructuresHoldMoreAndStandLonger) {
    EXPECT_EQ(House.Slots, 4);
    EXPECT_EQ(House.MaxHitPoints, 600);
    EXPECT_EQ(Hangar.Slots, 6);
    EXPECT_EQ(Hangar.MaxHitPoints, 900);
    EXPECT_NEAR(Hangar.SlotAt(0).X, 300 - 4.667, 0.001);
    EXPECT_EQ(Hangar.SlotAt(0).Z, 196);
}

TEST_F(GarrisonRulesTests, OccupantsAreProtectedButNotFromFire) {
    const EntityKey inside = Hold(House, 1).front();
    const EntityKey outside = AddSoldier();
    EXPECT_EQ(Rules.DamageMultiplier(inside, WeaponType::Cannon), 0.25);
    EXPECT_EQ(Rules.DamageMultiplier(inside, WeaponType::Flame), 1);
    EXPECT_EQ(Rules.DamageMultiplier(inside, WeaponType::Claws), 0) << "teeth don't get through walls";
    EXPECT_EQ(Rules.DamageMultiplier(outside, WeaponType::Cannon), 1);
    EXPECT_EQ(Rules.RangeMultiplier(inside), 1.2);
    EXPECT_EQ(Rules.RangeMultiplier(outside), 1);
}

TEST_F(GarrisonRulesTests, WhereOnlyOneSideIsOpenNoTwoStandAtOneWindow) {
    Rules.FindExit = [](const WorldPosition&) { return WorldPosition{212, 0, 200}; };
    const auto soldiers = Hold(House, 4);
    EXPECT_EQ(Entity(soldiers[0]).Position, (WorldPosition{204, 0, 200}));
    for (std::size_t i = 0; i < soldiers.size(); ++i) {
        for (std::size_t j = 0; j < i; ++j) {
            EXPECT_GE(GroundDistance(Entity(soldiers[i]).Position, Entity(soldiers[j]).Position), 1);
        }
    }
}

TEST_F(GarrisonRulesTests, WhereOtherHousesStandAllAroundNobodyLooksOutOfThose) {
    Rules.FindExit = [](const WorldPosition&) { return WorldPosition{240, 0, 200}; };
    for (const EntityKey& soldier : Hold(House, 4)) {
        EXPECT_EQ(House.DistanceTo(Entity(soldier).Position), 0);
    }
}

TEST_F(GarrisonRulesTests, AFlameAtAnOccupantEmptiesOnlyHisStructure) {
    const auto inHouse = Hold(House, 2);
    const auto inHangar = Hold(Hangar, 1);
    Rules.OnImpact({250, 0, 200}, WeaponType::Flame, 100, 10, inHouse[1]);
    Rules.Tick();
    EXPECT_TRUE(IsOutside(inHouse[0]));
    EXPECT_TRUE(IsOutside(inHouse[1]));
    EXPECT_TRUE(Rules.IsGarrisoned(inHangar[0]));
    EXPECT_EQ(Entity(inHouse[0]).HitPoints, 120);
}

TEST_F(GarrisonRulesTests, ACollapseThrowsTheOccupantsOutHurt) {
    const auto soldiers = Hold(House, 2);
    SetHitPoints(soldiers[1], 20);
    Rules.OnImpact({200, 0, 193.5}, WeaponType::Bomb, 0, 100000, {});
    Rules.Tick();
    EXPECT_TRUE(House.IsRuin());
    EXPECT_TRUE(IsOutside(soldiers[0]));
    EXPECT_EQ(Entity(soldiers[0]).HitPoints, 30);
    EXPECT_EQ(Entity(soldiers[1]).HitPoints, 20);
    Hold(House, 1);
}

TEST_F(GarrisonRulesTests, AnOrderEmptiesTheStructureAndTheDeadMakeRoom) {
    const auto soldiers = Hold(House, 4);
    Authority.RemoveEntity(soldiers[0]);
    Rules.Tick();
    EXPECT_EQ(Entity(soldiers[1]).Position, House.SlotAt(0));
    const EntityKey friendly = AddSoldier(AllyOwner);
    EXPECT_TRUE(Rules.TryEnter(friendly, House));

    Rules.FindExit = [](const WorldPosition&) { return WorldPosition{220, 0, 200}; };
    Rules.Exit(std::vector{soldiers[2]});
    EXPECT_EQ(Entity(soldiers[1]).Position, (WorldPosition{220, 0, 200}));
    EXPECT_TRUE(Rules.IsGarrisoned(friendly)) << "nobody sends a friend out";
    Rules.Exit(std::vector{friendly});
    EXPECT_TRUE(Rules.TryEnter(AddSoldier(EnemyOwner), House)) << "it belongs to nobody now";
}

}  // namespace
}  // namespace Ordovan::Rules
