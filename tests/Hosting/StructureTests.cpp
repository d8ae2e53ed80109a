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

TEST_F(BridgeScene, WhoeverCantShootABridgeDownStaysOffIt) {
    auto group = AddGroup("MediumTank", 1, Bank(-70));
    const auto medic = AddGroup("Medic", 1, Bank(-90));
    group.push_back(medic.front());
    const EntityKey key{Match.Rules().Stamp().MatchUid, EntityKind::Unit, medic.front()};
    const WorldPosition from = Entity(key).Position;
    Order(CommandKind::AttackStructure, Payload::UnitsAt{group, Bridges().front().Center});
    Play(10);
    EXPECT_EQ(Entity(key).Position, from);
    Order(CommandKind::AttackStructure, Payload::UnitsAt{medic, Bridges().front().Center});
    EXPECT_EQ(Feedback.TakeAnswers().back().Result.Reason, SafeRefusal::OutOfTheirPower);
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
    EXPECT_EQ(rules.Transports.Count(), 1);
}

TEST_F(BridgeScene, WhoFindsNoWayToAnEnemyAnswersOthers) {
    for (const BridgeSnapshot& bridge : Bridges()) {
        Match.Rules().Bridges.Find(bridge.Center, 1)->TakeHit(1e6);
    }
    const auto tanks = AddGroup("MediumTank", 6, Bank(-60));
    const EntityKey beyond = Add(Computer, "MCV", Bank(70).X, Bank(70).Z);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{tanks, beyond});
    Play(20);
    const EntityKey attacker = Add(Computer, "HeavyTank", Bank(-60).X, Bank(-60).Z - 24);
    Play(30);
    EXPECT_FALSE(Exists(attacker));
}

TEST_F(BridgeScene, PlayersAreShownWhereTheirTanksAimAtABridge) {
    const auto tank = AddGroup("MediumTank", 1, Bank(-70));
    Order(CommandKind::AttackStructure, Payload::UnitsAt{tank, Bridges().front().Center});
    const auto markers = Match.Rules().Orders.Markers.Snapshot(Human);
    ASSERT_EQ(markers->size(), 1u);
    EXPECT_LT(markers->front().StructurePoint->Z, Bridges().front().Center.Z - 5) << "on the near side";
}

TEST_F(BridgeScene, WhoIsSentOntoAFallenBridgeIsShownOnTheirOwnBank) {
    for (const BridgeSnapshot& bridge : Bridges()) {
        Match.Rules().Bridges.Find(bridge.Center, 1)->TakeHit(1e6);
    }
    Play(1);
    for (const double side : {-1, 1}) {
        // Nearer to the other one.
        const auto group = AddGroup("MediumTank", 9, Bank(70 * side));
        Order(CommandKind::Move, Payload::UnitsAt{group, Bank(-4 * side)});
        for (const OwnOrderSnapshot& order : *Match.Rules().Orders.Markers.Snapshot(Human)) {
            EXPECT_GT((order.Goal->Z - Bank(0).Z) * side, 8);
        }
        Order(CommandKind::Stop, Payload::Units{group});
    }
}

TEST_F(BridgeScene, AFightOnABridgeHurtsIt) {
    const WorldPosition middle = Bridges().front().Center;
    const double before = Bridges().front().HitPoints;
    Add(Computer, "HeavyTank", middle.X, middle.Z);
    AddGroup("HeavyTank", 2, Bank(-20));
    Play(6);
    EXPECT_LT(Bridges().front().HitPoints, before);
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

TEST_F(VillageScene, IdleTanksAnswerWhoShootsAtThemFromAHouse) {
    GarrisonStructure& house = *Match.Rules().Garrisons.Find(House, 0);
    house.HitPoints = house.MaxHitPoints;
    const EntityKey sniper = Add(Human, "Sniper", House.X, House.Z - 12);
    ASSERT_TRUE(Match.Rules().Garrisons.TryEnter(sniper, house));
    const EntityKey tank = Add(Computer, "MediumTank", House.X, Entity(sniper).Position.Z - 40);
    for (const int team : {1, 2}) {
        Match.Rules().Visibility.SetSandboxReveal(team, true);
    }
    Play(1);
    EXPECT_EQ(Match.Rules().Orders.Combat.GetTarget(tank), sniper);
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

TEST_F(VillageScene, EngineersTakeTowersButAYardFallsOnlyInAFight) {
    const auto buildings = Match.Rules().Buildings.SnapshotBuildings();
    const EntityKey yard = std::ranges::find_if(buildings, [](const BuildingSnapshot& building) {
                               return building.Owner == Computer && building.DefinitionId == "ConstructionYard";
                           })->Key;
    const WorldPosition place = Entity(yard).Position;
    const EntityKey engineer = Add(Human, "Engineer", place.X - 40, place.Z);
    const EntityKey tank = Add(Human, "MediumTank", place.X - 40, place.Z - 15);
    const CellCoordinate beside = *Match.Rules().Grid.WorldToCell({place.X - 70, 0, place.Z});
    const EntityKey tower = Match.Rules().Buildings.TryCreateStartingBuilding(Computer, "AATower", beside).value();
    Match.Rules().RefreshFog();
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{engineer.Id}, yard});
    EXPECT_EQ(Feedback.TakeAnswers().back().Result.Reason, SafeRefusal::NotForTaking);

    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{engineer.Id, tank.Id}, yard});
    Play(5);
    EXPECT_EQ(Entity(yard).Owner, Computer);
    EXPECT_LT(Entity(yard).HitPoints, Entity(yard).MaxHitPoints);
    ASSERT_TRUE(Exists(engineer));

    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{engineer.Id}, tower});
    Play(10);
    EXPECT_EQ(Entity(tower).Owner, Human);
    EXPECT_FALSE(Exists(engineer));
}

TEST_F(VillageScene, AFullHouseTakesNobodyElseUntilItsSoldiersComeOut) {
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
    Order(CommandKind::ExitStructure, Payload::Units{squad});
    EXPECT_TRUE(Garrison().Occupants.empty());
    Order(CommandKind::EnterStructure, Payload::UnitsAt{late, House});
    Play(8);
    EXPECT_EQ(Garrison().Occupants.size(), 1);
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

TEST_F(VillageScene, WhoeverDiesAboardATransportCountsToo) {
    const EntityKey carrier = Add(Human, "APC", 250, 100);
    const std::vector squad{Add(Human, "Minigunner", 255, 100).Id, Add(Human, "Engineer", 250, 105).Id};
    Order(CommandKind::LoadTransport, Payload::UnitsTarget{squad, carrier});
    MatchRules& rules = Match.Rules();
    ASSERT_EQ(rules.Transports.Count(), 2);
    rules.Combat.ApplyAreaDamage(Computer, Entity(carrier).Position, 1, 1e6, DamageCause::Nuke);
    EXPECT_EQ(rules.Scores.Of(Human), (Score{.Kills = 0, .Losses = 3}));
    EXPECT_EQ(rules.Scores.Of(Computer), (Score{.Kills = 3, .Losses = 0}));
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
    TransportRules& transports = Match.Rules().Transports;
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
    // Nobody who passes by draws them away.
    Order(CommandKind::SetStance, Payload::UnitsStance{riflemen, UnitStance::Standground});
    Order(CommandKind::Move, Payload::UnitsAt{riflemen, Bank(60)});
    Play(40);
    EXPECT_EQ(CountBeyondRiver(riflemen), 0);

    Order(CommandKind::EnterStructure, Payload::UnitsAt{engineer, Bridges().front().Center});
    Play(20);
    EXPECT_FALSE(Bridges().front().Destroyed);
    Order(CommandKind::Move, Payload::UnitsAt{riflemen, Bank(60)});
    Play(15);
    EXPECT_EQ(CountBeyondRiver(riflemen), 6);
}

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
    Order(CommandKind::Move, Payload::UnitsAt{squad, {100, 0, 100}});
    Play(2);
    EXPECT_EQ(Garrison().Occupants.size(), 4) << "they stay until they are told to come out";
    const EntityKey truck = Add(Computer, "SupplyTruck", 200, 222);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{squad, truck});
    EXPECT_EQ(Feedback.TakeAnswers().back().Result.Reason, SafeRefusal::ProducerUnavailable) << "they could harm it";

    const EntityKey first = Garrison().Occupants.front();
    Order(CommandKind::ExitStructure, Payload::Units{{first.Id}});
    EXPECT_TRUE(Garrison().Occupants.empty());
    Order(CommandKind::Move, Payload::UnitsAt{squad, {150, 0, 150}});
    Play(20);
    EXPECT_LT(GroundDistance(Entity(first).Position, {150, 0, 150}), 10);
}

TEST(HouseScene, AHouseAmongRocksCanBeEnteredWhereThereIsRoomForOne) {
    MatchSetup setup = SmallMatch();
    MapBlueprintParts parts = SmallBattlefield();
    const WorldPosition house{225, 0, 200};
    const std::string name = MapFeatureLayout::LandmarkName({.Role = LandmarkRole::CivilianBuilding}, 0);
    parts.Obstacles = {{ObstacleKind::Custom, name, house.X, house.Z, 15, 15, 11, 2, true},
                       {ObstacleKind::Rock, "", 232, 212, 64, 56, 10, 0, true},
                       {ObstacleKind::Rock, "", 236, 180, 56, 8, 10, 0, true}};
    setup.Blueprint = std::make_shared<const MapBlueprint>(std::move(parts));
    HostedMatch hosted(setup);
    hosted.Match.Start();
    std::vector<std::int64_t> squad{hosted.Add(HostedMatch::Human, "Engineer", 150, 130).Id};
    for (int i = 0; i < 3; ++i) {
        squad.push_back(hosted.Add(HostedMatch::Human, "Minigunner", 180 + i * 6, 150).Id);
    }
    hosted.Order(CommandKind::EnterStructure, Payload::UnitsAt{squad, house});
    hosted.Play(20);
    EXPECT_EQ(hosted.Match.Rules().Garrisons.Snapshot().front().Occupants.size(), 3);
}

TEST_F(VillageScene, AnEngineerWalksToADerrickAndTakesIt) {
    const EntityKey derrick = Match.Rules().Buildings.TryCreateStartingBuilding(0, "OilDerrick", {24, 31}).value();
    const EntityKey engineer = Add(Human, "Engineer", 150, 190);
    Match.Rules().RefreshFog();
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{engineer.Id}, derrick});
    ASSERT_EQ(Match.Rules().Structures.SnapshotCaptures().size(), 1);
    Play(20);
    EXPECT_EQ(Entity(derrick).Owner, Human);
    EXPECT_FALSE(Exists(engineer));
    EXPECT_EQ(Match.Rules().Orders.Book.Find(engineer), nullptr);
}

TEST_F(VillageScene, AnEngineerTakesTheDerrickThatNobodySeesAnyMore) {
    const CellCoordinate cell = Match.Rules().Grid.WorldToCell({340, 0, 340}).value();
    const EntityKey derrick = Match.Rules().Buildings.TryCreateStartingBuilding(0, "OilDerrick", cell).value();
    const EntityKey engineer = Add(Human, "Engineer", 200, 230);
    const EntityKey scout = Add(Human, "Humvee", 330, 330);
    Match.Rules().RefreshFog();
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{engineer.Id}, derrick});
    ASSERT_EQ(Match.Rules().Structures.SnapshotCaptures().size(), 1);
    Match.Rules().Authority.RemoveEntity(scout);
    Match.Rules().RefreshFog();
    Play(2);
    EXPECT_TRUE(Match.Rules().Structures.SnapshotCaptures().empty()) << "that would tell that it still stands";
    Play(30);
    EXPECT_EQ(Entity(derrick).Owner, Human);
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
    EXPECT_TRUE(Match.Rules().Structures.SnapshotCaptures().empty()) << "that would tell that it still stands";
    Play(40);
    EXPECT_EQ(Entity(derrick).Owner, Human);
    EXPECT_FALSE(Exists(engineer));
}

TEST_F(VillageScene, WhoAttacksABuildingInTheFogFightsItsDefendersFirst) {
    const CellCoordinate cell = Match.Rules().Grid.WorldToCell({340, 0, 340}).value();
    const EntityKey plant = Match.Rules().Buildings.TryCreateStartingBuilding(Computer, "PowerPlant", cell).value();
    const WorldPosition place = Entity(plant).Position;
    const std::vector guards{Add(Computer, "RocketSoldier", place.X - 14, place.Z),
                             Add(Computer, "RocketSoldier", place.X - 14, place.Z - 8)};
    std::vector<std::int64_t> tanks;
    for (int i = 0; i < 4; ++i) {
        tanks.push_back(Add(Human, "MediumTank", 200, 230 + 8 * i).Id);
    }
    Match.Rules().RefreshFog();
    ASSERT_FALSE(Match.Rules().Visibility.IsPositionVisible(1, place));
    Order(CommandKind::AttackMove, Payload::UnitsAt{tanks, place});
    for (int second = 0; second < 40 && Exists(plant); ++second) {
        Play(1);
    }
    EXPECT_FALSE(Exists(plant));
    EXPECT_TRUE(std::ranges::none_of(guards, [this](const EntityKey& guard) { return Exists(guard); }));
}

TEST_F(VillageScene, AFewWallsOnOneSideKeepNobodyOut) {
    MatchRules& rules = Match.Rules();
    const EntityKey plant = rules.Buildings.TryCreateStartingBuilding(Computer, "PowerPlant", {20, 32}).value();
    rules.Garrisons.Find(House, 0)->HitPoints = 600;
    const EntityKey engineer = Add(Human, "Engineer", 120, 250);
    const EntityKey soldier = Add(Human, "Minigunner", 150, 180);
    const EntityKey tank = Add(Human, "MediumTank", 120, 270);
    rules.RefreshFog();
    // Around the very place where each would stand.
    const auto shutOff = [&](const WorldPosition& goal, const EntityKey& unit) {
        const WorldPosition beside = rules.Orders.Ground.Sanitize(goal, {.IsVehicle = true}, Entity(unit).Position);
        FindAround(rules.Grid.WorldToCell(beside).value(), 1, 1, [&](CellCoordinate cell) {
            rules.Buildings.TryCreateStartingBuilding(Computer, "Wall", cell);
            return false;
        });
    };
    const WorldPosition place = Entity(plant).Position;
    shutOff(place, engineer);
    shutOff(House, soldier);
    Order(CommandKind::Move, Payload::UnitsAt{{tank.Id}, place});
    Order(CommandKind::EnterStructure, Payload::UnitsAt{{soldier.Id}, House});
    Play(8);
    EXPECT_EQ(Garrison().Occupants, std::vector{soldier});
    EXPECT_LT(GroundDistance(Entity(tank).Position, place), 20);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{engineer.Id}, plant});
    Play(12);
    EXPECT_EQ(Entity(plant).Owner, Human);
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
        return Match.Rules().Transports.Count();
    };
    ASSERT_EQ(board(), 4);
    Order(CommandKind::UnloadTransport, Payload::Entity{carrier});
    EXPECT_EQ(Match.Rules().Transports.Count(), 0);

    squad.clear();
    const auto entities = Match.Rules().State().SnapshotEntities();
    for (const EntityState& entity : *entities) {
        if (entity.DefinitionId == "Minigunner") {
            squad.push_back(entity.Key.Id);
        }
    }
    ASSERT_EQ(board(), 4);
    const WorldPosition middle = Entity(carrier).Position;
    for (int tank = 0; tank < 12; ++tank) {
        const double angle = std::numbers::pi * tank / 6;
        Add(Human, "HeavyTank", middle.X + 10 * std::cos(angle), middle.Z + 10 * std::sin(angle));
    }
    Order(CommandKind::UnloadTransport, Payload::Entity{carrier});
    EXPECT_EQ(Match.Rules().Transports.Count(), 4);

    Match.Rules().Combat.ApplyHazardDamage(carrier, 10000, DamageCause::Lightning, {});
    EXPECT_EQ(Match.Rules().Transports.Count(), 0);
}

}  // namespace
}  // namespace Ordovan::Hosting
