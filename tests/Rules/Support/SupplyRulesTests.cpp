/*
 * Tests supply trucks and their decoys: faster fire for units nearby, repairs while deployed, the
 * pool that shots use up, and decoys that are bought, set down, taken back and counted in nobody's
 * pool. Orders go straight to the rules, first to validation and then, unless refused, to the
 * commit. Time moves in ticks of half a second, and a tick also settles which truck serves which
 * unit, so tests step once before they fire. Blasts of destroyed trucks wait until they are taken.
 */
#include <cmath>
#include <gtest/gtest.h>

#include "Rules/EconomyFixture.h"
#include "Rules/Support/SupplyRules.h"

namespace Ordovan::Rules {
namespace {

class SupplyRulesTests : public ::testing::Test, protected EconomyFixture {
protected:
    EntityKey AddTruck(double x, double z, std::int64_t owner = PlayerOwner) {
        return AddUnit(owner, x, z, "SupplyTruck", 250);
    }
    /// Half a second, as in a match.
    void Step(int times = 1) {
        for (; times > 0; --times) {
            Clock.Now += 0.5;
            Supply.Tick(0.5);
        }
    }
    void SetHitPoints(const EntityKey& key, double hitPoints) {
        EntityState entity = Entity(key);
        entity.HitPoints = hitPoints;
        Authority.TryUpdateEntity(entity);
    }
    SupplyTruckSnapshot Truck(const EntityKey& key) { return Supply.TryGet(key).value(); }
    /// Fires until the truck near `unit` has no more than `pool`.
    void Drain(const EntityKey& truck, const EntityKey& unit, double pool) {
        // A shot takes 2 from the pool, so going from 1000 to 100 needs 450 shots. They are
        // charged to the truck that serves the unit, which must therefore be the one passed in.
        Supply.OnShotsFired(unit, static_cast<int>((Truck(truck).Pool - pool) / 2));
    }

    SafeRefusal Use(const std::vector<EntityKey>& units, std::string ability) {
        std::vector<std::int64_t> ids;
        for (const EntityKey& unit : units) {
            ids.push_back(unit.Id);
        }
        const CommandRequest request =
            Request(CommandKind::UseUnitAbility, Payload::UnitsAbility{ids, std::move(ability)});
        const CommandExecution order{Authority.State(), Player, request, units};
        // A commit may only follow a validation that refused nothing. The refusal goes back to the
        // test, which can compare the exact reason.
        const SafeRefusal refusal = Supply.Validate(order);
        if (refusal == SafeRefusal::None) {
            Supply.Commit(order);
        }
        return refusal;
    }
    SafeRefusal Unload(const EntityKey& target) {
        const CommandRequest request = Request(CommandKind::UnloadTransport, Payload::Entity{target});
        const CommandExecution order{Authority.State(), Player, request, NoUnits};
        const SafeRefusal refusal = Supply.ValidateUnload(order);
        if (refusal == SafeRefusal::None) {
            // Keeps what the last accepted order returned, so that a test can see which decoy went
            // into a truck.
            Packed = Supply.CommitUnload(order);
        }
        return refusal;
    }
    void Load(const EntityKey& truck, int decoys) {
        for (; decoys > 0; --decoys) {
            ASSERT_EQ(Use({truck}, "LoadDecoy"), SafeRefusal::None);
            // Loading takes 12 steps, which is 6 seconds. The next order would be refused as
            // AbilityCharging before that.
            Step(12);
        }
    }

    const std::vector<EntityKey> NoUnits;
    std::optional<EntityKey> Packed;
    SupplyRules Supply{Economy, Buildings};
};

TEST_F(SupplyRulesTests, UnitsOfTheTeamNearATruckFireFaster) {
    const EntityKey truck = AddTruck(100, 100);
    const EntityKey near = AddUnit(AllyOwner, 112, 100);
    const EntityKey far = AddUnit(PlayerOwner, 100, 124);
    const EntityKey tooFar = AddUnit(PlayerOwner, 100, 125);
    const EntityKey enemy = AddUnit(EnemyOwner, 101, 100);
    const EntityKey aircraft = AddUnit(PlayerOwner, 101, 100, "Gunship");
    const auto expectRates = [&](double nearRate, double farRate) {
        // The rules return a factor for the time between shots, so a rate of 1.2 shows up as 1 /
        // 1.2.
        EXPECT_DOUBLE_EQ(Supply.FireIntervalMultiplier(near), 1 / nearRate);
        EXPECT_DOUBLE_EQ(Supply.FireIntervalMultiplier(far), 1 / farRate);
        for (const EntityKey& other : {tooFar, enemy, aircraft}) {
            // One unit stands a single step beyond the 24 that a deployed truck reaches, one is an
            // enemy and one flies. None of them gains anything, deployed or not.
            EXPECT_EQ(Supply.FireIntervalMultiplier(other), 1);
        }
    };
    Step();
    expectRates(1.2, 1);
    Use({truck}, "SupplyDeploy");
    // Deploying takes four steps, or 2 seconds. After three the truck still helps as a mobile one,
    // at 1.2 and not as far as 24; after the fourth it gives 1.35 to both.
    Step(3);
    expectRates(1.2, 1);
    Step();
    expectRates(1.35, 1.35);
}

TEST_F(SupplyRulesTests, TheBestTruckHelpsAndPaysForTheShots) {
    const EntityKey older = AddTruck(100, 100);
    const EntityKey newer = AddTruck(104, 100);
    const EntityKey tank = AddUnit(PlayerOwner, 102, 100);
    Step();
    // Both trucks are equally near and equally good, so the older one pays: 3 shots at 2 each
    // leave 994.
    Supply.OnShotsFired(tank, 3);
    EXPECT_EQ(Truck(older).Pool, 994);
    EXPECT_EQ(Truck(newer).Pool, 1000);

    Use({newer}, "SupplyDeploy");
    Step(4);
    // The deployed truck is now the better one and pays 998 of its 1000.
    Supply.OnShotsFired(tank, 499);
    EXPECT_EQ(Truck(newer).Pool, 2);
    EXPECT_DOUBLE_EQ(Supply.FireIntervalMultiplier(tank), 1 / 1.35);
    // Eight shots would take 16, but only 2 are left, and the pool stops at zero.
    Supply.OnShotsFired(tank, 8);
    EXPECT_EQ(Truck(newer).Pool, 0);
    // The bonus ends with the last supplies. The other truck takes over only at the next tick, and
    // then with the 1.2 of a mobile one.
    EXPECT_EQ(Supply.FireIntervalMultiplier(tank), 1);
    Step();
    EXPECT_DOUBLE_EQ(Supply.FireIntervalMultiplier(tank), 1 / 1.2);
}

TEST_F(SupplyRulesTests, DeployedTrucksRepairUnitsOnTheGround) {
    const EntityKey first = AddTruck(100, 100);
    const EntityKey second = AddTruck(104, 100);
    const EntityKey tank = AddUnit(AllyOwner, 102, 100, "HeavyTank", 400);
    const EntityKey decoy = AddUnit(PlayerOwner, 102, 104, "Decoy", 400);
    const EntityKey aircraft = AddUnit(PlayerOwner, 102, 96, "Gunship", 400);
    for (const EntityKey& unit : {tank, decoy, aircraft}) {
        SetHitPoints(unit, 300);
    }
    Use({first, second}, "SupplyDeploy");
    Step(3);
    EXPECT_EQ(Entity(tank).HitPoints, 300);
    // The step that completes the deployment already repairs, so two steps at 2 hit points a
    // second make 302. A second truck in reach adds nothing.
    Step(2);
    EXPECT_DOUBLE_EQ(Entity(tank).HitPoints, 302);  // by one of the two, for a second
    EXPECT_EQ(Entity(decoy).HitPoints, 300);
    EXPECT_EQ(Entity(aircraft).HitPoints, 300);
    SetHitPoints(tank, 399.5);
    // A full step would bring 400.5, but repairs stop at the maximum.
    Step();
    EXPECT_EQ(Entity(tank).HitPoints, 400);
}

TEST_F(SupplyRulesTests, DeployingTakesTimeAndTheTruckStandsStill) {
    const EntityKey deployed = AddTruck(100, 100);
    const EntityKey mobile = AddTruck(200, 100);
    EXPECT_FALSE(Supply.IsImmobile(mobile));
    EXPECT_TRUE(Supply.IsImmobile(AddUnit(PlayerOwner, 50, 50, "Decoy")));
    EXPECT_EQ(Use({AddUnit(PlayerOwner, 60, 50)}, ""), SafeRefusal::MissingPrerequisites);

    // An empty ability name deploys a truck just as well. It stands still from the moment of the
    // order, not only once it is deployed.
    EXPECT_EQ(Use({deployed}, ""), SafeRefusal::None);
    EXPECT_TRUE(Supply.IsImmobile(deployed));
    // An order in the middle of deploying must not turn it round: four steps later the truck is
    // deployed.
    Use({deployed}, "SupplyDeploy");  // busy
    Step(4);
    EXPECT_EQ(Truck(deployed).State, SupplyDeployState::Deployed);
    EXPECT_EQ(Truck(deployed).Radius, 24);

    // The first of them decides which way all go.
    Use({deployed, mobile}, "SupplyDeploy");
    EXPECT_EQ(Truck(deployed).State, SupplyDeployState::Undeploying);
    EXPECT_EQ(Truck(mobile).State, SupplyDeployState::Mobile);
    Step(4);
    EXPECT_FALSE(Supply.IsImmobile(deployed));
}

TEST_F(SupplyRulesTests, SuppliesComeBackFastAtADepotAndSlowlyInPeace) {
    Grant(PlayerOwner, "Refinery", {40, 40});
    const WorldPosition depot = Entity(AddBuilding(EnemyOwner, 500, 500, "Refinery")).Position;
    // Cells are 8 wide, so cell 40 begins at 320 and the truck stands 39 to the left of that, at
    // 281. The other truck stands closer to a refinery, but to one of the enemy.
    const EntityKey atHome = AddTruck(40 * 8 - 39, 40 * 8 + 12);
    const EntityKey away = AddTruck(depot.X + 20, depot.Z);
    const EntityKey home = AddUnit(PlayerOwner, 40 * 8 - 39, 40 * 8 + 12);
    const EntityKey front = AddUnit(PlayerOwner, depot.X + 20, depot.Z);
    Step();
    Drain(atHome, home, 100);
    Drain(away, front, 100);
    Step(19);
    // A depot gives 25 a second, over 19 steps or 9.5 seconds. Away from one nothing comes back so
    // soon after the shots; the first supplies arrive within the next two steps.
    EXPECT_DOUBLE_EQ(Truck(atHome).Pool, 100 + 25 * 9.5);
    EXPECT_EQ(Truck(away).Pool, 100);
    Step(2);
    EXPECT_DOUBLE_EQ(Truck(away).Pool, 103);
    // Damage ends the peace as firing does, so the pool stays at 103.
    SetHitPoints(away, 200);
    Step(2);
    EXPECT_DOUBLE_EQ(Truck(away).Pool, 103);
    Step(100);
    EXPECT_EQ(Truck(atHome).Pool, 1000);
}

TEST_F(SupplyRulesTests, DecoysAreBoughtOneByOne) {
    const EntityKey first = AddTruck(100, 100);
    const EntityKey second = AddTruck(200, 100);
    EXPECT_EQ(Use({first}, "LoadDecoy"), SafeRefusal::None);
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 4925);
    EXPECT_EQ(Use({first}, "LoadDecoy"), SafeRefusal::AbilityCharging);
    // One truck that can load is enough for the order to pass, even though the other is still
    // busy.
    EXPECT_EQ(Use({first, second}, "LoadDecoy"), SafeRefusal::None);
    EXPECT_TRUE(Truck(second).ChargeEndsAt);
    Step(11);
    EXPECT_EQ(Truck(first).Cargo, 0);
    Step();
    EXPECT_EQ(Truck(first).Cargo, 1);
    Load(first, 1);
    EXPECT_EQ(Use({first}, "LoadDecoy"), SafeRefusal::None);
    // Two decoys on board and one being loaded make three, which is all a truck holds. This reason
    // comes before AbilityCharging, which would also apply.
    EXPECT_EQ(Use({first}, "LoadDecoy"), SafeRefusal::UnitLimit);
    Step(12);
    EXPECT_EQ(Truck(first).Cargo, 3);

    // Leaves 74 credits, one less than a decoy costs. The refused order must not start the loading
    // either.
    Economy.RemoveCredits(PlayerOwner, Economy.GetCredits(PlayerOwner) - 74);
    EXPECT_EQ(Use({second}, "LoadDecoy"), SafeRefusal::InsufficientCredits);
    EXPECT_FALSE(Truck(second).ChargeEndsAt);
}

TEST_F(SupplyRulesTests, DecoysStandInARingWhereThereIsRoom) {
    const EntityKey truck = AddTruck(204, 204);
    EXPECT_EQ(Unload(truck), SafeRefusal::MissingPrerequisites);
    Load(truck, 3);
    // Walls below the truck leave only places above it.
    for (int x = 22; x <= 28; ++x) {
        // Row 24 covers Z 192 to 200, and the seven walls cover X 176 to 232. The ring of 9 around
        // the truck reaches down to 195, so its lower part is blocked.
        Grant(PlayerOwner, "Wall", {x, 24});
    }
    EXPECT_EQ(Unload(truck), SafeRefusal::None);
    EXPECT_EQ(Truck(truck).Cargo, 0);
    int decoys = 0;
    const auto entities = Authority.State().SnapshotEntities();
    for (const EntityState& entity : *entities) {
        if (entity.DefinitionId == "Decoy") {
            ++decoys;
            EXPECT_EQ(entity.Owner, PlayerOwner);
            EXPECT_GT(entity.Position.Z, 201);
            EXPECT_NEAR(GroundDistance(entity.Position, {204, 0, 204}), 9, 1e-9);
        }
    }
    EXPECT_EQ(decoys, 3);
}

TEST_F(SupplyRulesTests, DecoysStandBesideEachOtherAndWhoeverIsThere) {
    const EntityKey truck = AddTruck(204, 204);
    Load(truck, 3);
    AddUnit(PlayerOwner, 204, 195, "HeavyTank");  // where the first would go
    // Also on the ring, but in the air, so it is left out of the distances measured below.
    AddUnit(PlayerOwner, 204, 213, "Gunship");
    const auto expectApart = [&](std::size_t standing) {
        std::vector<WorldPosition> places;
        const auto entities = Authority.State().SnapshotEntities();
        for (const EntityState& entity : *entities) {
            if (entity.DefinitionId == "Decoy" || entity.DefinitionId == "HeavyTank") {
                for (const WorldPosition& other : places) {
                    // Compares each one with those collected before it, so every pair is measured
                    // once.
                    EXPECT_GE(GroundDistance(entity.Position, other), 6);
                }
                places.push_back(entity.Position);
            }
        }
        EXPECT_EQ(places.size(), standing);
    };
    EXPECT_EQ(Unload(truck), SafeRefusal::None);
    // The tank and three decoys.
    expectApart(4);

    // The ring holds two more; the third stays on board.
    Load(truck, 3);
    // An order passes as soon as one decoy finds a place, and those without one stay in the cargo.
    // Only when none fits is it refused.
    EXPECT_EQ(Unload(truck), SafeRefusal::None);
    EXPECT_EQ(Truck(truck).Cargo, 1);
    expectApart(6);
    EXPECT_EQ(Unload(truck), SafeRefusal::InvalidPlacement);
}

TEST_F(SupplyRulesTests, DecoysGetBackIntoTheNearestTruckWithRoom) {
    const EntityKey full = AddTruck(102, 100);
    Load(full, 3);
    const EntityKey near = AddTruck(110, 100);
    AddTruck(88, 100);
    AddTruck(101, 100, EnemyOwner);
    const EntityKey decoy = AddUnit(PlayerOwner, 100, 100, "Decoy");
    EXPECT_EQ(Unload(AddUnit(PlayerOwner, 300, 100, "Decoy")), SafeRefusal::MissingPrerequisites);
    // The nearest truck, at 2, is full, and the one at 1 belongs to the enemy. Of the two with
    // room the one at 10 is chosen over the one at 12.
    EXPECT_EQ(Unload(decoy), SafeRefusal::None);
    EXPECT_EQ(Packed, decoy);
    EXPECT_FALSE(Exists(decoy));
    EXPECT_EQ(Truck(near).Cargo, 1);
}

TEST_F(SupplyRulesTests, AFullTruckGoesUpWithABang) {
    const EntityKey spent = AddTruck(100, 100);
    const EntityKey tank = AddUnit(PlayerOwner, 100, 104);
    Step();
    Drain(spent, tank, 0);
    // The truck must be reported while its record can still be read, as its position and owner go
    // into the blast.
    Supply.OnUnitDestroyed(Entity(spent));
    Supply.OnUnitDestroyed(Entity(tank));
    Supply.OnUnitDestroyed(Entity(AddTruck(50, 60, EnemyOwner)));  // never seen by a tick
    // Blasts come out one at a time in the order of the losses, and the tank leaves none. The
    // empty truck makes a small one; the truck that no tick has seen counts as full and makes the
    // large one.
    EXPECT_EQ(Supply.TryTakeBlast(), (SupplyBlast{PlayerOwner, {100, 0, 100}, 14, 120}));
    EXPECT_EQ(Supply.TryTakeBlast(), (SupplyBlast{EnemyOwner, {50, 0, 60}, 24, 500}));
    EXPECT_FALSE(Supply.TryTakeBlast());
}

TEST(SupplyConfigTests, ADecoyShowsTheDamageThatATankWouldShow) {
    EXPECT_EQ(SupplyConfig::DisguisedHealthFraction(100, 100, 400), 1);
    // The decoy has lost 60 hit points, and a tank of 400 that lost 60 would show 340 / 400, or
    // 0.85.
    EXPECT_EQ(SupplyConfig::DisguisedHealthFraction(40, 100, 400), 0.85);
    // A loss of 499 would be more than the whole tank, so a living decoy shows at least 0.01. Only
    // one with no hit points shows 0.
    EXPECT_EQ(SupplyConfig::DisguisedHealthFraction(1, 500, 400), 0.01);
    EXPECT_EQ(SupplyConfig::DisguisedHealthFraction(0, 100, 400), 0);
}

}  // namespace
}  // namespace Ordovan::Rules
