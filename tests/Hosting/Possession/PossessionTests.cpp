// Units that the player steers in first person, on open ground.

#include <gtest/gtest.h>
#include <numbers>

#include "Base/Angles.h"
#include "Hosting/HostedMatch.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

class PossessionTests : public ::testing::Test, protected HostedMatch {
protected:
    static constexpr double Pi = std::numbers::pi;

    PossessionTests() { Match.Start(); }

    /// A new unit that looks along +z, and its player in it.
    EntityKey Enter(Name type, double x = 250, double z = 250) {
        const EntityKey unit = Add(Human, type, x, z);
        EntityState turned = Entity(unit);
        turned.HeadingRadians = Pi;
        Rules.Authority.TryUpdateEntity(turned);
        EXPECT_EQ(Rules.Drivers.Begin(Human, unit), PossessionRefusal::None);
        Rules.RefreshFog();
        return unit;
    }
    PossessionDriver& Driver() { return *Rules.Drivers.Find(Human); }
    /// The player holds this until told otherwise.
    bool Hold(PossessionInput input) {
        input.Unit = Driver().Unit();
        input.Seq = ++Sequence;
        return Driver().Submit(input);
    }
    /// Frames in which only the player acts.
    void Steer(double seconds, double frame = 0.1) {
        for (double steered = 0; steered < seconds - 1e-9; steered += frame) {
            Rules.Clock.Now += frame;
            Rules.Drivers.Step(frame);
        }
    }
    WorldPosition At(const EntityKey& unit) const { return Entity(unit).Position; }
    double Harm(const EntityKey& unit) const {
        const auto entity = Rules.State().TryGetEntity(unit);
        return entity ? entity->MaxHitPoints - entity->HitPoints : 1e9;
    }

    MatchRules& Rules = Match.Rules();
    std::int64_t Sequence = 0;
};

TEST_F(PossessionTests, OnlySoundAndFreshInputCounts) {
    const EntityKey unit = Enter("Minigunner");
    const auto submit = [&](PossessionInput input) {
        input.Unit = unit;
        return Driver().Submit(input);
    };
    EXPECT_TRUE(submit({.Seq = 5}));
    EXPECT_FALSE(submit({.Seq = 5}));
    EXPECT_FALSE(submit({.Seq = 6, .YawRadians = 2e6}));
    EXPECT_FALSE(submit({.Seq = 6, .PitchRadians = std::nan("")}));
    EXPECT_FALSE(submit({.Seq = 6, .MoveX = std::nan("")}));
    EXPECT_TRUE(submit({.Seq = 6, .PitchRadians = 1e9}));
    EXPECT_FALSE(Driver().Submit({.Unit = Add(Human, "Minigunner", 300, 300), .Seq = 7}));
    // Nothing was heard for a while; what was sent before that is still old.
    Driver().ReleaseIntent();
    EXPECT_FALSE(submit({.Seq = 6}));
}

TEST_F(PossessionTests, InfantryWalksAsThePlayerPushesAndLooksWhereHeLooks) {
    const EntityKey soldier = Enter("Minigunner");
    Hold({.MoveX = 3, .MoveZ = 4, .YawRadians = 1});
    Steer(1);
    EXPECT_NEAR(At(soldier).X, 250 + 12 * 0.6, 1e-6);
    EXPECT_NEAR(At(soldier).Z, 250 + 12 * 0.8, 1e-6);
    EXPECT_NEAR(Entity(soldier).HeadingRadians, 1 - Pi, 1e-9);
    // Of a frame that long, the end is dropped.
    Steer(1, 1);
    EXPECT_NEAR(At(soldier).X, 250 + 12 * 0.6 * 1.8, 1e-6);
    Driver().ReleaseIntent();
    const WorldPosition stop = At(soldier);
    Steer(1);
    EXPECT_EQ(At(soldier), stop);
}

TEST_F(PossessionTests, DogsCatchWhoeverIsSteeredAwayFromThem) {
    const EntityKey soldier = Enter("Minigunner", 100);
    const EntityKey dog = Add(Computer, "AttackDog", 70, 250);
    Rules.Orders.Book.Give(dog, {Task::Attack{soldier}});
    // He runs sideways and looks back.
    for (double time = 0; time < 5 && Rules.State().TryGetLiving(soldier); time += 0.05) {
        Hold({.MoveX = 1, .YawRadians = -Pi / 2});
        Match.Advance(0.05);
    }
    EXPECT_FALSE(Rules.State().TryGetLiving(soldier));
}

TEST_F(PossessionTests, TanksDriveAlongTheirHull) {
    const EntityKey tank = Enter("MediumTank");
    Hold({.MoveZ = 1});
    Steer(1);
    EXPECT_NEAR(At(tank).Z, 266, 1e-6);
    Hold({.MoveZ = -1});
    Steer(1);
    EXPECT_NEAR(At(tank).Z, 266 - 16 * 0.6, 1e-6);
    const WorldPosition stop = At(tank);
    Hold({.MoveX = 1});
    Steer(1);
    EXPECT_EQ(At(tank), stop);
    EXPECT_NEAR(NormalizeAngle(Entity(tank).HeadingRadians - Pi), ToRadians(75), 1e-9);
}

TEST_F(PossessionTests, ATankGetsOutOfTheMiddleOfItsArmyButNotThroughOthers) {
    const EntityKey tank = Enter("MediumTank");
    for (const double x : {-6, 0, 6}) {
        for (const double z : {-6, 6, 12}) {
            Add(Human, "HeavyTank", 250 + x, 250 + z);
        }
    }
    const EntityKey enemy = Add(Computer, "HeavyTank", 250, 290);
    Play(0.1);
    Hold({.MoveZ = 1});
    Steer(3);
    EXPECT_GT(At(tank).Z, 275);
    EXPECT_GT(GroundDistance(At(tank), At(enemy)), 5);
}

TEST_F(PossessionTests, DecoysOnlyTurnAndFireBlanks) {
    const EntityKey enemy = Add(Computer, "HeavyTank", 250, 262);
    const EntityKey decoy = Enter("Decoy");
    Hold({.Fire = true});
    Steer(1);
    EXPECT_EQ(Harm(enemy), 0);
    Hold({.MoveX = 1, .MoveZ = 1});
    Steer(1);
    EXPECT_EQ(At(decoy), (WorldPosition{250, 0, 250}));
    EXPECT_NE(Entity(decoy).HeadingRadians, Pi);
}

TEST_F(PossessionTests, ATankFiresOnceItsTurretHasComeRound) {
    const EntityKey enemy = Add(Computer, "HeavyTank", 265, 250);
    const EntityKey tank = Enter("HeavyTank");
    Hold({.YawRadians = Pi / 2, .Fire = true, .SemiAuto = true});
    Steer(0.5);
    EXPECT_NEAR(Driver().TryGetTurret()->YawRadians, ToRadians(30), 1e-9);
    Steer(0.9);
    EXPECT_EQ(Harm(enemy), 0);
    Steer(0.2);
    const double harm = Harm(enemy);
    EXPECT_GT(harm, 0);
    // One shot for each pull.
    Steer(5);
    EXPECT_EQ(Harm(enemy), harm);
    Hold({.YawRadians = Pi / 2});
    Steer(0.1);
    Hold({.YawRadians = Pi / 2, .Fire = true, .SemiAuto = true});
    Steer(0.1);
    EXPECT_EQ(Harm(enemy), 2 * harm);
    Hold({.YawRadians = Pi / 2});
    Steer(5);
    Hold({.YawRadians = Pi / 2, .Fire = true, .SemiAuto = true});
    Hold({.YawRadians = Pi / 2});
    Steer(0.1);
    EXPECT_EQ(Harm(enemy), 3 * harm) << "pulled and let go within one frame";
    EXPECT_EQ(Entity(tank).HeadingRadians, Pi) << "the hull stays";
}

TEST_F(PossessionTests, WhoAimsAtNobodyFiresNoShot) {
    const auto shots = [this] {
        return std::ranges::count(Rules.Combat.TakeReadouts(), CombatReadoutKind::Shot, &CombatReadout::Kind);
    };
    for (const Name type : {"HeavyTank", "Artillery", "Minigunner", "Bomber"}) {
        Enter(type);
        Hold({.Fire = true});
        Steer(2);
        EXPECT_EQ(shots(), 0) << type.Text();
        Rules.Drivers.End(Human);
        Play(1);
    }
}

TEST_F(PossessionTests, SteeredUnitsReachFarther) {
    const auto reach = [this](const EntityKey& unit) { return Rules.Combat.TryShooter(unit)->Reach; };
    const EntityKey tank = Enter("MediumTank");
    EXPECT_DOUBLE_EQ(reach(tank), 24);
    Rules.Drivers.End(Human);
    EXPECT_DOUBLE_EQ(reach(tank), 20);
}

TEST_F(PossessionTests, ShellsAndBombsFallWhereTheyAreAimed) {
    const EntityKey far = Add(Computer, "HeavyTank", 250, 272);
    const EntityKey near = Add(Computer, "HeavyTank", 250, 256);
    Enter("Artillery");
    // 15 degrees up: half its range.
    Hold({.PitchRadians = ToRadians(15), .Fire = true});
    Steer(2);
    EXPECT_GT(Harm(far), 0);
    EXPECT_EQ(Harm(near), 0);
    Rules.Drivers.End(Human);
    Play(0.6);

    const EntityKey below = Add(Computer, "HeavyTank", 400, 252);
    const EntityKey bomber = Enter("Bomber", 400, 250);
    EXPECT_EQ(At(bomber).Y, 32);
    Hold({.MoveZ = -1, .Fire = true});
    Steer(0.1);
    Driver().ReleaseIntent();
    Play(3);
    EXPECT_GT(Harm(below), 0);
}

TEST_F(PossessionTests, FightersHuntAircraftAndGunshipsTheGround) {
    const EntityKey plane = Add(Computer, "Bomber", 250, 270);
    const EntityKey tank = Add(Computer, "HeavyTank", 250, 262);
    const EntityKey fighter = Enter("Fighter");
    Hold({.MoveZ = -1, .Fire = true});
    Steer(0.1);
    EXPECT_GT(Harm(plane), 0);
    EXPECT_EQ(Harm(tank), 0);
    Rules.Drivers.End(Human);
    Rules.Authority.RemoveEntity(fighter);
    Play(0.6);

    Enter("Gunship");
    const double before = Harm(tank);
    Hold({.PitchRadians = std::atan2(-34, 12), .Fire = true});
    Steer(0.1);
    EXPECT_GT(Harm(tank), before);
}

TEST_F(PossessionTests, AircraftTurnBackAtTheEdgeOfTheMap) {
    for (const char* type : {"Fighter", "Gunship"}) {
        SCOPED_TRACE(type);
        const EntityKey aircraft = Enter(type, 60, 250);
        // Westward, whatever happens.
        const bool hovers = std::string_view(type) == "Gunship";
        Hold({.MoveX = hovers ? -1.0 : 0.0, .MoveZ = hovers ? 0.0 : 1.0, .YawRadians = -Pi / 2});
        double west = 60;
        for (int i = 0; i < 100; ++i) {
            Steer(0.1);
            west = std::min(west, At(aircraft).X);
        }
        EXPECT_LT(west, 40);
        EXPECT_GT(west, 0.5);
        Rules.Drivers.End(Human);
        Rules.Clock.Now += 1;
    }
}

TEST_F(PossessionTests, AStormHoldsSteeredAircraftLikeAllOthers) {
    const EntityKey gunship = Enter("Gunship");
    Hold({.MoveZ = 1});
    Rules.Orders.Movement.AirGrounded = true;
    Steer(1);
    EXPECT_EQ(At(gunship).Z, 250);
    Rules.Orders.Movement.AirGrounded = false;
    Steer(1);
    EXPECT_GT(At(gunship).Z, 260);
}

TEST_F(PossessionTests, DogsLeapAtTheirPrey) {
    const EntityKey prey = Add(Computer, "Minigunner", 250, 257);
    const EntityKey dog = Enter("AttackDog");
    Hold({.Fire = true});
    Steer(0.1);
    EXPECT_NEAR(At(dog).Z, 254, 1e-9);
    EXPECT_GT(Harm(prey), 0);
}

TEST_F(PossessionTests, AMedicHealsWhomItsPlayerLooksAt) {
    const auto wound = [this](double x, double z) {
        const EntityKey soldier = Add(Human, "Minigunner", x, z);
        EntityState wounded = Entity(soldier);
        wounded.HitPoints = 5;
        Rules.Authority.TryUpdateEntity(wounded);
        return soldier;
    };
    const EntityKey nearer = wound(255, 250);
    const EntityKey chosen = wound(250, 262);
    const EntityKey medic = Enter("Medic");
    Hold({.Fire = true});
    Steer(0.1);
    EXPECT_EQ(Rules.Drivers.DriverOf(medic)->HealFocus(), chosen);
    Rules.Support.Tick(0.5);
    EXPECT_GT(Entity(chosen).HitPoints, 5);
    EXPECT_EQ(Entity(nearer).HitPoints, 5);
    Hold({});
    Steer(0.1);
    EXPECT_FALSE(Rules.Drivers.DriverOf(medic)->HealFocus());
}

TEST_F(PossessionTests, AnEngineerTakesTheBuildingBeforeHim) {
    const auto derrick = Rules.Buildings.TryCreateStartingBuilding(0, "OilDerrick", {31, 34});
    ASSERT_TRUE(derrick);
    const double middle = At(*derrick).X;
    const EntityKey engineer = Enter("Engineer", middle, At(*derrick).Z - 30);
    Rules.RefreshFog();
    Hold({.MoveZ = 1, .Fire = true});
    Steer(0.1);
    EXPECT_EQ(Entity(*derrick).Owner, 0) << "too far";
    Steer(1.5);
    EXPECT_EQ(Entity(*derrick).Owner, Human);
    EXPECT_FALSE(Exists(engineer));
    EXPECT_FALSE(Rules.Possession.TryGetPossessed(Human)) << "he has nobody left to steer";
}

TEST_F(PossessionTests, ASteeredUnitHeedsItsPlayerAlone) {
    const EntityKey tank = Add(Human, "MediumTank", 250, 250);
    Order(CommandKind::AttackMove, Payload::UnitsAt{{tank.Id}, {250, 0, 300}});
    ASSERT_EQ(Rules.Drivers.Begin(Human, tank), PossessionRefusal::None);
    const WorldPosition place = At(tank);
    const EntityKey enemy = Add(Computer, "RepairVehicle", 250, 262);
    Order(CommandKind::Move, Payload::UnitsAt{{tank.Id}, {250, 0, 300}});
    Play(2);
    EXPECT_EQ(At(tank), place);
    EXPECT_EQ(Harm(enemy), 0);
    Rules.Drivers.End(Human);
    Play(2);
    EXPECT_GT(Harm(enemy), 0);
}

TEST_F(PossessionTests, WhoIsHitBySomebodySteeredAnswers) {
    const EntityKey enemy = Add(Computer, "HeavyTank", 250, 288);
    const EntityKey sniper = Enter("Sniper");
    Hold({.Fire = true});
    Steer(0.1);
    EXPECT_GT(Harm(enemy), 0);
    EXPECT_EQ(Rules.Orders.Combat.GetTarget(enemy), sniper);
}

TEST_F(PossessionTests, NobodySavesShotsWhileSteered) {
    const EntityKey plane =
        Rules.Authority.TryAddEntity(EntityKind::Unit, "Bomber", Computer, {250, 0, 270}, 1e6, 1e6).value();
    const EntityKey fighter = Enter("Fighter");
    const auto shots = [this] {
        return std::ranges::count(Rules.Combat.TakeReadouts(), CombatReadoutKind::Shot, &CombatReadout::Kind);
    };
    const auto pull = [&] {
        Rules.Clock.Now += 20;
        Hold({.MoveZ = -1});
        Hold({.MoveZ = -1, .Fire = true, .SemiAuto = true});
        Steer(0.02, 0.02);
    };
    const auto leaveAndFire = [&] {
        Rules.Clock.Now += 20;
        Rules.Drivers.End(Human);
        Rules.Combat.TryFire(fighter, plane);
    };
    pull();
    EXPECT_EQ(shots(), 1);
    Steer(0.02, 0.02);
    pull();
    EXPECT_EQ(shots(), 1) << "let go and pulled again within one frame";
    leaveAndFire();
    EXPECT_EQ(shots(), 1) << "left while firing";

    Rules.Clock.Now += 1;
    ASSERT_EQ(Rules.Drivers.Begin(Human, fighter), PossessionRefusal::None);
    leaveAndFire();
    EXPECT_EQ(shots(), 1) << "taken over while firing, and left at once";

    Rules.Clock.Now += 1;
    ASSERT_EQ(Rules.Drivers.Begin(Human, fighter), PossessionRefusal::None);
    Steer(0.02, 0.02);
    pull();
    EXPECT_EQ(shots(), 1) << "taken over while firing";
}

TEST_F(PossessionTests, AHarvesterThatWasSteeredGoesOnToWhereItWasSent) {
    const EntityKey harvester = Add(Human, "Harvester", 100, 400);
    const EntityKey tank = Add(Human, "MediumTank", 100, 440);
    Order(CommandKind::ReverseMove, Payload::UnitsAt{{harvester.Id}, {180, 0, 400}});
    Order(CommandKind::Move, Payload::UnitsAt{{tank.Id}, {180, 0, 440}});
    for (const EntityKey& unit : {harvester, tank}) {
        Play(1);
        ASSERT_EQ(Rules.Drivers.Begin(Human, unit), PossessionRefusal::None);
        Play(1);
        Rules.Drivers.End(Human);
    }
    EXPECT_FALSE(Rules.Orders.Book.IsReversing(harvester)) << "though it was told to back up";
    Play(15);
    EXPECT_NEAR(At(harvester).X, 180, 1);
    EXPECT_LT(At(tank).X, 160) << "others wait for orders";
}

TEST_F(PossessionTests, AHarvesterThatFleesWhileItIsSteeredGoesHome) {
    const EntityKey harvester = Add(Human, "Harvester", 100, 400);
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, {180, 0, 400}});
    ASSERT_EQ(Rules.Drivers.Begin(Human, harvester), PossessionRefusal::None);
    Order(CommandKind::UseUnitAbility, Payload::UnitsAbility{{harvester.Id}});
    Rules.Drivers.End(Human);
    Play(1);
    EXPECT_EQ(Rules.Harvesters.TryGetSnapshot(harvester)->State, HarvesterState::ReturningToRefinery);
}

TEST_F(PossessionTests, AHarvesterThatDiesAsItsPlayerLeavesGetsNoOrder) {
    const EntityKey harvester = Add(Human, "Harvester", 100, 400);
    Order(CommandKind::Move, Payload::UnitsAt{{harvester.Id}, {180, 0, 400}});
    ASSERT_EQ(Rules.Drivers.Begin(Human, harvester), PossessionRefusal::None);
    Rules.Combat.ApplyHazardDamage(harvester, 1e9, DamageCause::Cannon, {});
    Rules.Drivers.End(Human);
    EXPECT_FALSE(Rules.Orders.Book.Find(harvester));
}

TEST_F(PossessionTests, DeathEndsThePossession) {
    const EntityKey tank = Enter("MediumTank");
    Rules.Combat.ApplyHazardDamage(tank, 1e9, DamageCause::Cannon, {});
    Play(0.2);
    EXPECT_FALSE(Rules.Drivers.Find(Human));
    EXPECT_EQ(Rules.Drivers.Begin(Human, tank), PossessionRefusal::NotOwned);
    EXPECT_EQ(Rules.Drivers.Begin(Human, Add(Human, "MediumTank", 250, 250)), PossessionRefusal::Cooldown);
}

}  // namespace
}  // namespace Ordovan::Hosting
