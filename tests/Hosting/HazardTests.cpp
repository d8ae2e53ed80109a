// What becomes of those who walk onto crystal, under a vehicle or into a poisoned crater, and of those who find a
// crate.

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>

#include "Hosting/HostedMatch.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

/// The player leads the Syndicate, whose missiles poison the ground.
MatchSetup SyndicateMatch() {
    MatchSetup setup = SmallMatch();
    setup.Roster[0].Faction = Faction::Syndicate;
    setup.Roster[1].Faction = Faction::Vanguard;
    return setup;
}

class HazardTests : public ::testing::Test, protected HostedMatch {
protected:
    HazardTests() : HostedMatch(SyndicateMatch()) { Match.Start(); }

    void Send(const EntityKey& unit, const WorldPosition& place) {
        Order(CommandKind::Move, Payload::UnitsAt{{unit.Id}, place});
    }
    double Harm(const EntityKey& unit) const {
        const EntityState entity = Entity(unit);
        return entity.MaxHitPoints - entity.HitPoints;
    }
    bool IsOnCrystal(const EntityKey& unit) {
        return Rules.Economy.HasCrystal(Rules.Grid.WorldToCell(Entity(unit).Position).value());
    }

    MatchRules& Rules = Match.Rules();
    const WorldPosition Crystal = TestGrid::At(31, 32);
};

TEST_F(HazardTests, WhoeverReachesACrateOpensIt) {
    const std::vector<CrateSnapshot> crates = *See()->Crates;
    ASSERT_FALSE(crates.empty());
    const EntityKey scout = Add(Human, "Gunship", 100, 300);
    for (const CrateSnapshot& crate : crates) {
        EntityState hurt = Entity(scout);
        hurt.HitPoints = 100;
        Rules.Authority.TryUpdateEntity(hurt);
        Send(scout, crate.Position);
        const double credits = Rules.Economy.GetCredits(Human);
        const auto isThere = [&] { return std::ranges::count(*See()->Crates, crate.Id, &CrateSnapshot::Id) > 0; };
        for (int second = 0; second < 40 && isThere(); ++second) {
            Play(1);
        }
        EXPECT_FALSE(isThere());
        if (crate.Kind == CrateKind::Credits) {
            EXPECT_GT(Rules.Economy.GetCredits(Human), credits);
        } else {
            EXPECT_EQ(Harm(scout), 0);
        }
    }
}

TEST_F(HazardTests, AVehicleCrushesTheSoldiersInItsWay) {
    const EntityKey soldier = Add(Computer, "Medic", 250, 200);
    const EntityKey friendly = Add(Human, "Medic", 270, 200);
    Send(Add(Human, "HeavyTank", 220, 200), {300, 0, 200});
    Play(8);
    EXPECT_FALSE(Exists(soldier));
    EXPECT_EQ(Harm(friendly), 0);
}

TEST_F(HazardTests, HarvestersCrushOnlyWhoStaysInTheWayOfTheirWork) {
    const EntityKey soldier = Add(Computer, "Medic", 250, 200);
    const EntityKey harvester = Add(Human, "Harvester", 220, 200);
    Send(harvester, {300, 0, 200});
    for (int second = 0; second < 20 && Entity(harvester).Position.X < 280; ++second) {
        Play(1);
    }
    EXPECT_GE(Entity(harvester).Position.X, 280);
    EXPECT_EQ(Harm(soldier), 0) << "nobody can send one into battle";

    const EntityKey idle = Add(Computer, "Medic", Crystal.X - 35, Crystal.Z + 1);
    const EntityKey sentry = Add(Computer, "Medic", Crystal.X - 25, Crystal.Z);
    Rules.Orders.Book.SetStance(sentry, UnitStance::Hold);
    Add(Human, "Harvester", Crystal.X - 50, Crystal.Z);
    Play(10);
    EXPECT_EQ(Harm(idle), 0);
    EXPECT_FALSE(Exists(sentry)) << "who holds a place doesn't leave it";
}

TEST_F(HazardTests, CrystalPoisonsSoldiersAndNobodyStaysOnItIdle) {
    std::vector<std::int64_t> guards;
    for (int i = 0; i < 8; ++i) {
        guards.push_back(Add(Human, "Minigunner", 150, 200 + 5 * i).Id);
    }
    const EntityKey medic = Add(Human, "Medic", 150, 250);
    Order(CommandKind::AttackMove, Payload::UnitsAt{guards, Crystal});
    Send(medic, Crystal);
    Play(15);
    EXPECT_GT(Harm(medic), 0);
    // Later, it spreads to where they stand.
    Play(30);
    guards.push_back(medic.Id);
    for (const std::int64_t guard : guards) {
        const EntityKey key{Rules.Stamp().MatchUid, EntityKind::Unit, guard};
        ASSERT_TRUE(Exists(key));
        const auto isIdleThere = [&] { return IsOnCrystal(key) && !Rules.Orders.Combat.GetTarget(key); };
        // It takes them a moment to notice.
        for (int i = 0; i < 5 && isIdleThere(); ++i) {
            Play(0.5);
        }
        EXPECT_FALSE(isIdleThere()) << "only who fights stays there";
        EXPECT_LT(GroundDistance(Entity(key).Position, Crystal), 40);
    }
}

TEST_F(HazardTests, WhoLooksAfterSoldiersWaitsBesideTheCrystal) {
    const WorldPosition beside{Crystal.X + 30, 0, Crystal.Z};
    const EntityKey soldier = Add(Human, "Minigunner", beside.X, beside.Z);
    const EntityKey medic = Add(Human, "Medic", Crystal.X + 12, Crystal.Z);
    Order(CommandKind::AttackMove, Payload::UnitsAt{{soldier.Id, medic.Id}, beside});
    Play(8);
    EXPECT_FALSE(IsOnCrystal(medic));
}

TEST(WideCrystalTests, WhoLooksAfterATankOnCrystalDoesNotGoToAndFroThere) {
    MapBlueprintParts parts = SmallBattlefield();
    for (int cell = 0; cell < 25; ++cell) {
        parts.ResourceFields.push_back({30 + cell % 5, 33 + cell / 5, 500, 500});
    }
    MatchSetup setup = SmallMatch();
    setup.Blueprint = std::make_shared<const MapBlueprint>(std::move(parts));
    HostedMatch hosted(std::move(setup));
    hosted.Match.Start();
    const WorldPosition middle = TestGrid::At(32, 35);
    const EntityKey tank = hosted.Add(HostedMatch::Human, "HeavyTank", 200, middle.Z);
    const EntityKey medic = hosted.Add(HostedMatch::Human, "Medic", 180, middle.Z);
    hosted.Order(CommandKind::AttackMove, Payload::UnitsAt{{tank.Id, medic.Id}, middle});
    hosted.Play(60);
    EXPECT_LT(GroundDistance(hosted.Entity(tank).Position, middle), 8);
    ASSERT_TRUE(hosted.Exists(medic));
    EXPECT_GT(hosted.Entity(medic).HitPoints, 50);
}

TEST_F(HazardTests, SoldiersMarchAroundCrystal) {
    const EntityKey soldier = Add(Human, "Minigunner", Crystal.X - 60, Crystal.Z);
    const EntityKey masked = Add(Human, "Flamethrower", Crystal.X - 60, Crystal.Z);
    const WorldPosition behind{Crystal.X + 80, 0, Crystal.Z};
    Send(soldier, behind);
    Send(masked, behind);
    double aside = 0;
    for (int steps = 0; steps < 150; ++steps) {
        Play(0.1);
        aside = std::max(aside, std::fabs(Entity(masked).Position.Z - Crystal.Z));
    }
    EXPECT_EQ(Harm(soldier), 0);
    EXPECT_LT(GroundDistance(Entity(soldier).Position, behind), 5);
    EXPECT_LT(aside, 3) << "who wears a mask goes straight on";
}

TEST_F(HazardTests, SoldiersMarchAroundCrystalThatHasSpread) {
    for (int seconds = 0; seconds < 600; ++seconds) {
        Rules.Economy.EconomyTick(1, {});
    }
    const CellCoordinate spread = Rules.Economy.SnapshotResources()->front().Cell;
    ASSERT_FALSE(Rules.Grid.IsCrystalGround(spread));
    const WorldPosition crystal = Rules.Grid.CellToWorld(spread).value();
    const EntityKey soldier = Add(Human, "Minigunner", crystal.X - 60, crystal.Z);
    Send(soldier, {crystal.X + 80, 0, crystal.Z});
    Play(15);
    EXPECT_EQ(Harm(soldier), 0);
    EXPECT_GT(Entity(soldier).Position.X, crystal.X + 70);
}

TEST_F(HazardTests, BlueCrystalIsWorthMoreAndBlowsUpUnderFire) {
    const EntityKey harvester = Add(Human, "Harvester", Crystal.X, Crystal.Z + 8);
    const auto left = [this] {
        double sum = 0;
        for (const ResourceCellSnapshot& cell : *Rules.Economy.SnapshotResources()) {
            sum += cell.Amount;
        }
        return sum;
    };
    const double before = left();
    Play(1);
    const auto cargo = [&] { return Rules.Harvesters.TryGetSnapshot(harvester).value().Cargo; };
    for (int second = 0; second < 60 && cargo() < 100; ++second) {
        Play(1);
    }
    EXPECT_GE(cargo(), 100);
    EXPECT_NEAR(cargo(), 2 * (before - left()), 20);

    const EntityKey tank = Add(Human, "HeavyTank", Crystal.X, Crystal.Z + 24);
    const EntityKey victim = Add(Computer, "Medic", Crystal.X, Crystal.Z);
    const EntityKey other = Add(Computer, "HeavyTank", Crystal.X + 18, Crystal.Z - 8);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, victim});
    Play(6);
    EXPECT_EQ(left(), 0) << "the whole field has gone up";
    EXPECT_GT(Harm(other), 0);
}

TEST_F(HazardTests, NobodyUntoldSetsOffCrystalBesideComradesWhileThereAreOtherEnemies) {
    const EntityKey medic = Add(Human, "Medic", Crystal.X, Crystal.Z - 14);
    const auto isThereCrystal = [this] { return !Rules.Economy.SnapshotResources()->empty(); };
    Add(Human, "MediumTank", Crystal.X, Crystal.Z + 18);
    const std::vector decoys{Add(Computer, "Decoy", Crystal.X, Crystal.Z),
                             Add(Computer, "Decoy", Crystal.X, Crystal.Z + 37)};
    while (Exists(decoys[1]) && Match.Rules().Clock.Now < 20) {
        Play(0.1);
        ASSERT_TRUE(isThereCrystal());
    }
    EXPECT_EQ(Harm(medic), 0);
    Play(10);
    EXPECT_FALSE(isThereCrystal()) << "then there is no other";
}

TEST_F(HazardTests, AMissileLeavesPoisonedGround) {
    for (const CellCoordinate plant : {CellCoordinate{4, 24}, {4, 30}, {4, 36}}) {
        ASSERT_TRUE(Rules.Buildings.TryCreateStartingBuilding(Human, "PowerPlant", plant));
    }
    ASSERT_TRUE(Rules.Buildings.TryCreateStartingBuilding(Human, "NuclearSilo", {20, 4}));
    const Payload::At strike{{300, 0, 400}, "nuke"};
    Play(170);
    Order(CommandKind::IonStrike, strike);
    EXPECT_TRUE(See()->ToxicZones->empty()) << "it has to be charged";
    Play(15);
    Order(CommandKind::IonStrike, strike);
    Play(GameDefinition::Default.NukeDelay + 1);
    ASSERT_EQ(See()->ToxicZones->size(), 1u);
    const EntityKey enemy = Add(Computer, "Medic", 300, 400);
    const EntityKey ours = Add(Human, "Medic", 330, 400);
    Play(2);
    EXPECT_GT(Harm(enemy), 20);
    EXPECT_EQ(Harm(ours), 0);
}

TEST_F(HazardTests, IdleTanksLeavePoisonedGround) {
    std::vector<EntityKey> tanks;
    for (int i = 0; i < 12; ++i) {
        tanks.push_back(Add(Human, "MediumTank", 270 + i % 4 * 8, 390 + i / 4 * 8));
    }
    Order(CommandKind::SetStance, Payload::UnitsStance{{tanks.front().Id}, UnitStance::Hold});
    const EntityKey truck = Add(Human, "SupplyTruck", 262, 400);
    Order(CommandKind::UseUnitAbility, Payload::UnitsAbility{{truck.Id}, "SupplyDeploy"});
    Play(5);
    Rules.ToxicZones.Add(Computer, {282, 0, 398}, 50);
    Play(10);
    for (const EntityKey& tank : tanks) {
        EXPECT_GT(GroundDistance(Entity(tank).Position, {282, 0, 398}), 50);
        EXPECT_LT(Harm(tank), 100);
    }
    Order(CommandKind::Move, Payload::UnitsAt{{tanks.back().Id}, {400, 0, 200}});
    Play(50);
    EXPECT_LT(GroundDistance(Entity(tanks.back()).Position, {400, 0, 200}), 10);
    tanks.pop_back();
    tanks.push_back(truck);
    for (const EntityKey& tank : tanks) {
        EXPECT_LT(GroundDistance(Entity(tank).Position, {282, 0, 398}), 25) << "they are back";
    }
    EXPECT_EQ(Rules.Supply.TryGet(truck)->State, SupplyDeployState::Deployed);
}

TEST_F(HazardTests, HarvestersAndWhoWaitsForRepairsLeavePoisonedGround) {
    const EntityKey harvester = Add(Human, "Harvester", 262, 250);
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, {262, 0, 262}});
    const EntityKey waiting = Add(Human, "Harvester", 236, 285);
    Order(CommandKind::Stop, Payload::Units{{waiting.Id}});
    Play(20);
    const EntityKey depot = Rules.Buildings.TryCreateStartingBuilding(Human, "ServiceDepot", {40, 48}).value();
    std::vector<std::int64_t> tanks;
    for (int i = 0; i < 3; ++i) {
        tanks.push_back(AddHurt(Human, "HeavyTank", 320 + 8 * i, 350, 250).Id);
    }
    Order(CommandKind::Move, Payload::UnitsAt{tanks, Entity(depot).Position});
    Order(CommandKind::Move, Payload::UnitsAt{tanks, {430, 0, 300}, true});
    Play(8);
    Rules.ToxicZones.Add(Computer, Entity(depot).Position, 40);
    Rules.ToxicZones.Add(Computer, {256, 0, 260}, 40);
    Play(40);
    EXPECT_LT(Harm(harvester), 50);
    EXPECT_LT(Harm(waiting), 100);
    for (const std::int64_t tank : tanks) {
        EXPECT_TRUE(Exists({Rules.Stamp().MatchUid, EntityKind::Unit, tank}));
    }
}

TEST_F(HazardTests, ArmiesMarchAroundPoisonButGoWhereTheyAreSent) {
    const WorldPosition middle{300, 0, 130};
    std::vector<std::int64_t> army;
    std::vector<EntityKey> all;
    for (int i = 0; i < 16; ++i) {
        all.push_back(Add(Human, i % 2 == 0 ? "Minigunner" : "MediumTank", 170 + i % 4 * 8, 118 + i / 4 * 8));
        army.push_back(all.back().Id);
    }
    const auto harm = [&] {
        double sum = 0;
        for (const EntityKey& unit : all) {
            sum += Exists(unit) ? Harm(unit) : 1000;
        }
        return sum;
    };
    const auto areAt = [&](const WorldPosition& place) {
        return std::ranges::all_of(
            all, [&](const EntityKey& unit) { return GroundDistance(Entity(unit).Position, place) < 50; });
    };
    Order(CommandKind::Move, Payload::UnitsAt{army, {430, 0, 130}});
    Play(1);
    Rules.ToxicZones.Add(Computer, middle, 50);
    Play(35);
    EXPECT_EQ(harm(), 0) << "it fell on their way";
    EXPECT_TRUE(areAt({430, 0, 130}));

    Rules.ToxicZones.Add(Computer, middle, 50);
    Order(CommandKind::AttackMove, Payload::UnitsAt{army, {170, 0, 130}});
    Play(40);
    EXPECT_EQ(harm(), 0) << "it was there before they set out";
    EXPECT_TRUE(areAt({170, 0, 130}));

    Rules.ToxicZones.Add(Computer, middle, 50);
    Order(CommandKind::Move, Payload::UnitsAt{{army.front()}, middle});
    Play(18);
    EXPECT_GT(harm(), 0) << "whoever is sent there goes there at once";
}

}  // namespace
}  // namespace Ordovan::Hosting
