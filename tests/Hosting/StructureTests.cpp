// Bridges, ruins and derricks as players fight over them: orders, rules and paths work together.

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <numbers>

#include "Hosting/HostedMatch.h"
#include "Match/Map/FindAround.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

class BridgeScene : public ::testing::Test, protected HostedMatch {
protected:
    BridgeScene() : HostedMatch(RiverMatch()) {
        Match.Start();
        Match.Rules().Visibility.SetSandboxReveal(1, true);
    }

    std::vector<BridgeSnapshot> Bridges() { return Match.Rules().Bridges.Snapshot(); }
    /// On the left bridge's side of the river that `way` points to.
    WorldPosition Bank(double way) {
        const WorldPosition middle = Bridges().front().Center;
        return {middle.X, 0, middle.Z + way};
    }
    std::vector<std::int64_t> AddGroup(Name type, int count, const WorldPosition& place) {
        std::vector<std::int64_t> ids;
        for (int i = 0; i < count; ++i) {
            ids.push_back(Add(Human, type, place.X - 12 + i % 6 * 5, place.Z - 10 + i / 6 * 5).Id);
        }
        return ids;
    }
    int CountBeyondRiver(const std::vector<std::int64_t>& ids) {
        return static_cast<int>(std::ranges::count_if(ids, [&](std::int64_t id) {
            const auto unit =
                Match.Rules().State().TryGetEntity({Match.Rules().Stamp().MatchUid, EntityKind::Unit, id});
            return unit && unit->Position.Z > Bridges().front().Center.Z + 20;
        }));
    }
};

TEST_F(BridgeScene, WhoeverCantShootABridgeDownStaysOffIt) {
    auto group = AddGroup("MediumTank", 1, Bank(-70));
    const auto medic = AddGroup("Medic", 1, Bank(-90));
    group.push_back(medic.front());
    const EntityKey key{Match.Rules().Stamp().MatchUid, EntityKind::Unit, medic.front()};
    const WorldPosition from = Entity(key).Position;
    Order(CommandKind::AttackStructure, Payload::UnitsAt{group, Bridges().front().Center});
    Play(10);
    EXPECT_GT(Entity(key).Position.Z, from.Z + 20) << "he comes along";
    EXPECT_FALSE(Match.Rules().Bridges.IsOnDeck(Entity(key).Position));
    Order(CommandKind::AttackStructure, Payload::UnitsAt{medic, Bridges().front().Center});
    EXPECT_EQ(Feedback.TakeAnswers().back().Result.Reason, SafeRefusal::OutOfTheirPower);
}

TEST_F(BridgeScene, WhoIsSentIntoTheRiverOrToABrokenBridgeWaitsOnThisBank) {
    const WorldPosition middle = Bridges().front().Center;
    Match.Rules().Bridges.Find(middle, 1)->TakeHit(1e6);
    Play(1);
    const auto tanks = AddGroup("MediumTank", 6, Bank(-70));
    for (const double aside : {0, 60}) {
        Order(CommandKind::EnterStructure, Payload::UnitsAt{tanks, {middle.X + aside, 0, middle.Z + 8}});
        Play(12);
        for (const std::int64_t id : tanks) {
            const WorldPosition tank = Entity({Match.Rules().Stamp().MatchUid, EntityKind::Unit, id}).Position;
            EXPECT_LT(GroundDistance(tank, {middle.X + aside, 0, middle.Z - 40}), 35) << aside;
        }
    }
}

TEST_F(BridgeScene, SoldiersWaitForABridgeBesideCrystalAndThenAllGoOn) {
    for (const BridgeSnapshot& bridge : Bridges()) {
        Match.Rules().Bridges.Find(bridge.Center, 1)->TakeHit(1e6);
    }
    Play(1);
    const auto soldiers = AddGroup("Minigunner", 8, Bank(-90));
    const WorldPosition beyond = Bank(90);
    Order(CommandKind::AttackMove, Payload::UnitsAt{soldiers, beyond});
    // On this side, crystal grows across from there.
    Order(CommandKind::AttackMove, Payload::UnitsAt{soldiers, {beyond.X + 60, 0, beyond.Z}, true});
    Play(30);
    for (const std::int64_t id : soldiers) {
        EXPECT_GT(Entity({Match.Rules().Stamp().MatchUid, EntityKind::Unit, id}).HitPoints, 45);
    }
    Match.Rules().Bridges.Find(Bridges().front().Center, 1)->Rebuild();
    Play(40);
    EXPECT_EQ(CountBeyondRiver(soldiers), 8);
}

TEST_F(BridgeScene, WhoLeavesHarmfulGroundGoesOnWaitingForTheBridge) {
    for (const BridgeSnapshot& bridge : Bridges()) {
        Match.Rules().Bridges.Find(bridge.Center, 1)->TakeHit(1e6);
    }
    const auto soldier = AddGroup("Minigunner", 1, Bank(-80));
    const EntityKey key{Match.Rules().Stamp().MatchUid, EntityKind::Unit, soldier.front()};
    Order(CommandKind::Move, Payload::UnitsAt{soldier, Bank(90)});
    Play(20);
    const WorldPosition clean{Entity(key).Position.X, 0, Entity(key).Position.Z - 24};
    Match.Rules().Orders.Movement.StepAside(key, clean);
    Play(10);
    EXPECT_LT(GroundDistance(Entity(key).Position, clean), 6);
    Match.Rules().Bridges.Find(Bridges().front().Center, 1)->Rebuild();
    Play(20);
    EXPECT_EQ(CountBeyondRiver(soldier), 1);
}

TEST_F(BridgeScene, GunshipsStayWithAnArmyThatWaitsForABridge) {
    for (const BridgeSnapshot& bridge : Bridges()) {
        Match.Rules().Bridges.Find(bridge.Center, 1)->TakeHit(1e6);
    }
    auto army = AddGroup("MediumTank", 6, Bank(-150));
    const auto gunships = AddGroup("Gunship", 2, Bank(-150));
    army.insert(army.end(), gunships.begin(), gunships.end());
    Order(CommandKind::AttackMove, Payload::UnitsAt{army, Bank(200)});
    Play(60);
    const auto distanceToGoal = [&](std::int64_t id) {
        return GroundDistance(Entity({Match.Rules().Stamp().MatchUid, EntityKind::Unit, id}).Position, Bank(200));
    };
    EXPECT_GT(distanceToGoal(gunships.front()), 150);
    Match.Rules().Bridges.Find(Bridges().front().Center, 1)->Rebuild();
    Play(40);
    for (const std::int64_t unit : army) {
        EXPECT_LT(distanceToGoal(unit), 30);
    }
}

TEST_F(BridgeScene, WhoMeetsBesideABridgeLeavesItFree) {
    const BridgeSnapshot bridge = Bridges().front();
    const auto tanks = AddGroup("MediumTank", 18, Bank(-70));
    Order(CommandKind::Move, Payload::UnitsAt{tanks, {bridge.Center.X + bridge.SizeX / 2 + 6, 0, Bank(-34).Z}});
    Play(12);
    for (const std::int64_t id : tanks) {
        const WorldPosition tank = Entity({Match.Rules().Stamp().MatchUid, EntityKind::Unit, id}).Position;
        EXPECT_LT(tank.Z, bridge.Center.Z - bridge.SizeZ / 2 + 1);
    }
}

TEST_F(BridgeScene, AGroupCrossesShootsTheBridgeDownAndItsEngineerRebuildsIt) {
    const auto tanks = AddGroup("MediumTank", 30, Bank(-70));
    Order(CommandKind::Move, Payload::UnitsAt{tanks, Bank(90)});
    Play(60);
    EXPECT_EQ(CountBeyondRiver(tanks), 30);

    const std::vector<std::int64_t> platoon(tanks.begin(), tanks.begin() + 10);
    for (const BridgeSnapshot& bridge : Bridges()) {
        Order(CommandKind::AttackStructure, Payload::UnitsAt{platoon, bridge.Center});
        Play(90);
    }
    EXPECT_TRUE(std::ranges::all_of(Bridges(), &BridgeSnapshot::Destroyed));
    EXPECT_EQ(CountBeyondRiver(tanks), 30) << "nobody stood on what he shot down";

    const auto engineer = AddGroup("Engineer", 1, Bank(-50));
    const auto riflemen = AddGroup("Minigunner", 6, Bank(-70));
    Order(CommandKind::Move, Payload::UnitsAt{riflemen, Bank(60)});
    Play(40);
    EXPECT_EQ(CountBeyondRiver(riflemen), 0);
    for (const std::int64_t rifleman : riflemen) {
        EXPECT_GT(Entity({Match.Rules().Stamp().MatchUid, EntityKind::Unit, rifleman}).Position.Z, Bank(-40).Z)
            << "they go as far as the bank";
    }

    Order(CommandKind::EnterStructure, Payload::UnitsAt{engineer, Bridges().front().Center});
    Play(20);
    EXPECT_FALSE(Bridges().front().Destroyed);
    Play(15);
    EXPECT_EQ(CountBeyondRiver(riflemen), 6) << "they have not forgotten where they were sent";
}

TEST_F(BridgeScene, AnArmyOf500GetsThroughOneBridge) {
    MatchRules& rules = Match.Rules();
    const auto bridges = Bridges();
    std::for_each(bridges.begin() + 1, bridges.end(),
                  [&](const BridgeSnapshot& bridge) { rules.Bridges.Find(bridge.Center, 1)->TakeHit(1e6); });
    Play(1);

    // Four on each free cell, the nearest to the bridge first.
    std::vector<std::int64_t> army;
    const CellCoordinate start = rules.Grid.WorldToCell(Bank(-80)).value();
    for (int ring = 0; army.size() < 500; ++ring) {
        FindAround(start, ring, ring, [&](CellCoordinate cell) {
            const auto middle = rules.Grid.CellToWorld(cell);
            if (middle && middle->Z < Bank(-40).Z && rules.Grid.IsWalkableFor(cell, true)) {
                for (int unit = 0; unit < 4 && army.size() < 500; ++unit) {
                    army.push_back(Add(Human, army.size() % 3 == 0 ? "MediumTank" : "Minigunner",
                                       middle->X - 2 + unit % 2 * 4, middle->Z - 2 + unit / 2 * 4)
                                       .Id);
                }
            }
            return false;
        });
    }
    for (std::size_t first = 0; first < army.size(); first += CoreLimits::MaxSelection) {
        const std::size_t last = std::min(army.size(), first + CoreLimits::MaxSelection);
        const std::vector<std::int64_t> company(army.begin() + static_cast<std::ptrdiff_t>(first),
                                                army.begin() + static_cast<std::ptrdiff_t>(last));
        Order(CommandKind::Move, Payload::UnitsAt{company, Bank(100)});
    }
    Play(45);
    EXPECT_EQ(CountBeyondRiver(army), 500);
    const auto isOnTheWay = [&](std::int64_t id) {
        return rules.Orders.Movement.HasMoveTarget({rules.Stamp().MatchUid, EntityKind::Unit, id});
    };
    EXPECT_EQ(std::ranges::count_if(army, isOnTheWay), 0);
}

TEST_F(BridgeScene, WhoeverIsToBoardOrCaptureWaitsForAWay) {
    MatchRules& rules = Match.Rules();
    const auto tear = [&](const BridgeSnapshot& bridge) { rules.Bridges.Find(bridge.Center, 1)->TakeHit(1e6); };
    std::ranges::for_each(Bridges(), tear);
    const CellCoordinate beyond = rules.Grid.WorldToCell(Bank(70)).value();
    const EntityKey derrick = rules.Buildings.TryCreateStartingBuilding(0, "OilDerrick", beyond).value();
    const EntityKey carrier = Add(Human, "APC", Bank(50).X, Bank(50).Z);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{AddGroup("Engineer", 1, Bank(-50)), derrick});
    Order(CommandKind::LoadTransport, Payload::UnitsTarget{AddGroup("Minigunner", 1, Bank(-60)), carrier});
    Play(60);
    EXPECT_EQ(Entity(derrick).Owner, 0);

    Order(CommandKind::EnterStructure, Payload::UnitsAt{AddGroup("Engineer", 1, Bank(-50)), Bridges().front().Center});
    Play(60);
    EXPECT_EQ(Entity(derrick).Owner, Human);
    EXPECT_EQ(rules.Passengers.Count(), 1);
}

TEST_F(BridgeScene, WhoWaitsForAWayDefendsHimselfOrDoesWhatElseHeIsTold) {
    MatchRules& rules = Match.Rules();
    const auto build = [&](double way) {
        return rules.Buildings.TryCreateStartingBuilding(Computer, "PowerPlant", *rules.Grid.WorldToCell(Bank(way)))
            .value();
    };
    for (const BridgeSnapshot& bridge : Bridges()) {
        rules.Bridges.Find(bridge.Center, 1)->TakeHit(1e6);
    }
    const EntityKey beyond = build(80);
    const EntityKey near = build(-150);
    const auto tanks = AddGroup("MediumTank", 4, Bank(-80));
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{tanks, beyond});
    Play(12);
    const WorldPosition tank = Entity({rules.Stamp().MatchUid, EntityKind::Unit, tanks.front()}).Position;
    const EntityKey enemy = Add(Computer, "Humvee", tank.X, tank.Z - 15);
    Play(8);
    EXPECT_FALSE(Exists(enemy));

    Order(CommandKind::AttackTarget, Payload::UnitsTarget{tanks, beyond});
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{tanks, near, true});
    Play(30);
    EXPECT_FALSE(Exists(near));
    EXPECT_TRUE(Exists(beyond));
}

TEST_F(BridgeScene, WhatIsToBeDoneBeyondTheRiverIsNotDoneOnThisBank) {
    for (const BridgeSnapshot& bridge : Bridges()) {
        Match.Rules().Bridges.Find(bridge.Center, 1)->TakeHit(1e6);
    }
    Play(1);
    const auto vehicle = AddGroup("MCV", 1, Bank(-60));
    Order(CommandKind::Move, Payload::UnitsAt{vehicle, Bank(100)});
    Order(CommandKind::UseUnitAbility, Payload::UnitsAbility{vehicle, "DeployMcv", true});
    Play(20);
    ASSERT_TRUE(Exists({Match.Rules().Stamp().MatchUid, EntityKind::Unit, vehicle.front()}));
    Match.Rules().Bridges.Find(Bridges().front().Center, 1)->Rebuild();
    Play(40);
    const EntityState yard = Entity(Match.Rules().Buildings.SnapshotBuildings().back().Key);
    EXPECT_EQ(yard.DefinitionId, "ConstructionYard");
    EXPECT_LT(GroundDistance(yard.Position, Bank(100)), 40);
}

TEST_F(BridgeScene, WhoStandsOnTheBridgeThatHeIsToShootDownGetsOffFirst) {
    const WorldPosition middle = Bridges().front().Center;
    auto army = AddGroup("HeavyTank", 6, middle);
    army.push_back(Add(Human, "Medic", middle.X + 3, middle.Z + 4).Id);
    army.push_back(Add(Human, "AttackDog", middle.X - 3, middle.Z + 4).Id);
    army.push_back(AddGroup("MediumTank", 1, Bank(90)).front());
    Order(CommandKind::AttackStructure, Payload::UnitsAt{army, middle});
    Play(40);
    EXPECT_TRUE(Bridges().front().Destroyed);
    EXPECT_EQ(CountBeyondRiver(army), army.size()) << "all on the bank where one of them was already";
}

TEST_F(BridgeScene, AnArmyTurnsBackToTheBridgeThatItsEngineerRebuilds) {
    const WorldPosition middle = Bridges().front().Center;
    Match.Rules().Bridges.Find(middle, 2)->TakeHit(1e9);
    Play(1);
    const auto tanks = AddGroup("MediumTank", 5, Bank(-60));
    Order(CommandKind::Move, Payload::UnitsAt{tanks, Bank(60)});
    Play(4);
    Order(CommandKind::EnterStructure, Payload::UnitsAt{AddGroup("Engineer", 1, Bank(-40)), middle});
    Play(10);
    EXPECT_EQ(CountBeyondRiver(tanks), 5) << "they were on their way to the next bridge";
}

TEST_F(BridgeScene, AFightOnABridgeHurtsIt) {
    const WorldPosition middle = Bridges().front().Center;
    const double before = Bridges().front().HitPoints;
    Add(Computer, "HeavyTank", middle.X, middle.Z);
    AddGroup("HeavyTank", 2, Bank(-20));
    Play(6);
    EXPECT_LT(Bridges().front().HitPoints, before);
}

TEST_F(BridgeScene, IdleTanksGetOffABridgeThatIsBeingShotDown) {
    const WorldPosition middle = Bridges().front().Center;
    const EntityKey tank = Add(Human, "MediumTank", middle.X, middle.Z);
    Bridge& bridge = *Match.Rules().Bridges.Find(middle, 2);
    Play(2);
    EXPECT_TRUE(bridge.Carries(Entity(tank).Position));
    for (int second = 0; second < 9; ++second) {
        bridge.TakeHit(250);
        Play(1);
    }
    EXPECT_FALSE(bridge.IsDestroyed());
    EXPECT_FALSE(bridge.Carries(Entity(tank).Position));
}

TEST_F(BridgeScene, ArtilleryThatStandsTooNearBacksOffFirst) {
    const auto artillery = AddGroup("Artillery", 3, Bank(-38));
    Order(CommandKind::AttackStructure, Payload::UnitsAt{artillery, Bridges().front().Center});
    Play(60);
    EXPECT_LT(Bridges().front().HitPoints, 2000);
}

TEST_F(BridgeScene, WhoIsToldToShootDownWhatHoversOverTheRiverGetsNearEnough) {
    const WorldPosition river{Bridges().front().Center.X + 60, 0, Bridges().front().Center.Z - 6};
    const EntityKey gunship = Add(Computer, "Gunship", river.X, river.Z);
    Match.Rules().Orders.Book.SetStance(gunship, UnitStance::Standground);
    for (const double side : {-50, 0, 50}) {
        const double before = Entity(gunship).HitPoints;
        const EntityKey launcher = Add(Human, "AntiAir", river.X + side, river.Z - 60);
        Order(CommandKind::AttackTarget, Payload::UnitsTarget{{launcher.Id}, gunship});
        for (int second = 0; second < 10 && Entity(gunship).HitPoints == before; ++second) {
            Play(1);
        }
        EXPECT_LT(Entity(gunship).HitPoints, before) << "from " << side;
        Match.Rules().Combat.ApplyHazardDamage(launcher, 1e9, DamageCause::Lightning, {});
    }
}

TEST(ControlPointScene, ARadioTowerSeesForWhoHasTakenIt) {
    HostedMatch hosted(RiverMatch());
    hosted.Match.Start();
    MatchRules& rules = hosted.Match.Rules();
    const auto points = rules.ControlPoints.Snapshot();
    const auto tower = std::ranges::find(points, ControlPointKind::RadioTower, &ControlPointSnapshot::Kind);
    ASSERT_NE(tower, points.end());
    const WorldPosition far{tower->Center.X + 60, 0, tower->Center.Z};
    const EntityKey soldier = hosted.Add(HostedMatch::Human, "Sniper", tower->Center.X, tower->Center.Z + 14);
    hosted.Play(30);
    rules.Combat.ApplyHazardDamage(soldier, 1e9, DamageCause::Lightning, {});
    hosted.Play(1);
    EXPECT_TRUE(rules.Visibility.IsPositionVisible(1, far));
}

TEST(ControlPointScene, ATourTakesEachPointAndHealsAtTheHospital) {
    HostedMatch hosted(RiverMatch());
    hosted.Match.Start();
    const auto points = [&] { return hosted.Match.Rules().ControlPoints.Snapshot(); };
    const auto atFirst = points();
    const auto hospital = std::ranges::find(atFirst, ControlPointKind::FieldHospital, &ControlPointSnapshot::Kind);
    const auto send = [&](const EntityKey& unit, const std::vector<WorldPosition>& places) {
        for (const WorldPosition& place : places) {
            hosted.Order(CommandKind::Move, Payload::UnitsAt{{unit.Id}, place, &place != &places.front()});
        }
    };
    const WorldPosition first = atFirst[0].Center;
    const WorldPosition second = atFirst[1].Center;
    const EntityKey scout = hosted.Add(HostedMatch::Human, "Humvee", first.X + 30, first.Z);
    send(scout, {first, second, hospital->Center, first});
    hosted.Play(90);
    for (const std::size_t each : {std::size_t{0}, std::size_t{1}, static_cast<std::size_t>(hospital->Index)}) {
        EXPECT_EQ(points()[each].Owner, HostedMatch::Human) << each;
    }
    EXPECT_LT(GroundDistance(hosted.Entity(scout).Position, first), 20) << "nothing holds it where all is taken";

    const WorldPosition last = atFirst.back().Center;
    const EntityKey guard = hosted.Add(HostedMatch::Human, "Humvee", last.X, last.Z + 14);
    hosted.Play(3);
    hosted.Order(CommandKind::Move, Payload::UnitsAt{{guard.Id}, first, true});
    hosted.Play(12);
    EXPECT_EQ(points().back().Owner, HostedMatch::Human) << "it was about to take that before";
    EXPECT_GT(GroundDistance(hosted.Entity(guard).Position, last), 20);

    EntityState hurt =
        hosted.Entity(hosted.Add(HostedMatch::Human, "Medic", hospital->Center.X, hospital->Center.Z + 30));
    hurt.HitPoints = 10;
    hosted.Match.Rules().Authority.TryUpdateEntity(hurt);
    send(hurt.Key, {hospital->Center, first});
    hosted.Play(20);
    EXPECT_EQ(hosted.Entity(hurt.Key).HitPoints, hurt.MaxHitPoints);
    EXPECT_GT(GroundDistance(hosted.Entity(hurt.Key).Position, hospital->Center), 20) << "he has gone on";
}

/// A ruined house between the bases, with a derrick beside it.
class VillageScene : public ::testing::Test, protected HostedMatch {
protected:
    static constexpr WorldPosition House{200, 0, 204};

    explicit VillageScene(const std::vector<double>& rowOfHouses = {House.Z}) : HostedMatch(VillageMatch(rowOfHouses)) {
        Match.Start();
    }

    static MatchSetup VillageMatch(const std::vector<double>& rowOfHouses) {
        MatchSetup setup = SmallMatch();
        MapBlueprintParts parts = SmallBattlefield();
        for (const double z : rowOfHouses) {
            const std::string name = MapFeatureLayout::LandmarkName({.Role = LandmarkRole::CivilianBuilding},
                                                                    static_cast<int>(parts.Obstacles.size()));
            parts.Obstacles.push_back({ObstacleKind::Custom, name, House.X, z, 15, 14, 11, 2, true});
        }
        setup.Blueprint = std::make_shared<const MapBlueprint>(std::move(parts));
        return setup;
    }
    GarrisonStructureSnapshot Garrison() { return Match.Rules().Garrisons.Snapshot().front(); }
};

TEST_F(VillageScene, RiflemenWaitForTheEngineerHoldTheHouseAndComeOutAgain) {
    std::vector<std::int64_t> squad;
    for (int i = 0; i < 4; ++i) {
        squad.push_back(Add(Human, "Minigunner", 150 + i * 6, 170).Id);
    }
    Order(CommandKind::EnterStructure, Payload::UnitsAt{squad, House});
    Play(15);
    EXPECT_EQ(Garrison().State, StructureState::Ruin);

    // The engineer is slower than the others, and comes from farther away.
    squad.push_back(Add(Human, "Engineer", 110, 140).Id);
    Order(CommandKind::EnterStructure, Payload::UnitsAt{squad, House});
    Play(20);
    EXPECT_EQ(Garrison().Occupants.size(), 4);

    const EntityKey enemy = Add(Computer, "Minigunner", 200, 222);
    Play(10);
    EXPECT_FALSE(Exists(enemy));
    squad.pop_back();
    Order(CommandKind::SetStance, Payload::UnitsStance{squad, UnitStance::Standground});
    const EntityKey dog = Add(Computer, "AttackDog", 207, 215);
    const EntityKey passer = Add(Computer, "Minigunner", 200, 215);
    Match.Rules().Orders.Book.SetStance(passer, UnitStance::Standground);
    Play(5);
    EXPECT_EQ(Entity(passer).HitPoints, Entity(passer).MaxHitPoints) << "they hold their fire";
    EXPECT_FALSE(Match.Rules().Orders.Combat.GetTarget(dog)) << "it can't get in";
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{squad, passer});
    Play(5);
    EXPECT_FALSE(Exists(passer)) << "from inside, too";
    ASSERT_EQ(Garrison().Occupants.size(), 4);
    Order(CommandKind::SetStance, Payload::UnitsStance{squad, UnitStance::Aggressive});
    Play(5);

    const EntityKey first = Garrison().Occupants.front();
    Order(CommandKind::Move, Payload::UnitsAt{{first.Id}, {150, 0, 150}});
    EXPECT_EQ(Garrison().Occupants.size(), 3);
    Play(20);
    EXPECT_EQ(Entity(first).Position, (WorldPosition{150, 0, 150}));
    Order(CommandKind::ExitStructure, Payload::Units{{Garrison().Occupants.front().Id}});
    EXPECT_TRUE(Garrison().Occupants.empty());
}

TEST_F(VillageScene, EngineerAndSoldiersMayBeSentOneAfterTheOther) {
    const std::vector soldier{Add(Human, "Minigunner", 180, 170).Id};
    const auto sendEngineer = [this](double x) {
        Order(CommandKind::EnterStructure, Payload::UnitsAt{{Add(Human, "Engineer", x, 170).Id}, House});
    };
    const auto sendSoldier = [&] { Order(CommandKind::EnterStructure, Payload::UnitsAt{soldier, House}); };
    sendSoldier();
    Play(40);
    sendEngineer(150);
    Play(10);
    EXPECT_EQ(Garrison().Occupants.size(), 1);

    Order(CommandKind::Move, Payload::UnitsAt{soldier, {180, 0, 170}});
    Match.Rules().Garrisons.Find(House, 0)->HitPoints = 0;
    sendEngineer(450);
    sendSoldier();
    Play(30);
    EXPECT_EQ(Garrison().Occupants.size(), 1) << "he knows that somebody is on his way";
}

TEST_F(VillageScene, NewSoldiersHoldTheHouseAtTheirRallyPointWhileThereIsRoom) {
    Match.Rules().Economy.AddCredits(Human, 5000);
    const EntityKey barracks = Match.Rules().Buildings.TryCreateStartingBuilding(Human, "Barracks", {12, 24}).value();
    Order(CommandKind::SetRallyPoint, Payload::BuildingAt{barracks, House});
    for (int i = 0; i < 5; ++i) {
        Order(CommandKind::ProduceUnit, Payload::Production{barracks, "Minigunner"});
    }
    Play(20);
    Match.Rules().Garrisons.Find(House, 0)->HitPoints = 600;
    Play(30);
    EXPECT_EQ(Garrison().Occupants.size(), 4) << "also those who have found a ruin";
    const auto entities = Match.Rules().State().SnapshotEntities();
    const auto isBeside = [](const EntityState& unit) {
        return unit.DefinitionId == "Minigunner" && GroundDistance(unit.Position, House) < 30;
    };
    EXPECT_EQ(std::ranges::count_if(*entities, isBeside), 5);
}

TEST_F(VillageScene, SoldiersFightForAHouseAndThenHoldIt) {
    GarrisonStructure& house = *Match.Rules().Garrisons.Find(House, 0);
    house.HitPoints = house.MaxHitPoints;
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(Match.Rules().Garrisons.TryEnter(Add(Computer, "Minigunner", House.X, House.Z + 10), house));
    }
    std::vector<EntityKey> squad;
    std::vector<std::int64_t> ids;
    for (int i = 0; i < 4; ++i) {
        squad.push_back(Add(Human, "Grenadier", 135 + i % 3 * 8, 194 + i / 3 * 8));
        ids.push_back(squad.back().Id);
    }
    Order(CommandKind::EnterStructure, Payload::UnitsAt{ids, House});
    Play(25);
    EXPECT_EQ(Garrison().OccupantOwner, Human);
    const auto lives = [this](const EntityKey& soldier) { return Exists(soldier); };
    EXPECT_GT(Garrison().Occupants.size(), 1);
    EXPECT_EQ(Garrison().Occupants.size(), std::ranges::count_if(squad, lives)) << "nobody stays outside";
}

TEST_F(VillageScene, IdleTanksClearAHouseFromWhichTheBaseIsFiredAt) {
    GarrisonStructure& house = *Match.Rules().Garrisons.Find(House, 0);
    house.HitPoints = house.MaxHitPoints;
    const EntityKey plant = Match.Rules().Buildings.TryCreateStartingBuilding(Human, "PowerPlant", {20, 23}).value();
    for (int i = 0; i < 4; ++i) {
        Add(Human, "MediumTank", House.X - 60, House.Z - 12 + 8 * i);
    }
    const EntityKey enemy = Add(Computer, "RocketSoldier", House.X, House.Z + 10);
    ASSERT_TRUE(Match.Rules().Garrisons.TryEnter(enemy, house));
    Play(15);
    EXPECT_FALSE(Exists(enemy));
    EXPECT_TRUE(Exists(plant));
}

class StreetScene : public VillageScene {
protected:
    StreetScene() : VillageScene({House.Z, House.Z - 20, House.Z + 20}) {}
};

TEST_F(StreetScene, NobodyShootsFromAHouseWhereNobodyGetsAtHim) {
    GarrisonStructure& house = *Match.Rules().Garrisons.Find(House, 0);
    house.HitPoints = house.MaxHitPoints;
    const EntityKey defender = Add(Computer, "RocketSoldier", House.X + 12, House.Z);
    ASSERT_TRUE(Match.Rules().Garrisons.TryEnter(defender, house));
    for (const double side : {-40, 40}) {
        const double before = Entity(defender).HitPoints;
        const EntityKey rifleman = Add(Human, "Minigunner", House.X + side, House.Z);
        Play(0.5);
        Order(CommandKind::AttackTarget, Payload::UnitsTarget{{rifleman.Id}, defender});
        Play(9);
        EXPECT_LT(Entity(defender).HitPoints, before) << "he comes round to the window, from " << side;
        Match.Rules().Combat.ApplyHazardDamage(rifleman, 1e9, DamageCause::Lightning, {});
    }
}

TEST_F(VillageScene, AHouseIsWorthAFightUntilItFallsOnItsDefenders) {
    MatchRules& rules = Match.Rules();
    const auto harm = [this](const EntityKey& unit) { return Entity(unit).MaxHitPoints - Entity(unit).HitPoints; };
    // One defends the house, one stands in the open, both against the same odds.
    const EntityKey inside = Add(Human, "Minigunner", House.X, House.Z + 10);
    const EntityKey outside = Add(Human, "Minigunner", 300, 120);
    Order(CommandKind::SetStance, Payload::UnitsStance{{inside.Id, outside.Id}, UnitStance::Standground});
    Order(CommandKind::EnterStructure,
          Payload::UnitsAt{{inside.Id, Add(Human, "Engineer", House.X, House.Z + 12).Id}, House});
    Play(3);
    ASSERT_EQ(Garrison().Occupants, std::vector{inside});
    const double reach = UnitDefinitions::Get("Minigunner").Range;
    const WorldPosition window = Entity(inside).Position;
    const EntityKey besieger = Add(Computer, "Minigunner", window.X, window.Z + reach - 2);
    const EntityKey rifleman = Add(Computer, "Minigunner", 300, 120 + reach - 2);
    Play(2);
    EXPECT_GT(harm(inside), 0);
    EXPECT_LT(harm(inside), 0.5 * harm(outside));

    // From a window one shoots farther than from the street.
    for (const EntityKey& enemy : {besieger, rifleman}) {
        rules.Combat.ApplyHazardDamage(enemy, 1e9, DamageCause::Lightning, {});
    }
    const EntityKey far = Add(Computer, "Medic", window.X, window.Z + 1.1 * reach);
    const EntityKey farToo = Add(Computer, "Medic", 300, 120 + 1.1 * reach);
    Order(CommandKind::SetStance, Payload::UnitsStance{{inside.Id, outside.Id}, UnitStance::Hold});
    Play(2);
    EXPECT_GT(harm(far), 0);
    EXPECT_EQ(harm(farToo), 0);

    // Shells bring it down, and whoever comes out stands beside what was built there.
    const auto yard = rules.Grid.WorldToCell({House.X, 0, House.Z + 16}).value();
    ASSERT_TRUE(rules.Buildings.TryCreateStartingBuilding(Human, "PowerPlant", {yard.X - 2, yard.Z}));
    rules.Garrisons.Find(House, 0)->HitPoints = 100;
    Add(Computer, "HeavyTank", House.X, House.Z - 24);
    for (int second = 0; second < 20 && Garrison().State == StructureState::Intact; ++second) {
        Play(1);
    }
    EXPECT_EQ(Garrison().State, StructureState::Ruin);
    EXPECT_TRUE(Garrison().Occupants.empty());
    ASSERT_TRUE(Exists(inside));
    EXPECT_TRUE(rules.Grid.IsWalkable(rules.Grid.WorldToCell(Entity(inside).Position).value()));
}

TEST_F(VillageScene, AFullHouseTakesNobodyElseUntilItsSoldiersScatter) {
    Match.Rules().Garrisons.Find(House, 0)->HitPoints = 600;
    std::vector<std::int64_t> squad;
    for (int i = 0; i < 4; ++i) {
        squad.push_back(Add(Human, "Minigunner", 180 + i * 6, 185).Id);
    }
    Order(CommandKind::EnterStructure, Payload::UnitsAt{squad, House});
    Play(5);
    ASSERT_EQ(Garrison().Occupants.size(), 4);

    const std::vector late{Add(Human, "Minigunner", 180, 170).Id};
    Order(CommandKind::EnterStructure, Payload::UnitsAt{late, House});
    EXPECT_EQ(Feedback.TakeAnswers().back().Result.Reason, SafeRefusal::UnitLimit);
    Order(CommandKind::Scatter, Payload::Units{squad});
    EXPECT_TRUE(Garrison().Occupants.empty());
    Order(CommandKind::EnterStructure, Payload::UnitsAt{late, House});
    Play(8);
    EXPECT_EQ(Garrison().Occupants.size(), 1);
}

TEST_F(VillageScene, SoldiersWhomFireDrivesOutGoBackInOnceTheFightIsOver) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    Match.Rules().Garrisons.Find(House, 0)->HitPoints = 600;
    std::vector<std::int64_t> squad;
    for (int i = 0; i < 4; ++i) {
        squad.push_back(Add(Human, "RocketSoldier", 180 + i * 6, 185).Id);
    }
    Order(CommandKind::EnterStructure, Payload::UnitsAt{squad, House});
    Play(5);
    ASSERT_EQ(Garrison().Occupants.size(), 4);

    const EntityKey enemy = Add(Computer, "Flamethrower", House.X, House.Z + 20);
    for (int step = 0; step < 30 && !Garrison().Occupants.empty(); ++step) {
        Play(0.1);
    }
    ASSERT_TRUE(Garrison().Occupants.empty());
    for (int step = 0; step < 50 && Exists(enemy); ++step) {
        ASSERT_TRUE(Garrison().Occupants.empty()) << "not back into the flames";
        Play(0.1);
    }
    Match.Rules().Combat.ApplyHazardDamage(enemy, 1000, DamageCause::Cannon, {});
    Play(12);
    EXPECT_GE(Garrison().Occupants.size(), 2);
}

TEST_F(VillageScene, AnEngineerWalksToADerrickAndTakesIt) {
    const EntityKey derrick = Match.Rules().Buildings.TryCreateStartingBuilding(0, "OilDerrick", {24, 31}).value();
    const EntityKey engineer = Add(Human, "Engineer", 150, 190);
    Match.Rules().RefreshFog();
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{engineer.Id}, derrick});
    ASSERT_EQ(Match.Rules().Captures.Snapshot().size(), 1);
    Play(20);
    EXPECT_EQ(Entity(derrick).Owner, Human);
    EXPECT_FALSE(Exists(engineer));
    EXPECT_EQ(Match.Rules().Orders.Book.Find(engineer), nullptr);
    const double credits = Match.Rules().Economy.GetCredits(Human);
    Play(5);
    EXPECT_GT(Match.Rules().Economy.GetCredits(Human), credits) << "it pays its new owner";
}

TEST_F(VillageScene, ACarrierBringsItsPassengersToWhatTheyCanDo) {
    const auto ride = [this](std::initializer_list<Name> types) {
        const EntityKey carrier = Add(Human, "APC", 120, 150);
        std::vector<std::int64_t> squad;
        for (const Name type : types) {
            squad.push_back(Add(Human, type, 110 + 5 * static_cast<double>(squad.size()), 140).Id);
        }
        Order(CommandKind::LoadTransport, Payload::UnitsTarget{squad, carrier});
        Play(3);
        EXPECT_EQ(Match.Rules().Passengers.PassengersOf(carrier).size(), types.size());
        return carrier.Id;
    };
    const std::vector full{ride({"Minigunner", "Minigunner", "Engineer", "Minigunner", "Minigunner"})};
    Order(CommandKind::EnterStructure, Payload::UnitsAt{full, House});
    Play(15);
    EXPECT_EQ(Garrison().Occupants.size(), 4);
    const std::vector late{ride({"Minigunner"})};
    Order(CommandKind::EnterStructure, Payload::UnitsAt{late, House});
    EXPECT_EQ(Feedback.TakeAnswers().back().Result.Reason, SafeRefusal::UnitLimit);

    // Two stand in sight of the house, the third doesn't.
    BuildingRules& buildings = Match.Rules().Buildings;
    const EntityKey plant = buildings.TryCreateStartingBuilding(Computer, "PowerPlant", {24, 31}).value();
    const EntityKey near = buildings.TryCreateStartingBuilding(0, "OilDerrick", {20, 31}).value();
    const EntityKey derrick = buildings.TryCreateStartingBuilding(0, "OilDerrick", {45, 30}).value();
    Match.Rules().RefreshFog();
    ASSERT_TRUE(Match.Rules().Visibility.IsPositionVisible(1, Entity(near).Position));
    ASSERT_FALSE(Match.Rules().Visibility.IsPositionVisible(1, Entity(derrick).Position));
    const std::vector first{ride({"Engineer", "Minigunner"})};
    const std::vector second{ride({"Engineer"})};
    const std::vector third{ride({"Engineer"})};
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{first, plant});
    Order(CommandKind::AttackStructure, Payload::UnitsAt{second, Entity(derrick).Position});
    Order(CommandKind::AttackStructure, Payload::UnitsAt{third, Entity(near).Position});
    Play(25);
    EXPECT_EQ(Entity(plant).Owner, Human);
    EXPECT_EQ(Entity(near).Owner, Human);
    EXPECT_EQ(Entity(derrick).Owner, Human);
    EXPECT_EQ(Match.Rules().Passengers.Count(), 2) << "riflemen take no buildings";
}

TEST_F(VillageScene, AnEngineerOnTheAttackTakesWhatHeFindsInTheFog) {
    const WorldPosition far{340, 0, 340};
    const CellCoordinate cell = Match.Rules().Grid.WorldToCell(far).value();
    const EntityKey derrick = Match.Rules().Buildings.TryCreateStartingBuilding(0, "OilDerrick", cell).value();
    const EntityKey engineer = Add(Human, "Engineer", 200, 230);
    Match.Rules().RefreshFog();
    const WorldPosition place = Entity(derrick).Position;
    ASSERT_FALSE(Match.Rules().Visibility.IsPositionVisible(1, place));
    Order(CommandKind::AttackMove, Payload::UnitsAt{{engineer.Id}, place});
    EXPECT_TRUE(Match.Rules().Captures.Snapshot().empty()) << "that would tell that it still stands";
    Play(40);
    EXPECT_EQ(Entity(derrick).Owner, Human);
    EXPECT_FALSE(Exists(engineer));
}

TEST_F(VillageScene, AnEngineerTakesTheDerrickThatNobodySeesAnyMore) {
    const CellCoordinate cell = Match.Rules().Grid.WorldToCell({340, 0, 340}).value();
    const EntityKey derrick = Match.Rules().Buildings.TryCreateStartingBuilding(0, "OilDerrick", cell).value();
    const EntityKey engineer = Add(Human, "Engineer", 200, 230);
    const EntityKey scout = Add(Human, "Humvee", 330, 330);
    Match.Rules().RefreshFog();
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{engineer.Id}, derrick});
    ASSERT_EQ(Match.Rules().Captures.Snapshot().size(), 1);
    Match.Rules().Authority.RemoveEntity(scout);
    Match.Rules().RefreshFog();
    Play(2);
    EXPECT_TRUE(Match.Rules().Captures.Snapshot().empty()) << "that would tell that it still stands";
    Play(30);
    EXPECT_EQ(Entity(derrick).Owner, Human);
}

TEST_F(VillageScene, AnArmyTakesOneBuildingAfterTheOther) {
    BuildingRules& buildings = Match.Rules().Buildings;
    const EntityKey first = buildings.TryCreateStartingBuilding(Computer, "PowerPlant", {36, 24}).value();
    const EntityKey second = buildings.TryCreateStartingBuilding(Computer, "Barracks", {36, 36}).value();
    std::vector<std::int64_t> army;
    for (const Name type : {"MediumTank", "MediumTank", "Engineer", "Engineer"}) {
        army.push_back(Add(Human, type, 220, 190 + 8 * static_cast<double>(army.size())).Id);
    }
    Match.Rules().RefreshFog();
    Order(CommandKind::AttackStructure, Payload::UnitsAt{army, Entity(first).Position});
    Order(CommandKind::AttackStructure, Payload::UnitsAt{army, Entity(second).Position, true});
    Play(40);
    for (const EntityKey& building : {first, second}) {
        ASSERT_TRUE(Exists(building));
        EXPECT_EQ(Entity(building).Owner, Human);
    }
}

TEST_F(VillageScene, AnEngineerGoesBackToHisArmyWhenEnemiesComeOut) {
    const EntityKey plant = Match.Rules().Buildings.TryCreateStartingBuilding(Computer, "PowerPlant", {44, 24}).value();
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const EntityKey engineer = Add(Human, "Engineer", 220, 200);
    std::vector army{engineer.Id};
    for (int i = 0; i < 4; ++i) {
        army.push_back(Add(Human, "HeavyTank", 200, 185 + 8.0 * i).Id);
    }
    Order(CommandKind::AttackStructure, Payload::UnitsAt{army, Entity(plant).Position});
    Play(2);
    ASSERT_EQ(Match.Rules().Captures.Snapshot().size(), 1);
    for (int i = 0; i < 4; ++i) {
        Add(Computer, "Minigunner", 310, 190 + 6.0 * i);
    }
    Play(50);
    EXPECT_EQ(Entity(plant).Owner, Human);
}

TEST_F(VillageScene, TanksGoForTheBuildingThatTheyFindInTheFog) {
    const CellCoordinate cell = Match.Rules().Grid.WorldToCell({340, 0, 340}).value();
    const EntityKey plant = Match.Rules().Buildings.TryCreateStartingBuilding(Computer, "PowerPlant", cell).value();
    const EntityKey tank = Add(Human, "MediumTank", 200, 230);
    const EntityKey called = Add(Human, "MediumTank", 200, 240);
    // On the way, somebody keeps them busy.
    const EntityKey guard = Add(Computer, "Medic", 300, 300);
    Match.Rules().RefreshFog();
    const WorldPosition place = Entity(plant).Position;
    ASSERT_FALSE(Match.Rules().Visibility.IsPositionVisible(1, place));
    Order(CommandKind::AttackStructure, Payload::UnitsAt{{tank.Id, called.Id}, place});
    Order(CommandKind::Move, Payload::UnitsAt{{called.Id}, {200, 0, 100}});
    const auto isOrdered = [&](const EntityKey& unit) {
        const UnitOrder* order = Match.Rules().Orders.Book.OrderOf(unit);
        const auto* attack = order ? order->As<Task::Attack>() : nullptr;
        return attack && attack->Target == plant && !attack->IsAutomatic();
    };
    EXPECT_FALSE(isOrdered(tank)) << "that would tell that it still stands";
    for (int second = 0; second < 30 && !isOrdered(tank); ++second) {
        Play(1);
    }
    EXPECT_TRUE(isOrdered(tank));
    EXPECT_TRUE(Exists(guard)) << "it was sent for the building";
    EXPECT_FALSE(isOrdered(called));
}

TEST_F(VillageScene, AnEnemysYardAndTowersFallOnlyInAFight) {
    const auto buildings = Match.Rules().Buildings.SnapshotBuildings();
    const EntityKey yard = std::ranges::find_if(buildings, [](const BuildingSnapshot& building) {
                               return building.Owner == Computer && building.DefinitionId == "ConstructionYard";
                           })->Key;
    const WorldPosition place = Entity(yard).Position;
    const EntityKey engineer = Add(Human, "Engineer", place.X - 40, place.Z);
    const EntityKey tank = Add(Human, "MediumTank", place.X - 40, place.Z - 15);
    const CellCoordinate beside = *Match.Rules().Grid.WorldToCell({place.X - 70, 0, place.Z});
    const auto tower = Match.Rules().Buildings.TryCreateStartingBuilding(Computer, "GuardTower", beside);
    Match.Rules().RefreshFog();
    for (const EntityKey& building : {tower.value(), yard}) {
        Order(CommandKind::AttackTarget, Payload::UnitsTarget{{engineer.Id}, building});
        EXPECT_EQ(Feedback.TakeAnswers().back().Result.Reason, SafeRefusal::NotForTaking);
    }
    Match.Rules().Buildings.DestroyBuilding(*tower);

    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{engineer.Id, tank.Id}, yard});
    Order(CommandKind::AttackMove, Payload::UnitsAt{{engineer.Id}, place});
    Play(10);
    EXPECT_EQ(Entity(yard).Owner, Computer);
    EXPECT_LT(Entity(yard).HitPoints, Entity(yard).MaxHitPoints);
    EXPECT_TRUE(Exists(engineer));
}

TEST_F(VillageScene, InfantryRidesInATransport) {
    const EntityKey carrier = Add(Human, "APC", 250, 100);
    std::vector<std::int64_t> squad{carrier.Id};
    for (int i = 0; i < 6; ++i) {
        squad.push_back(Add(Human, "Minigunner", 190 + i * 5, 100).Id);
    }
    const auto hurt = [&](std::int64_t id) {
        EntityState unit = Entity({carrier.MatchUid, EntityKind::Unit, id});
        unit.HitPoints = 17;
        Match.Rules().Authority.TryUpdateEntity(unit);
    };
    hurt(squad.back());
    // It waits for them.
    Order(CommandKind::LoadTransport, Payload::UnitsTarget{squad, carrier});
    Order(CommandKind::Move, Payload::UnitsAt{{carrier.Id}, {300, 0, 130}});
    Play(15);
    TransportRules& transports = Match.Rules().Passengers;
    EXPECT_EQ(transports.Count(), 5);
    EXPECT_TRUE(Exists({carrier.MatchUid, EntityKind::Unit, squad[1]})) << "the last one found no seat";
    EXPECT_EQ(transports.CheckLoad(carrier, std::vector{Add(Human, "Sniper", 200, 100)}), SafeRefusal::UnitLimit);

    Order(CommandKind::Move, Payload::UnitsAt{{carrier.Id}, {400, 0, 130}});
    Play(15);
    const std::size_t before = Match.Rules().State().EntityCount();
    Order(CommandKind::UnloadTransport, Payload::Entity{carrier});
    EXPECT_EQ(Match.Rules().State().EntityCount(), before + 5);
    EXPECT_EQ(transports.Count(), 0);
    const auto entities = Match.Rules().State().SnapshotEntities();
    EXPECT_EQ(std::ranges::count(*entities, 17, &EntityState::HitPoints), 1);
}

TEST_F(VillageScene, WhoeverGetsOutOfATransportIsWhoGotIn) {
    const EntityKey carrier = Add(Human, "APC", 250, 100);
    const EntityKey veteran = Add(Human, "RocketSoldier", 255, 100);
    const EntityKey target = Add(Computer, "HeavyTank", 270, 100);
    Order(CommandKind::SetStance, Payload::UnitsStance{{veteran.Id}, UnitStance::Hold});
    const std::vector victims{Add(Computer, "Medic", 260, 90), Add(Computer, "Medic", 260, 110)};
    Match.Rules().RefreshFog();
    CombatRules& combat = Match.Rules().Combat;
    for (const EntityKey& victim : victims) {
        EntityState dying = Entity(victim);
        dying.HitPoints = 1;
        Match.Rules().Authority.TryUpdateEntity(dying);
        while (Exists(victim)) {
            Match.Rules().Clock.Now += 0.1;
            combat.TryFire(veteran, victim);
        }
    }
    ASSERT_EQ(combat.Rank(veteran), 1);

    Order(CommandKind::LoadTransport, Payload::UnitsTarget{{veteran.Id}, carrier});
    EXPECT_FALSE(Exists(veteran));
    Order(CommandKind::UnloadTransport, Payload::Entity{carrier});
    EXPECT_EQ(combat.Rank(veteran), 1);
    EXPECT_EQ(Match.Rules().Orders.Book.Find(veteran)->Stance, UnitStance::Hold);
    EXPECT_FALSE(combat.TryFire(veteran, target)) << "its weapon is being loaded as before";
}

TEST_F(VillageScene, PassengersStepOutWhereThereIsRoomOrStayAboardAndDieWithTheTransport) {
    // A house stands on one side.
    const EntityKey carrier = Add(Human, "APC", 200, 222);
    std::vector<std::int64_t> squad;
    for (int i = 0; i < 4; ++i) {
        squad.push_back(Add(Human, "Minigunner", 192 + i * 5, 230).Id);
    }
    const auto board = [&] {
        Order(CommandKind::LoadTransport, Payload::UnitsTarget{squad, carrier});
        Play(0.3);
        return Match.Rules().Passengers.Count();
    };
    ASSERT_EQ(board(), 4);
    Order(CommandKind::UnloadTransport, Payload::Entity{carrier});
    EXPECT_EQ(Match.Rules().Passengers.Count(), 0);

    squad.clear();
    const auto entities = Match.Rules().State().SnapshotEntities();
    for (const EntityState& entity : *entities) {
        if (entity.DefinitionId == "Minigunner") {
            squad.push_back(entity.Key.Id);
        }
    }
    const auto parkTanksAround = [&](double distance) {
        const WorldPosition middle = Entity(carrier).Position;
        for (int tank = 0; tank < 12; ++tank) {
            const double angle = std::numbers::pi * tank / 6;
            Add(Human, "HeavyTank", middle.X + distance * std::cos(angle), middle.Z + distance * std::sin(angle));
        }
    };
    ASSERT_EQ(board(), 4);
    parkTanksAround(10);
    Order(CommandKind::UnloadTransport, Payload::Entity{carrier});
    EXPECT_EQ(Match.Rules().Passengers.Count(), 0) << "there is room between the tanks and the carrier";
    ASSERT_EQ(board(), 4);
    parkTanksAround(6);
    Order(CommandKind::UnloadTransport, Payload::Entity{carrier});
    EXPECT_EQ(Feedback.TakeAnswers().back().Result.Reason, SafeRefusal::InvalidPlacement);
    EXPECT_EQ(Match.Rules().Passengers.Count(), 4);

    Match.Rules().Combat.ApplyHazardDamage(carrier, 10000, DamageCause::Lightning, {});
    EXPECT_EQ(Match.Rules().Passengers.Count(), 0);
}

}  // namespace
}  // namespace Ordovan::Hosting
