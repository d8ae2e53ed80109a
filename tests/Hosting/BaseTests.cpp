// What goes on in a base, as its player tells it: through orders, and seen as the player sees it.

#include <algorithm>
#include <gtest/gtest.h>

#include "Hosting/HostedMatch.h"

namespace Ordovan::Hosting {
namespace {

using namespace Match;

/// Crystal near the human's base, and some more across the map.
Rules::MatchSetup TwoFields() {
    MapBlueprintParts parts = SmallBattlefield();
    parts.ResourceFields.clear();
    for (int z = 18; z < 22; ++z) {
        parts.ResourceFields.push_back({20, z, 500, 500});
        parts.ResourceFields.push_back({40, z, 500, 500});
    }
    Rules::MatchSetup setup = SmallMatch();
    setup.Blueprint = std::make_shared<const MapBlueprint>(std::move(parts));
    return setup;
}

class BaseTests : public ::testing::Test, protected HostedMatch {
protected:
    BaseTests() : HostedMatch(TwoFields()) {
        Match.Start();
        Match.Rules().Economy.AddCredits(Human, 5000);
    }

    EntityKey Find(Name type) {
        const auto entities = Match.Rules().State().SnapshotEntities();
        const auto found = std::ranges::find_if(
            *entities, [&](const EntityState& entity) { return entity.Owner == Human && entity.DefinitionId == type; });
        return found->Key;
    }
    /// Nothing is known of one that hasn't had its first turn.
    HarvesterSnapshot Harvester(const EntityKey& key) {
        const auto known = Match.Rules().Harvesters.TryGetSnapshot(key);
        return known ? *known : HarvesterSnapshot();
    }
    /// Where the harvester takes crystal next, as the column of the map.
    int NextField(const EntityKey& harvester) {
        for (int seconds = 0; seconds < 120; ++seconds) {
            if (Harvester(harvester).IsHarvesting()) {
                return Harvester(harvester).TargetCell->X;
            }
            Play(1);
        }
        return -1;
    }
    /// Has begun to build it where there is room beside the base.
    EntityKey Place(Name type) {
        for (int cell = 0; cell < 32 * 32; ++cell) {
            const CellCoordinate corner{cell % 32, cell / 32};
            if (Match.Rules().Buildings.CheckPlacement(Human, type, corner) == SafeRefusal::None) {
                Order(CommandKind::PlaceBuilding, Payload::Placement{type.ToString(), corner.X, corner.Z});
                return Match.Rules().Buildings.SnapshotBuildings().back().Key;
            }
        }
        return {};
    }
    void PlayUntilUnloaded(const EntityKey& harvester) {
        for (int seconds = 0; seconds < 200 && Harvester(harvester).State != HarvesterState::Depositing; ++seconds) {
            Play(1);
        }
    }
};

TEST_F(BaseTests, HarvestersGoWhereTheyAreToldAndComeBackThere) {
    const EntityKey harvester = Find("Harvester");
    EXPECT_EQ(NextField(harvester), 20);
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, TestGrid::At(40, 19)});
    EXPECT_EQ(NextField(harvester), 40);
    PlayUntilUnloaded(harvester);
    EXPECT_EQ(NextField(harvester), 40);

    Order(CommandKind::Stop, Payload::Units{{harvester.Id}});
    const double cargo = Harvester(harvester).Cargo;
    Play(20);
    EXPECT_EQ(Harvester(harvester).Cargo, cargo);

    // Whoever gets out of the way goes on afterwards.
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, TestGrid::At(40, 19)});
    EXPECT_EQ(NextField(harvester), 40);
    Order(CommandKind::Scatter, Payload::Units{{harvester.Id}});
    Play(1);
    EXPECT_FALSE(Harvester(harvester).IsHarvesting());
    EXPECT_EQ(NextField(harvester), 40);
}

TEST_F(BaseTests, HarvestersThatAreSentToOtherCrystalOfTheirFieldGoOnWorking) {
    std::vector<std::int64_t> harvesters;
    for (const int row : {18, 20, 21}) {
        const WorldPosition crystal = TestGrid::At(20, row);
        harvesters.push_back(Add(Human, "Harvester", crystal.X, crystal.Z).Id);
    }
    Play(2);
    Order(CommandKind::Move, Payload::UnitsAt{harvesters, TestGrid::At(20, 19)});
    Play(8);
    for (const HarvesterSnapshot& harvester : Match.Rules().Harvesters.SnapshotHarvesters()) {
        EXPECT_NE(harvester.State, HarvesterState::Idle);
    }
}

TEST_F(BaseTests, AHarvesterThatFindsItsFieldEmptyWorksElsewhere) {
    const EntityKey harvester = Find("Harvester");
    for (int row = 18; row < 22; ++row) {
        Match.Rules().Economy.TryRemoveResourceCell({40, row});
    }
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, TestGrid::At(40, 19)});
    Play(15);
    EXPECT_EQ(NextField(harvester), 20);
}

TEST_F(BaseTests, AnEmptyHarvesterWaitsWhereItIsSentButNotAtARefinery) {
    const EntityKey harvester = Find("Harvester");
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, {250, 0, 300}});
    EXPECT_EQ(NextField(harvester), -1);
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, Entity(Find("Refinery")).Position});
    EXPECT_NE(NextField(harvester), -1);
}

TEST_F(BaseTests, AHarvesterThatFindsNoRefineryLeftWhereItIsSentGoesBackToWork) {
    const EntityKey harvester = Find("Harvester");
    ASSERT_NE(NextField(harvester), -1);
    const EntityKey refinery = Find("Refinery");
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, Entity(refinery).Position});
    Match.Rules().Buildings.DestroyBuilding(refinery);
    EXPECT_NE(NextField(harvester), -1);
}

TEST_F(BaseTests, AHarvesterThatEscapesWithoutARefineryGoesBackToWork) {
    const EntityKey harvester = Find("Harvester");
    ASSERT_NE(NextField(harvester), -1);
    Match.Rules().Buildings.DestroyBuilding(Find("Refinery"));
    Order(CommandKind::UseUnitAbility, Payload::UnitsAbility{{harvester.Id}});
    EXPECT_FALSE(Harvester(harvester).IsHarvesting());
    EXPECT_NE(NextField(harvester), -1);
}

TEST_F(BaseTests, AHarvesterThatItsPlayerSavesFromFireGoesBackToWork) {
    const EntityKey harvester = Find("Harvester");
    Play(1);
    Match.Rules().Combat.ApplyHazardDamage(harvester, 50, DamageCause::Cannon, {});
    Play(1);
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, {250, 0, 300}});
    EXPECT_NE(NextField(harvester), -1);
}

TEST_F(BaseTests, AHarvesterThatIsSentAwayFromABuggyGoesBackToWorkAlsoIfThatFollowsIt) {
    const EntityKey harvester = Find("Harvester");
    ASSERT_NE(NextField(harvester), -1);
    const WorldPosition field = Entity(harvester).Position;
    const EntityKey buggy = Add(Computer, "Humvee", field.X + 12, field.Z + 12);
    Match.Rules().Orders.Book.Give(buggy, {Rules::Task::Attack{harvester}});
    Play(3);
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, {250, 0, 300}});
    Play(20);
    Match.Rules().Combat.ApplyHazardDamage(buggy, 1000, DamageCause::Cannon, {});
    EXPECT_NE(NextField(harvester), -1);
}

TEST_F(BaseTests, WhoIsSentToABuildingWaitsUntilItIsFinished) {
    const EntityKey harvester = Find("Harvester");
    ASSERT_NE(NextField(harvester), -1);
    Play(2);
    Match.Rules().Buildings.DestroyBuilding(Find("Refinery"));
    const EntityKey refinery = Place("Refinery");
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, Entity(refinery).Position});
    PlayUntilUnloaded(harvester);
    EXPECT_EQ(Harvester(harvester).State, HarvesterState::Depositing);

    ASSERT_TRUE(Match.Rules().Buildings.TryCreateStartingBuilding(Human, "WarFactory", {24, 40}));
    Play(1);
    const WorldPosition depot = Entity(Place("ServiceDepot")).Position;
    const EntityKey tank = AddHurt(Human, "MediumTank", depot.X + 30, depot.Z + 30, 100);
    Order(CommandKind::Move, Payload::UnitsAt{{tank.Id}, depot});
    Order(CommandKind::Move, Payload::UnitsAt{{tank.Id}, {350, 0, 350}, true});
    Play(60);
    EXPECT_EQ(Entity(tank).HitPoints, Entity(tank).MaxHitPoints);
    EXPECT_GT(Entity(tank).Position.X, 340);
}

TEST_F(BaseTests, AHarvesterThatIsSelectedWithAnArmyGoesBackToWork) {
    const EntityKey harvester = Find("Harvester");
    const std::vector everybody{harvester.Id, Add(Human, "MediumTank", 200, 280).Id};
    Order(CommandKind::Move, Payload::UnitsAt{everybody, {250, 0, 300}});
    Play(3);
    EXPECT_EQ(Harvester(harvester).State, HarvesterState::ManualMove);
    EXPECT_NE(NextField(harvester), -1);
    Order(CommandKind::Stop, Payload::Units{everybody});
    EXPECT_NE(NextField(harvester), -1);
}

TEST_F(BaseTests, AHarvesterThatIsSentToTheDepotWithAHurtOneGoesBackToWork) {
    ASSERT_TRUE(Match.Rules().Buildings.TryCreateStartingBuilding(Human, "ServiceDepot", {24, 40}));
    const EntityKey harvester = Find("Harvester");
    const EntityKey hurt = AddHurt(Human, "Harvester", 200, 280, 600);
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id, hurt.Id}, TestGrid::At(25, 41)});
    EXPECT_NE(NextField(harvester), -1);
    EXPECT_NE(NextField(hurt), -1);
    EXPECT_EQ(Entity(hurt).HitPoints, Entity(hurt).MaxHitPoints);
}

TEST_F(BaseTests, AHarvesterDoesItsWorkWhereverItIsSentInTurn) {
    const EntityKey harvester = Find("Harvester");
    const WorldPosition far = TestGrid::At(40, 19);
    const WorldPosition home = Entity(Find("Refinery")).Position;
    const auto playUntil = [&](const auto& isSo) {
        for (int seconds = 0; seconds < 120 && !isSo(Harvester(harvester)); ++seconds) {
            Play(1);
        }
        return isSo(Harvester(harvester));
    };
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, far});
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, home, true});
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, {250, 0, 300}, true});
    EXPECT_EQ(NextField(harvester), 40);
    EXPECT_EQ(See()->OwnOrders->size(), 1u) << "its player still sees where it goes then";
    EXPECT_TRUE(playUntil([](const auto& it) { return it.Cargo == it.Capacity; }));
    EXPECT_TRUE(playUntil([](const auto& it) { return it.State == HarvesterState::Depositing; }));
    EXPECT_TRUE(playUntil([](const auto& it) { return it.Cargo == 0; }));
    Play(40);
    EXPECT_LT(GroundDistance(Entity(harvester).Position, {250, 0, 300}), 5);
}

TEST_F(BaseTests, AHarvesterUnloadsBetweenTheFieldsOfATour) {
    const EntityKey harvester = Find("Harvester");
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, TestGrid::At(40, 19)});
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, TestGrid::At(20, 19), true});
    EXPECT_EQ(NextField(harvester), 40);
    PlayUntilUnloaded(harvester);
    EXPECT_EQ(See()->OwnOrders->size(), 1u) << "it has yet to see the other field";
    EXPECT_EQ(NextField(harvester), 20);
}

TEST_F(BaseTests, AHarvesterUnderFireDrivesHomeAndComesBackLater) {
    const EntityKey harvester = Find("Harvester");
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, TestGrid::At(40, 19)});
    ASSERT_EQ(NextField(harvester), 40);
    // Somebody whom nobody sees.
    Match.Rules().Combat.ApplyHazardDamage(harvester, 112, DamageCause::Cannon, {});
    Play(1);
    EXPECT_TRUE(Harvester(harvester).IsHarvesting()) << "a single shell from afar";
    Match.Rules().Combat.ApplyHazardDamage(harvester, 112, DamageCause::Cannon, {});
    Play(1);
    EXPECT_EQ(Harvester(harvester).State, HarvesterState::ReturningToRefinery);
    EXPECT_LT(Harvester(harvester).Cargo, Harvester(harvester).Capacity);
    EXPECT_LT(NextField(harvester), 30);
    const auto isBack = [&] { return Harvester(harvester).IsHarvesting() && Harvester(harvester).TargetCell->X > 30; };
    for (int seconds = 0; seconds < 180 && !isBack(); ++seconds) {
        Play(1);
    }
    EXPECT_TRUE(isBack());
}

TEST_F(BaseTests, TroopsDriveOffWhoKeepsAHarvesterFromItsWork) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const EntityKey harvester = Find("Harvester");
    ASSERT_EQ(NextField(harvester), 20);
    const WorldPosition field = Entity(harvester).Position;
    Add(Human, "MediumTank", field.X - 80, field.Z - 60);
    // He stands too far away to shoot at it by himself, and near enough to keep it away.
    const EntityKey soldier = Add(Computer, "Grenadier", field.X + 37, field.Z);
    Match.Rules().Combat.ApplyHazardDamage(harvester, 224, DamageCause::Cannon, {});
    Play(25);
    EXPECT_FALSE(Exists(soldier));
    EXPECT_LT(NextField(harvester), 30);
}

TEST_F(BaseTests, AHarvesterWhoseFieldASoldierHoldsWorksElsewhere) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const EntityKey harvester = Find("Harvester");
    ASSERT_EQ(NextField(harvester), 20);
    const WorldPosition field = Entity(harvester).Position;
    // He follows it a little way home, and comes back.
    Add(Computer, "Grenadier", field.X + 15, field.Z);
    Play(25);
    const double hitPoints = Entity(harvester).HitPoints;
    EXPECT_LT(hitPoints, Entity(harvester).MaxHitPoints);
    EXPECT_GT(NextField(harvester), 30);
    PlayUntilUnloaded(harvester);
    EXPECT_GE(Entity(harvester).HitPoints, hitPoints);
}

TEST_F(BaseTests, AHarvesterThatIsDrivenFromItsDockUnloadsElsewhere) {
    const EntityKey harvester = Find("Harvester");
    ASSERT_TRUE(Match.Rules().Buildings.TryCreateStartingBuilding(Human, "Refinery", {42, 18}));
    PlayUntilUnloaded(harvester);
    ASSERT_GT(Harvester(harvester).Cargo, 400);
    const WorldPosition dock = Entity(harvester).Position;
    for (const double aside : {-4, 0, 4}) {
        Add(Computer, "RocketSoldier", dock.X + 20, dock.Z + aside);
    }
    Play(5);
    ASSERT_GT(Harvester(harvester).Cargo, 0);
    Play(30);
    EXPECT_LT(Harvester(harvester).Cargo, 100);
    EXPECT_TRUE(Exists(harvester));
}

TEST_F(BaseTests, AHarvesterFleesFromARefineryThatIsUnderFireToo) {
    const EntityKey harvester = Find("Harvester");
    const double home = Entity(Find("Refinery")).Position.X;
    ASSERT_TRUE(Match.Rules().Buildings.TryCreateStartingBuilding(Human, "Refinery", {42, 18}));
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, TestGrid::At(40, 19)});
    ASSERT_EQ(NextField(harvester), 40);
    for (int shot = 0; shot < 2; ++shot) {
        Match.Rules().Combat.ApplyHazardDamage(harvester, 112, DamageCause::Cannon, {});
        Play(1);
    }
    PlayUntilUnloaded(harvester);
    EXPECT_NEAR(Entity(harvester).Position.X, home, 40);
}

TEST_F(BaseTests, AHarvesterLeavesARefineryUnderFireAndUnloadsWhenItIsOver) {
    const EntityKey harvester = Find("Harvester");
    PlayUntilUnloaded(harvester);
    ASSERT_GT(Harvester(harvester).Cargo, 400);
    const WorldPosition dock = Entity(harvester).Position;
    const std::vector rocketeers{Add(Computer, "RocketSoldier", dock.X + 18, dock.Z),
                                 Add(Computer, "RocketSoldier", dock.X + 22, dock.Z),
                                 Add(Computer, "RocketSoldier", dock.X + 20, dock.Z + 5)};
    Play(8);
    ASSERT_TRUE(Exists(harvester));
    EXPECT_GT(Harvester(harvester).Cargo, 0) << "they still wait for it there";
    for (const EntityKey& rocketeer : rocketeers) {
        Match.Rules().Combat.ApplyHazardDamage(rocketeer, 1e9, DamageCause::Lightning, {});
    }
    PlayUntilUnloaded(harvester);
    Play(10);
    EXPECT_LT(Harvester(harvester).Cargo, 100);
}

TEST_F(BaseTests, HarvestersDriveAroundATowerThatHasShotAtThem) {
    for (int x = 40; x < 56; x += 4) {
        ASSERT_TRUE(Match.Rules().Buildings.TryCreateStartingBuilding(Computer, "PowerPlant", {x, 44}));
    }
    const EntityKey harvester = Find("Harvester");
    const EntityKey tower = Match.Rules().Buildings.TryCreateStartingBuilding(Computer, "GuardTower", {28, 18}).value();
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, TestGrid::At(40, 19)});
    ASSERT_EQ(NextField(harvester), 40);
    EXPECT_LT(Entity(harvester).HitPoints, Entity(harvester).MaxHitPoints);
    double nearest = 1000;
    const auto follow = [&](HarvesterState until) {
        for (int seconds = 0; seconds < 100 && Harvester(harvester).State != until; ++seconds) {
            Play(1);
            nearest = std::min(nearest, GroundDistance(Entity(harvester).Position, Entity(tower).Position));
        }
    };
    follow(HarvesterState::Depositing);
    follow(HarvesterState::Harvesting);
    EXPECT_EQ(Harvester(harvester).TargetCell->X, 40);
    EXPECT_GT(nearest, BuildingDefinitions::Get("GuardTower").DefenseRange);
}

TEST_F(BaseTests, HarvestersDontComeBackToATowerThatHasDrivenOneOff) {
    const EntityKey harvester = Find("Harvester");
    ASSERT_EQ(NextField(harvester), 20);
    const EntityKey tower =
        Match.Rules().Buildings.TryCreateStartingBuilding(Computer, "AntiTankBunker", {22, 20}).value();
    Play(30);
    const double hitPoints = Entity(harvester).HitPoints;
    EXPECT_LT(hitPoints, Entity(harvester).MaxHitPoints);
    Play(390);
    EXPECT_GT(NextField(harvester), 30);
    EXPECT_GE(Entity(harvester).HitPoints, hitPoints);

    Match.Rules().Buildings.DestroyBuilding(tower);
    PlayUntilUnloaded(harvester);
    EXPECT_LT(NextField(harvester), 30);
}

TEST_F(BaseTests, NewHarvestersHeedARallyPointOnCrystal) {
    const EntityKey refinery = Find("Refinery");
    Order(CommandKind::SetRallyPoint, Payload::BuildingAt{refinery, TestGrid::At(40, 19)});
    Order(CommandKind::ProduceUnit, Payload::Production{refinery, "Harvester"});
    const EntityKey first = Find("Harvester");
    Play(30);
    const auto harvesters = Match.Rules().Harvesters.SnapshotHarvesters();
    const auto fresh = std::ranges::find_if(harvesters, [&](const HarvesterSnapshot& harvester) {
        return harvester.Owner == Human && harvester.Key != first;
    });
    ASSERT_NE(fresh, harvesters.end());
    EXPECT_EQ(NextField(fresh->Key), 40);
}

TEST_F(BaseTests, NewSoldiersFightOnTheirWayToTheRallyPoint) {
    const EntityKey barracks = Match.Rules().Buildings.TryCreateStartingBuilding(Human, "Barracks", {20, 30}).value();
    const EntityKey enemy = Add(Computer, "Medic", 300, 262);
    const WorldPosition rally{420, 0, 260};
    Order(CommandKind::SetRallyPoint, Payload::BuildingAt{barracks, rally});
    Order(CommandKind::ProduceUnit, Payload::Production{barracks, "Minigunner"});
    Play(50);
    EXPECT_FALSE(Exists(enemy));
    EXPECT_LT(GroundDistance(Entity(Find("Minigunner")).Position, rally), 5);
}

TEST_F(BaseTests, ANewEngineerTakesTheDerrickThatIsHisRallyPoint) {
    const EntityKey barracks = Match.Rules().Buildings.TryCreateStartingBuilding(Human, "Barracks", {24, 6}).value();
    const EntityKey derrick = Match.Rules().Buildings.TryCreateStartingBuilding(0, "OilDerrick", {24, 31}).value();
    Play(1);
    Order(CommandKind::SetRallyPoint, Payload::BuildingAt{barracks, Entity(derrick).Position});
    Order(CommandKind::ProduceUnit, Payload::Production{barracks, "Engineer"});
    Play(25);
    EXPECT_EQ(Entity(derrick).Owner, Human);
}

TEST_F(BaseTests, NewSoldiersGuardCrystalFromBesideIt) {
    const EntityKey barracks = Match.Rules().Buildings.TryCreateStartingBuilding(Human, "Barracks", {24, 6}).value();
    Play(1);
    const WorldPosition rally = TestGrid::At(20, 20);
    Order(CommandKind::SetRallyPoint, Payload::BuildingAt{barracks, rally});
    Order(CommandKind::ProduceUnit, Payload::Production{barracks, "Minigunner"});
    Play(30);
    const EntityState soldier = Entity(Find("Minigunner"));
    EXPECT_LT(GroundDistance(soldier.Position, rally), 20);
    EXPECT_EQ(soldier.HitPoints, soldier.MaxHitPoints);
}

TEST_F(BaseTests, NewTanksComeOutWhereTheyCanGetAway) {
    const EntityKey factory = Match.Rules().Buildings.TryCreateStartingBuilding(Human, "WarFactory", {24, 40}).value();
    // There is room before the gates, but no way out.
    for (const CellRectangle& wall : {CellRectangle{23, 37, 7, 1}, {23, 38, 1, 2}, {29, 38, 1, 2}}) {
        ASSERT_TRUE(Match.Rules().Grid.TryReserveFootprint(wall, 9000));
    }
    Play(1);
    const WorldPosition rally{400, 0, 400};
    Order(CommandKind::SetRallyPoint, Payload::BuildingAt{factory, rally});
    Order(CommandKind::ProduceUnit, Payload::Production{factory, "MediumTank"});
    Play(50);
    EXPECT_LT(GroundDistance(Entity(Find("MediumTank")).Position, rally), 10);
}

TEST_F(BaseTests, WallsAroundTheNearestCrystalSendHarvestersElsewhere) {
    const EntityKey harvester = Find("Harvester");
    for (int along = 16; along < 24; ++along) {
        for (const CellCoordinate cell : {CellCoordinate{18, along},
                                          {22, along},
                                          {along + 2 < 22 ? along + 2 : 21, 16},
                                          {along + 2 < 22 ? along + 2 : 21, 23}}) {
            Match.Rules().Buildings.TryCreateStartingBuilding(Human, "Wall", cell);
        }
    }
    EXPECT_EQ(NextField(harvester), 40);
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, TestGrid::At(20, 19)});
    Play(30);
    EXPECT_EQ(NextField(harvester), 40) << "also one that was sent there";
}

TEST_F(BaseTests, WallsPushOwnTroopsAsideButNoEnemies) {
    const EntityKey tank = Add(Computer, "HeavyTank", 0, 0);
    const EntityKey soldier = Add(Human, "Minigunner", 0, 0);
    const auto placeUnder = [&](const EntityKey& unit) {
        for (int cell = 0; cell < 32 * 32; ++cell) {
            const CellCoordinate place{cell % 32, cell / 32};
            if (Match.Rules().Buildings.CheckPlacement(Human, "Wall", place) == SafeRefusal::None) {
                EntityState there = Entity(unit);
                there.Position = TestGrid::At(place.X, place.Z);
                Match.Rules().Authority.TryUpdateEntity(there);
                Order(CommandKind::PlaceBuilding, Payload::Placement{"Wall", place.X, place.Z});
                return Match.Rules().Grid.TryGetOccupant(place).has_value();
            }
        }
        return false;
    };
    EXPECT_TRUE(placeUnder(soldier));
    EXPECT_FALSE(placeUnder(tank));
    EXPECT_EQ(Feedback.TakeAnswers().back().Result.Reason, SafeRefusal::InvalidPlacement);
}

TEST_F(BaseTests, AConstructionVehicleUnfoldsOnItsWay) {
    const EntityKey vehicle = Add(Human, "MCV", 250, 300);
    Order(CommandKind::Move, Payload::UnitsAt{{vehicle.Id}, {350, 0, 300}});
    Play(2);
    const auto countBuildings = [this] { return Match.Rules().Buildings.SnapshotBuildings().size(); };
    const std::size_t before = countBuildings();
    const EntityKey tank = Add(Human, "MediumTank", 250, 310);
    Order(CommandKind::UseUnitAbility, Payload::UnitsAbility{{tank.Id}, "DeployMcv"});
    EXPECT_EQ(Feedback.TakeAnswers().back().Result.Reason, SafeRefusal::MissingPrerequisites);
    Order(CommandKind::UseUnitAbility, Payload::UnitsAbility{{tank.Id, vehicle.Id}, "DeployMcv"});
    EXPECT_FALSE(Exists(vehicle));
    EXPECT_EQ(countBuildings(), before + 1);
}

TEST_F(BaseTests, AConstructionVehicleWithoutRoomUnfoldsAFewStepsAway) {
    const WorldPosition crystal = TestGrid::At(31, 32);
    const EntityKey vehicle = Add(Human, "MCV", 200, 260);
    Order(CommandKind::Move, Payload::UnitsAt{{vehicle.Id}, crystal});
    Order(CommandKind::UseUnitAbility, Payload::UnitsAbility{{vehicle.Id}, "DeployMcv", true});
    Play(30);
    EXPECT_FALSE(Exists(vehicle));
    const EntityState yard = Entity(Match.Rules().Buildings.SnapshotBuildings().back().Key);
    EXPECT_EQ(yard.DefinitionId, "ConstructionYard");
    EXPECT_LT(GroundDistance(yard.Position, crystal), 40);
}

TEST_F(BaseTests, AConstructionVehicleUnfoldsWhereItsArmyIsSentAndNotOnTheWay) {
    const WorldPosition place{400, 0, 300};
    const EntityKey vehicle = Add(Human, "MCV", 200, 300);
    const std::vector army{vehicle.Id, Add(Human, "MediumTank", 220, 300).Id};
    Order(CommandKind::AttackMove, Payload::UnitsAt{army, place});
    Order(CommandKind::UseUnitAbility, Payload::UnitsAbility{{vehicle.Id}, "DeployMcv", true});
    Play(35);
    EXPECT_FALSE(Exists(vehicle));
    EXPECT_LT(GroundDistance(Entity(Match.Rules().Buildings.SnapshotBuildings().back().Key).Position, place), 20);
}

TEST_F(BaseTests, SellingAFactoryBringsItsUnpaidWorkBack) {
    const EntityKey barracks = Match.Rules().Buildings.TryCreateStartingBuilding(Human, "Barracks", {24, 6}).value();
    const auto credits = [&] { return Pictures.Take()->Economy.Credits; };
    Play(1);
    const double before = credits();
    for (int soldier = 0; soldier < 5; ++soldier) {
        Order(CommandKind::ProduceUnit, Payload::Production{barracks, "Minigunner"});
    }
    EXPECT_LT(credits(), before);
    Order(CommandKind::SellBuilding, Payload::Entity{barracks});
    Play(1);
    // All but what the first soldier had cost by then.
    EXPECT_GT(credits(),
              before + BuildingDefinitions::Get("Barracks").Cost / 2 - UnitDefinitions::Get("Minigunner").Cost);
}

}  // namespace
}  // namespace Ordovan::Hosting
