// What an adversary would try: to read from their team's picture something that the team does not see.

#include <gtest/gtest.h>

#include "Definitions/FactionDefinitions.h"
#include "Rules/View/ViewFixture.h"

namespace Ordovan::Rules {
namespace {

class ViewSecrecyTests : public ::testing::Test, protected ViewFixture {
protected:
    ViewSecrecyTests() {
        Sources.TargetOf = [this](const EntityKey& unit) { return unit == EnemyTank ? Target : std::nullopt; };
        Sources.Garrisons = {{.Center = InTheDark, .Slots = 4}};
        Sources.SupplyTrucks = {{.Truck = EnemyTruck, .Owner = EnemyOwner, .Pool = 1000}};
        Strikes = {{.Kind = CommandKind::IonStrike, .Owner = EnemyOwner, .Position = InSight}};
    }

    /// Something changes on the enemy's side: their own picture must show it, and the player's must stay as it is.
    template <typename Change>
    void ExpectSecret(std::string_view what, Change change) {
        SCOPED_TRACE(what);
        const Picture player = See(PlayerOwner);
        const Picture enemy = See(EnemyOwner);
        change();
        EXPECT_TRUE(ShowsTheSame(*See(PlayerOwner, player), *player));
        EXPECT_FALSE(ShowsTheSame(*See(EnemyOwner, enemy), *enemy)) << "nothing has changed at all";
    }
    static bool ShowsTheSame(ViewProjection after, const ViewProjection& before) {
        const bool sameEvents =
            *after.Readouts == *before.Readouts && *after.AbilityReadouts == *before.AbilityReadouts;
        after.Readouts = before.Readouts;
        after.AbilityReadouts = before.AbilityReadouts;
        return sameEvents && after == before;
    }
    void Happens(const CombatReadout& readout) { Readouts = {readout}; }
    void Launches(AbilityReadout readout) {
        readout.Owner = EnemyOwner;
        Strikes = {readout};
    }

    EntityKey EnemyTank = AddUnitAt(EnemyOwner, InSight);
    EntityKey EnemyTruck = AddUnitAt(EnemyOwner, InSight, "SupplyTruck");
    EntityKey HiddenTank = AddUnitAt(EnemyOwner, InTheDark);
    EntityKey HiddenDerrick = AddBuilding(0, 690, 690, "OilDerrick");
    std::optional<EntityKey> Target;
};

TEST_F(ViewSecrecyTests, WhatHappensInTheDarkStaysThere) {
    ExpectSecret("a unit moves", [&] { Change(HiddenTank, {690, 0, 700}, 100); });
    ExpectSecret("a unit is hurt", [&] { Change(HiddenTank, InTheDark, 50); });
    ExpectSecret("a building rises", [&] { AddBuilding(EnemyOwner, 710, 710); });
    ExpectSecret("a crate falls", [&] { Sources.Crates = {{1, CrateKind::Credits, InTheDark}}; });
    ExpectSecret("soldiers man a tower", [&] {
        GarrisonStructureSnapshot& tower = Sources.Garrisons[0];
        tower.OccupantOwner = EnemyOwner;
        tower.OccupantTeam = 2;
        tower.Occupants = {HiddenTank};
    });
    ExpectSecret("a shot falls", [&] {
        Happens({.Attacker = HiddenTank, .Origin = InTheDark, .Position = {690, 0, 690}});
    });
}

TEST_F(ViewSecrecyTests, WhatIsInSightGivesNothingElseAway) {
    ExpectSecret("a tank aims at something in the dark", [&] { Target = HiddenDerrick; });
    ExpectSecret("a truck spends supplies", [&] { Sources.SupplyTrucks[0].Pool = 500; });
    ExpectSecret("a truck loads decoys", [&] {
        Sources.SupplyTrucks[0].Cargo = 2;
        Sources.SupplyTrucks[0].ChargeEndsAt = 6;
    });
    ExpectSecret("a strike comes from a silo",
                 [&] { Launches({.Kind = CommandKind::IonStrike, .Position = InSight, .LaunchOrigin = InTheDark}); });
    for (const auto kind : {CombatReadoutKind::Hit, CombatReadoutKind::Destroyed}) {
        ExpectSecret("a shot into the dark finds somebody", [&] {
            Happens({.Kind = kind,
                     .Attacker = Scout,
                     .Target = HiddenTank,
                     .Origin = Entity(Scout).Position,
                     .Position = InTheDark,
                     .Damage = 30,
                     .TargetOwner = EnemyOwner});
        });
    }
}

TEST_F(ViewSecrecyTests, TheAffairsOfOthersAreTheirs) {
    ExpectSecret("support", [&] { Sources.Support = {{.Recipient = EnemyTank, .Owner = EnemyOwner}}; });
    ExpectSecret("a capture", [&] { Sources.Captures = {{EnemyTank, HiddenDerrick, 0.5, EnemyOwner}}; });
    ExpectSecret("passengers", [&] { Sources.Transports = {{EnemyTank, EnemyOwner, 5, {{"Engineer", 50, 50}}}}; });
    ExpectSecret("a sprint", [&] { Sources.UnitAbilities = {{.Unit = EnemyTank}}; });
    ExpectSecret("a superweapon",
                 [&] { Sources.Abilities = {{.Owner = EnemyOwner, .Ability = "nuke", .Available = true}}; });
    ExpectSecret("armed engineers", [&] { Sources.ReclaimArmed = {EnemyTank}; });
    Strikes.clear();
    ExpectSecret("an airdrop", [&] { Launches({.Kind = CommandKind::Airdrop, .Position = InTheDark}); });
}

TEST_F(ViewSecrecyTests, ADecoyIsATankToOtherTeams) {
    const EntityKey decoy = AddUnitAt(EnemyOwner, {420, 0, 412}, "Decoy");
    const double tankHitPoints = FactionDefinitions::Unit(Faction::Syndicate, "HeavyTank").Hp;
    Change(decoy, {420, 0, 412}, 40);
    const auto seen = See(PlayerOwner)->Find(decoy);
    ASSERT_NE(seen, nullptr);
    EXPECT_EQ(seen->DefinitionId, "HeavyTank");
    EXPECT_DOUBLE_EQ(seen->HealthFraction, 1 - 60 / tankHitPoints);

    ViewEntity asTank = *See(PlayerOwner)->Find(EnemyTank);
    asTank.Key = decoy;
    asTank.Position = seen->Position;
    asTank.HealthFraction = seen->HealthFraction;
    EXPECT_EQ(*seen, asTank) << "nothing else tells them apart";

    const auto own = See(EnemyOwner)->Find(decoy);
    EXPECT_EQ(own->DefinitionId, "Decoy");
    EXPECT_DOUBLE_EQ(own->HealthFraction, 0.4);
}

TEST_F(ViewSecrecyTests, NobodySeesWithOthersEyes) {
    EXPECT_TRUE(See(99)->Entities->empty()) << "a bystander";
    Vision.Update();
    Sources.ViewerOwner = EnemyOwner;
    Sources.ReclaimArmed = {EnemyTank};
    EXPECT_TRUE(ProjectView(Authority.State(), Vision, 1, 0, Sources)->OwnReclaimArmed->empty());
}

}  // namespace
}  // namespace Ordovan::Rules
