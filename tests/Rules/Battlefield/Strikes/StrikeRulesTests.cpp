/*
 * Drives the ion cannon, the nuke and the airdrop through the command router and checks their
 * conditions, charging, delays and effects. Strike and Drop send a command and return its refusal,
 * with None for a success; Ability reads the state that the player would see. What was called down
 * happens only as Pass moves the clock on. The toxic zones are shared with the strike rules, so
 * their poison can be tested through a nuke or alone.
 */
#include <gtest/gtest.h>

#include "Rules/Battlefield/Strikes/StrikeRules.h"
#include "Rules/Combat/CombatFixture.h"
#include "Rules/EconomyFixture.h"

namespace Ordovan::Rules {
namespace {

class StrikeRulesTests : public ::testing::Test, protected EconomyFixture {
protected:
    StrikeRulesTests() {
        // Both commands go to the same handler, and they have to be registered before a test sends
        // one.
        Router.RegisterHandler(CommandKind::IonStrike, Strikes);
        Router.RegisterHandler(CommandKind::Airdrop, Strikes);
        Strikes.LandSoldier = [this](std::int64_t owner, Name type, const WorldPosition& place) {
            AddUnit(owner, place.X, place.Z, type);
        };
    }

    // Moves on in steps of half a second, with the clock set first so that all rules see the new
    // time. Strikes land before poison is dealt and before the charges are ticked. A span that is
    // no multiple of 0.5 is rounded up to the next step.
    void Pass(double seconds) {
        for (double end = Clock.Now + seconds; Clock.Now < end;) {
            Clock.Now += 0.5;
            Strikes.Land();
            Earn(0.5);
            ToxicZones.Tick(0.5);
            Strikes.Tick(0.5);
        }
    }
    SafeRefusal Strike(const ActorHandle& actor, const char* kind, const WorldPosition& place = {400, 0, 400}) {
        return Command(actor, CommandKind::IonStrike, Payload::At{place, kind}).Reason;
    }
    SafeRefusal Drop(const WorldPosition& place) {
        return Command(Player, CommandKind::Airdrop, Payload::At{place}).Reason;
    }
    AbilitySnapshot Ability(std::string_view name) {
        for (const AbilitySnapshot& ability : Strikes.Snapshot(PlayerOwner)) {
            if (ability.Ability == name) {
                return ability;
            }
        }
        // A misspelt name ends the test here instead of yielding an empty snapshot that might
        // pass.
        throw std::logic_error("no such ability");
    }

    TestCombatPolicy Weapons;
    CombatRules Combat{Authority, Weapons};
    ToxicZoneRules ToxicZones{Authority, Combat};
    StrikeRules Strikes{Economy, Buildings, Combat, ToxicZones};
};

TEST_F(StrikeRulesTests, TheIonCannonChargesWhileItsBuildingHasPower) {
    EXPECT_EQ(Strike(Player, "ion"), SafeRefusal::MissingPrerequisites);
    EXPECT_FALSE(Ability("ion").Unlocked);
    const EntityKey plant = Grant(PlayerOwner, "PowerPlant", {10, 10});
    const EntityKey center = Grant(PlayerOwner, "CommunicationsCenter", {20, 10});
    Pass(60);
    EXPECT_EQ(Strike(Player, "ion"), SafeRefusal::AbilityCharging);
    // Half of the 120 seconds are done, with the clock at 60.
    EXPECT_NEAR(Ability("ion").ReadyAt, 120, 1);

    Buildings.DestroyBuilding(plant);
    // Neither these 30 seconds without power nor the 30 without the building count, but the 60
    // from before are kept. With 55 more the charge stands at 115 and is still too low; 7 more
    // bring it to 122. Had it started anew, it would not be ready by then.
    Pass(30);
    EXPECT_EQ(Strike(Player, "ion"), SafeRefusal::LowPower);
    Grant(PlayerOwner, "PowerPlant", {10, 10});
    Buildings.DestroyBuilding(center);
    Pass(30);
    EXPECT_EQ(Strike(Player, "ion"), SafeRefusal::MissingPrerequisites);
    Grant(PlayerOwner, "CommunicationsCenter", {20, 10});
    Pass(55);
    EXPECT_EQ(Strike(Player, "ion"), SafeRefusal::AbilityCharging);
    Pass(7);
    EXPECT_TRUE(Ability("ion").Available);
    EXPECT_EQ(Strike(Player, "nuke"), SafeRefusal::MissingPrerequisites);
    EXPECT_EQ(Strike(Player, "ion"), SafeRefusal::None);
    EXPECT_EQ(Ability("ion").Reason, SafeRefusal::AbilityCharging);
    // The next charge starts at the strike and takes the full 120 seconds.
    EXPECT_EQ(Ability("ion").ReadyAt, Clock.Now + 120);
}

TEST_F(StrikeRulesTests, ANukeTakesItsTimeAndEverybodyHearsOfIt) {
    Grant(PlayerOwner, "PowerPlant", {10, 10});
    Grant(PlayerOwner, "NuclearSilo", {20, 10});
    const EntityKey tank = AddUnit(EnemyOwner, 464, 400, "HeavyTank", 1000);
    // An ally right at the centre, to show that a nuke spares its own side.
    const EntityKey own = AddUnit(AllyOwner, 400, 400, "HeavyTank", 1000);
    Pass(181);
    const double launchedAt = Clock.Now;
    ASSERT_EQ(Strike(Player, "nuke"), SafeRefusal::None);
    // It is on its way: nothing holds it up.
    Buildings.DestroyBuilding(Buildings.SnapshotBuildings().back().Key);
    Pass(2.5);
    EXPECT_EQ(Entity(tank).HitPoints, 1000);
    Pass(0.5);
    // The tank stands 64 from the centre and loses 630, three seconds after the launch.
    EXPECT_EQ(Entity(tank).HitPoints, 370);
    EXPECT_EQ(Entity(own).HitPoints, 1000);

    const auto readouts = Strikes.TakeReadouts();
    ASSERT_EQ(readouts.size(), 2u);
    EXPECT_EQ(readouts[0].Event, StrikeEvent::NukeLaunch);
    // The middle of the silo: cell {20, 10} begins at (160, 80), and 16 more on both axes give
    // (176, 96). The place is known although the silo was destroyed during the flight.
    EXPECT_EQ(readouts[0].LaunchOrigin, (WorldPosition{176, 0, 96}));
    EXPECT_EQ(readouts[0].ImpactAt, launchedAt + 3);
    EXPECT_EQ(readouts[1].Event, StrikeEvent::Nuke);
    // Taking the readouts empties the list, so each is handed out once.
    EXPECT_TRUE(Strikes.TakeReadouts().empty());
    Pass(10);
    EXPECT_EQ(Entity(tank).HitPoints, 370) << "no poison";
}

TEST_F(StrikeRulesTests, SyndicateNukesPoisonTheGround) {
    Grant(EnemyOwner, "PowerPlant", {10, 10});
    Grant(EnemyOwner, "NuclearSilo", {20, 10});
    Pass(181);
    // The targets have 2000 hit points to outlive both blast and poison. The soldier, who suffers
    // most, loses 378 + 990 and keeps about 632.
    const EntityKey soldier = AddUnit(PlayerOwner, 400, 464, "Minigunner", 2000);
    const EntityKey jeep = AddUnit(PlayerOwner, 400, 400, "Humvee", 2000);
    const EntityKey plane = AddUnit(PlayerOwner, 400, 400, "Fighter", 2000);
    const EntityKey house = AddBuilding(PlayerOwner, 400, 400, "PowerPlant", 2000);
    const EntityKey neutral = AddUnit(0, 400, 400, "Minigunner", 2000);
    ASSERT_EQ(Strike(Enemy, "nuke"), SafeRefusal::None);
    // Three seconds of flight, then 60 to be sure that the 45 seconds of poison are over.
    Pass(3 + 60);
    // 45 seconds of it, the last half second left out or not.
    const double blast = 630 * 0.6;
    // Poison takes 22 a second from infantry, 0.6 of that from vehicles and a quarter from
    // buildings. The tolerances cover one step of half a second: 11, 6.6 and 2.75.
    EXPECT_NEAR(Entity(soldier).HitPoints, 2000 - blast - 45 * 22, 11);
    EXPECT_NEAR(Entity(jeep).HitPoints, 2000 - blast - 45 * 22 * 0.6, 7);
    EXPECT_NEAR(Entity(house).HitPoints, 2000 - blast - 45 * 22 * 0.25, 3);
    // Aircraft and neutral units suffer the blast but no poison, so the result is exact but for
    // rounding.
    EXPECT_NEAR(Entity(plane).HitPoints, 2000 - blast, 1e-9);
    EXPECT_NEAR(Entity(neutral).HitPoints, 2000 - blast, 1e-9);
}

TEST_F(StrikeRulesTests, PoisonDoesNotAddUpAndTheOldestZoneGoesFirst) {
    const EntityKey first = AddUnit(EnemyOwner, 100, 100, "Minigunner", 1000);
    const EntityKey last = AddUnit(EnemyOwner, 600, 600, "Minigunner", 1000);
    ToxicZones.Add(PlayerOwner, {100, 0, 100}, 20);
    // One zone more than may exist, so the first one, around the first soldier, is dropped and he
    // stays unhurt.
    for (std::size_t i = 0; i < ToxicZoneRules::MaxZones; ++i) {
        ToxicZones.Add(PlayerOwner, {600, 0, 600}, 20);
    }
    ToxicZones.Tick(0.5);
    EXPECT_EQ(Entity(first).HitPoints, 1000);
    // Half a second at 22 takes 11, however many zones overlap here.
    EXPECT_EQ(Entity(last).HitPoints, 989);
    const ToxicZoneSnapshot seen{{600, 0, 600}, 20, Clock.Now + ToxicZoneRules::Seconds};
    EXPECT_EQ(ToxicZones.Snapshot(), std::vector(ToxicZoneRules::MaxZones, seen));
}

TEST_F(StrikeRulesTests, SoldiersLandAroundAnyPlace) {
    EXPECT_EQ(Drop({0, 0, 300}), SafeRefusal::MissingPrerequisites);
    Grant(PlayerOwner, "Airfield", {20, 10});
    const std::size_t before = Authority.State().EntityCount();
    // The airdrop is ready as soon as the airfield stands, while the ion cannon has to charge
    // first.
    ASSERT_EQ(Drop({0, 0, 300}), SafeRefusal::None) << "needs no power";
    EXPECT_EQ(Ability("airdrop").Reason, SafeRefusal::AbilityCharging);
    Pass(1.5);
    EXPECT_EQ(Authority.State().EntityCount(), before);
    Pass(0.5);
    ASSERT_EQ(Authority.State().EntityCount(), before + 4);
    const auto entities = Authority.State().SnapshotEntities();
    for (const EntityState& entity : *entities) {
        if (entity.Key.Kind == EntityKind::Unit) {
            EXPECT_EQ(entity.DefinitionId, "Minigunner");
            EXPECT_EQ(entity.Owner, PlayerOwner);
            // The drop is aimed at the very edge of the map, and the soldiers still land within 10
            // of it.
            EXPECT_LE(GroundDistance(entity.Position, {0, 0, 300}), 10 + 1e-9);
        }
    }
    // The clock is now 89.5 seconds past the drop; the last half second completes the 90 it needs.
    Pass(87.5);
    EXPECT_EQ(Ability("airdrop").Reason, SafeRefusal::AbilityCharging);
    Pass(0.5);
    EXPECT_EQ(Drop({0, 0, 300}), SafeRefusal::None);
}

TEST_F(StrikeRulesTests, NobodyIsCalledWhomTheMatchWouldNotHold) {
    Grant(PlayerOwner, "Airfield", {20, 10});
    int room = 3;
    Strikes.HasRoomFor = [&](int soldiers) { return soldiers <= room; };
    EXPECT_EQ(Drop({400, 0, 400}), SafeRefusal::UnitLimit);
    room = 4;
    // Four soldiers come with a drop, so room for three is refused. The refusal started no charge,
    // since this drop is accepted without any time passing.
    EXPECT_EQ(Drop({400, 0, 400}), SafeRefusal::None);
}

}  // namespace
}  // namespace Ordovan::Rules
