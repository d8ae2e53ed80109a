/*
 * Checks where buildings may stand and what placing one does. CheckPlacement answers with the
 * reason for a refusal, Place sends a real command through the router and so also pays, and
 * CanPlaceStartingAt looks at the ground without asking for prerequisites, credits or a base
 * nearby. Grant puts up the finished buildings that a test starts from. Positions are given in
 * cells 8 wide, while entities stand at world positions, and Grid, Economy and Authority must
 * agree after each success or failure.
 */
#include <gtest/gtest.h>

#include "ExpectFaults.h"
#include "Match/Economy/BuildReach.h"
#include "Rules/EconomyFixture.h"

namespace Ordovan::Rules {
namespace {

class BuildingPlacementTests : public ::testing::Test, protected EconomyFixture {
protected:
    // Without the handler the router would answer Unregistered to each Place.
    BuildingPlacementTests() { Router.RegisterHandler(CommandKind::PlaceBuilding, Buildings); }

    CommandResult Place(std::string type, int x, int z) {
        return Command(Player, CommandKind::PlaceBuilding, Payload::Placement{std::move(type), x, z});
    }
};

TEST_F(BuildingPlacementTests, ABuildingIsPaidStandsOnItsCellsAndIsUnfinished) {
    Grant(PlayerOwner, "ConstructionYard", {20, 20});
    ASSERT_EQ(Place("PowerPlant", 25, 20).Status, CommandStatus::Accepted);

    // The match starts with 5000 credits and a power plant costs 300, taken when it is placed and
    // not when it is finished.
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 4700);
    const BuildingSnapshot plant = Buildings.SnapshotBuildings().back();
    EXPECT_EQ(plant.DefinitionId, "PowerPlant");
    EXPECT_EQ(plant.Footprint, (CellRectangle{25, 20, 3, 3}));
    EXPECT_EQ(plant.Team, 1);
    EXPECT_FALSE(plant.IsBuilt);
    // An entity stands at the centre of its footprint: three cells from column 25 have their
    // middle at 26.5, and from row 20 at 21.5.
    EXPECT_EQ(Entity(plant.Key).Position, (WorldPosition{26.5 * 8, 0, 21.5 * 8}));
    // The far corner of the footprint, which shows that more than the first cell is taken.
    EXPECT_EQ(Grid.TryGetOccupant({27, 22}), plant.Key.Id);
    EXPECT_TRUE(Buildings.TakeCompleted().empty());
}

TEST_F(BuildingPlacementTests, RefusalsNameWhatIsMissing) {
    EXPECT_EQ(Buildings.CheckPlacement(PlayerOwner, "PowerPlant", {50, 50}), SafeRefusal::MissingPrerequisites);
    Grant(PlayerOwner, "ConstructionYard", {20, 20});
    // The enemy's power plant must not count towards the player's barracks.
    Grant(EnemyOwner, "PowerPlant", {60, 60});
    EXPECT_EQ(Buildings.CheckPlacement(PlayerOwner, "Barracks", {25, 20}), SafeRefusal::MissingPrerequisites);
    EXPECT_EQ(Buildings.CheckPlacement(PlayerOwner, "ConstructionYard", {25, 20}), SafeRefusal::MissingPrerequisites);
    EXPECT_EQ(Buildings.CheckPlacement(PlayerOwner, "Castle", {25, 20}), SafeRefusal::InvalidPlacement);

    // This leaves 299.5, half a credit short. With the half returned the player has exactly 300,
    // which is enough.
    ASSERT_TRUE(Economy.RemoveCredits(PlayerOwner, 4700.5));
    EXPECT_EQ(Buildings.CheckPlacement(PlayerOwner, "PowerPlant", {25, 20}), SafeRefusal::InsufficientCredits);
    Economy.AddCredits(PlayerOwner, 0.5);
    EXPECT_EQ(Buildings.CheckPlacement(PlayerOwner, "PowerPlant", {25, 20}), SafeRefusal::None);
}

TEST_F(BuildingPlacementTests, BuildingsStandNearTheirOwnersOthersButApart) {
    Grant(PlayerOwner, "ConstructionYard", {20, 20});  // columns 20 to 23
    // The yard ends at column 23. A plant at 24 would touch it, 25 and 26 leave one or two free
    // columns, and 27 leaves three, which is too far. Walls may touch but not overlap. The last
    // row would overflow if the width were simply added to the column, and must be refused all the
    // same.
    const struct {
        const char* Type;
        CellCoordinate Cell;
        SafeRefusal Refusal;
    } cases[] = {
        {"PowerPlant", {24, 20}, SafeRefusal::InvalidPlacement},
        {"PowerPlant", {24, 24}, SafeRefusal::InvalidPlacement},  // only the corners touch
        {"PowerPlant", {25, 20}, SafeRefusal::None},
        {"PowerPlant", {26, 20}, SafeRefusal::None},
        {"PowerPlant", {27, 20}, SafeRefusal::InvalidPlacement},
        {"Wall", {24, 20}, SafeRefusal::None},
        {"Wall", {23, 20}, SafeRefusal::InvalidPlacement},
        {"PowerPlant", {-1, 20}, SafeRefusal::InvalidPlacement},
        {"PowerPlant", {2147483647, 20}, SafeRefusal::InvalidPlacement},
    };
    for (const auto& [type, cell, refusal] : cases) {
        EXPECT_EQ(Buildings.CheckPlacement(PlayerOwner, type, cell), refusal)
            << type << " at " << cell.X << ", " << cell.Z;
    }
}

TEST_F(BuildingPlacementTests, WhateverLiesWithinTheRoomAroundABuildingIsNearEnough) {
    Grant(PlayerOwner, "ConstructionYard", {20, 20});
    constexpr int Size = 3;  // of a power plant
    const CellRectangle yard{20, 20, 4, 4};
    // These rectangles come from BuildReach.h, and the test holds the placement rules to them, so
    // a change on one side alone fails here.
    const CellRectangle room = BuildRoomOf(yard, Size, Size);
    const CellRectangle gap = BuildGapOf(yard);
    // Row 20 lies beside the yard throughout, so only the columns decide. The range covers both
    // sides and the yard itself.
    for (int x = 10; x < 35; ++x) {
        // The whole plant has to fit into the room, not just its first column. Right-hand ends are
        // exclusive.
        const bool isWithin = x >= room.X && x + Size <= room.X + room.Width;
        const bool isApart = x + Size <= gap.X || x >= gap.X + gap.Width;
        const SafeRefusal refusal = Buildings.CheckPlacement(PlayerOwner, "PowerPlant", {x, 20});
        EXPECT_EQ(refusal == SafeRefusal::None, isWithin && isApart) << "column " << x;
    }
}

TEST_F(BuildingPlacementTests, OnlyFinishedBuildingsWidenABase) {
    Grant(PlayerOwner, "ConstructionYard", {20, 20});
    // Too far from the yard, which allows column 26 at most, but near enough to something standing
    // around column 28.
    const CellCoordinate beyond{31, 20};
    for (const char* type : {"Wall", "Mine"}) {
        const EntityKey outpost = Grant(PlayerOwner, type, {28, 20});
        EXPECT_EQ(Buildings.CheckPlacement(PlayerOwner, "PowerPlant", beyond), SafeRefusal::InvalidPlacement) << type;
        // Cleared away so that the next outpost, and later the plant, can use the same cells.
        Buildings.DestroyBuilding(outpost);
    }
    // The plant covers columns 26 to 28, which leaves 29 and 30 free before column 31. The
    // distance is right from the start, so only finishing it can change the answer.
    ASSERT_EQ(Place("PowerPlant", 26, 20).Status, CommandStatus::Accepted);
    EXPECT_EQ(Buildings.CheckPlacement(PlayerOwner, "PowerPlant", beyond), SafeRefusal::InvalidPlacement);
    Buildings.ConstructionTick(60);
    EXPECT_EQ(Buildings.CheckPlacement(PlayerOwner, "PowerPlant", beyond), SafeRefusal::None);
}

TEST_F(BuildingPlacementTests, TheFirstBuildingMayStandAnywhere) {
    const EntityKey yard = Grant(PlayerOwner, "ConstructionYard", {20, 20});
    // The same cell is refused to a player with a base and allowed as a starting place, because
    // the latter does not ask for own buildings nearby.
    ASSERT_EQ(Buildings.CheckPlacement(PlayerOwner, "PowerPlant", {60, 60}), SafeRefusal::InvalidPlacement);
    ASSERT_TRUE(Buildings.CanPlaceStartingAt(PlayerOwner, "PowerPlant", {60, 60}));
    ASSERT_TRUE(Buildings.DestroyBuilding(yard));
    // Destroying a building frees its cells and removes its entity. A second try finds nothing and
    // says so.
    EXPECT_EQ(Grid.TryGetOccupant({20, 20}), std::nullopt);
    EXPECT_FALSE(Exists(yard));
    EXPECT_FALSE(Buildings.DestroyBuilding(yard));
}

TEST_F(BuildingPlacementTests, GroundUnitsMakeRoomAndAircraftStay) {
    Grant(PlayerOwner, "ConstructionYard", {20, 20});
    // The middle cell of the plant. The first ring around it, columns 25 to 27 and rows 20 to 22,
    // is all plant, so the nearest free cells lie in the second ring, which starts at its corner
    // 24, 19.
    const WorldPosition middle = TestGrid::At(26, 21);
    const EntityKey tank = AddUnit(PlayerOwner, middle.X, middle.Z);
    const EntityKey second = AddUnit(PlayerOwner, middle.X + 1, middle.Z);
    const EntityKey fighter = AddUnit(PlayerOwner, middle.X, middle.Z, "Fighter");
    // Stands outside the footprint, so it stays and makes that corner unavailable to the others.
    const EntityKey bystander = AddUnit(PlayerOwner, TestGrid::At(24, 19).X, TestGrid::At(24, 19).Z);
    ASSERT_EQ(Place("PowerPlant", 25, 20).Status, CommandStatus::Accepted);

    // The first corner of the second ring is taken, the next cell is not.
    EXPECT_EQ(Entity(tank).Position, TestGrid::At(24, 20));
    EXPECT_EQ(Entity(second).Position, TestGrid::At(24, 21));
    EXPECT_EQ(Entity(fighter).Position, middle);
    EXPECT_EQ(Entity(bystander).Position, TestGrid::At(24, 19));
}

TEST(BuildingPlacement, AUnitThatCannotLeaveKeepsTheBuildingAway) {
    EconomyFixture match({.Ground = [] {
        MapBlueprintParts ground = OpenGround();
        // A walled yard of three by three cells: 40 to 42.
        for (const auto& [x, z, width, height] :
             {CellRectangle{39, 39, 5, 1}, {39, 43, 5, 1}, {39, 40, 1, 3}, {43, 40, 1, 3}}) {
            // Obstacles are given by centre and size in world units: the wall of five cells from
            // column 39 is centred at 41.5 * 8 = 332 and is 40 wide.
            ground.Obstacles.push_back({ObstacleKind::Rock, "", (x + width * 0.5) * 8, (z + height * 0.5) * 8,
                                        width * 8.0, height * 8.0, 10, 0, true});
        }
        return ground;
    }()});
    // Without a unit the plant fits the yard exactly, so the refusal below can only be due to the
    // unit.
    ASSERT_TRUE(match.Buildings.CanPlaceStartingAt(0, "PowerPlant", {40, 40}));
    const WorldPosition inside = TestGrid::At(41, 41);
    match.AddUnit(EconomyFixture::PlayerOwner, inside.X, inside.Z);
    EXPECT_FALSE(match.Buildings.CanPlaceStartingAt(0, "PowerPlant", {40, 40}));
    // The derrick does not fill the yard, so the unit can step aside within the walls.
    EXPECT_TRUE(match.Buildings.CanPlaceStartingAt(0, "OilDerrick", {40, 40}));
}

TEST(BuildingPlacement, NothingIsBuiltOnCrystal) {
    EconomyFixture match({.Ground = [] {
        MapBlueprintParts ground = OpenGround();
        ground.ResourceFields = {{30, 30, 300, 300}};
        return ground;
    }()});
    // Placed at 29, 29 the derrick also covers the crystal's cell 30, 30. Right beside the crystal
    // it may stand.
    EXPECT_FALSE(match.Buildings.CanPlaceStartingAt(0, "OilDerrick", {29, 29}));
    EXPECT_TRUE(match.Buildings.CanPlaceStartingAt(0, "OilDerrick", {31, 30}));
    // Not even where it was.
    ASSERT_EQ(match.Economy.TryHarvest({30, 30}, 300), 300);
    // The field is now empty, yet its cell stays closed to buildings.
    EXPECT_FALSE(match.Buildings.CanPlaceStartingAt(0, "OilDerrick", {29, 29}));
}

TEST(BuildingPlacement, TheLimitCountsEverybodysBuildings) {
    EconomyFixture match({.Buildings = {.BuildingLimit = 2}});
    match.Grant(0, "OilDerrick", {10, 10});
    match.Grant(EconomyFixture::EnemyOwner, "OilDerrick", {20, 20});
    // The player owns nothing here; a neutral and a hostile building have used up the limit of
    // two. Starting buildings are bound by it as well.
    EXPECT_EQ(match.Buildings.CheckPlacement(EconomyFixture::PlayerOwner, "Wall", {30, 30}),
              SafeRefusal::BuildingLimit);
    EXPECT_FALSE(match.Buildings.TryCreateStartingBuilding(0, "OilDerrick", {30, 30}));
}

TEST(BuildingPlacement, TheSandboxOwnerBuildsAtOnceAndEverything) {
    constexpr std::int64_t owner = EconomyFixture::PlayerOwner;
    EconomyFixture match(
        {.Kind = MatchKind::Sandbox, .Buildings = BuildingRulesOptions::FromMode(MatchKind::Sandbox, owner)});
    // No building stands on the map, so only the privilege can replace the prerequisites. It
    // belongs to one owner, and the ally in the same match does not share it.
    EXPECT_EQ(match.Buildings.CheckPlacement(owner, "Airfield", {30, 30}), SafeRefusal::None);
    EXPECT_EQ(match.Buildings.CheckPlacement(EconomyFixture::AllyOwner, "Airfield", {30, 30}),
              SafeRefusal::MissingPrerequisites);

    match.Buildings.SetPrivileges(/*unlockTech=*/true, /*instant=*/true);
    match.Router.RegisterHandler(CommandKind::PlaceBuilding, match.Buildings);
    match.Command(match.Player, CommandKind::PlaceBuilding, Payload::Placement{"Airfield", 30, 30});
    // No ConstructionTick has run, so the airfield was finished by the placing itself and still
    // shows up among the completed ones.
    const auto finished = match.Buildings.TakeCompleted();
    ASSERT_EQ(finished.size(), 1u);
    EXPECT_EQ(finished[0].DefinitionId, "Airfield");
    EXPECT_TRUE(finished[0].IsBuilt);

    // Taking the privileges back restores the ordinary rules for the next building.
    match.Buildings.SetPrivileges(false, false);
    EXPECT_EQ(match.Buildings.CheckPlacement(owner, "Airfield", {30, 40}), SafeRefusal::MissingPrerequisites);
}

TEST_F(BuildingPlacementTests, AFullMatchTakesNoCreditsForWhatCannotStand) {
    ExpectFaults(1);
    Grant(PlayerOwner, "ConstructionYard", {20, 20});
    // Fills the match until it takes no more entities. The placement checks still pass, and the
    // command fails only when the building is to be added.
    while (Authority.TryAddEntity(EntityKind::Resource, "Crystal", 0, {1, 0, 1}, 0, 0, 1)) {
    }
    EXPECT_EQ(Place("PowerPlant", 25, 20).Status, CommandStatus::HandlerFailure);
    // The credits and the cells must be as before, although the failure comes in the middle of the
    // commit.
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 5000);
    EXPECT_EQ(Grid.TryGetOccupant({25, 20}), std::nullopt);
}

}  // namespace
}  // namespace Ordovan::Rules
