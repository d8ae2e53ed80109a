// What remains of vehicles, and what players make of it.

#include <algorithm>
#include <gtest/gtest.h>

#include "Rules/Battlefield/BattlefieldFixture.h"
#include "Rules/Battlefield/Spoils/SalvageRules.h"

namespace Ordovan::Rules {
namespace {

// The river runs along x at z 600, and the deck covers x 372 to 396 and z 576 to 624. A wreck at
// (384, 600) therefore lies in the middle of the bridge.
EconomyFixtureOptions WithBridge() {
    EconomyFixtureOptions options;
    options.Ground.Obstacles = {{ObstacleKind::River, "", 384, 600, 768, 24, 0, 0, true},
                                {ObstacleKind::Bridge, "", 384, 600, 24, 48, 1, 0, false}};
    return options;
}

class WreckTests : public ::testing::Test, protected BattlefieldFixture {
protected:
    static constexpr CellCoordinate Cell{12, 12};
    // The middle of Cell: with cells 8 wide, cell 12 reaches from 96 to 104.
    static constexpr WorldPosition Middle{100, 0, 100};

    WreckTests() : BattlefieldFixture(WithBridge()) {
        // Takes the place of the match's own spawning. HasRoom lets a test refuse the vehicle, and
        // the 450 hit points given here are what the reclaimed tank's 112.5 is a quarter of.
        Reclaiming.TrySpawn = [this](std::int64_t owner, Name type, const WorldPosition& place) {
            return HasRoom ? Authority.TryAddEntity(EntityKind::Unit, type, owner, place, 450, 450) : std::nullopt;
        };
        Reclaimed =
            Reclaiming.Ended.Subscribe([this](const WreckReclaim& reclaim) { Reasons.push_back(reclaim.Reason); });
        Recycled = Salvage.Recycled.Subscribe([this](const WreckRecycle& recycle) { Paid.push_back(recycle.Credits); });
    }

    /// A vehicle dies.
    void Destroy(Name type = "MediumTank", const WorldPosition& place = Middle) {
        const EntityKey unit = AddUnit(EnemyOwner, place.X, place.Z, type);
        // Copied before the entity is removed, because the wreck is made from the state the unit
        // had when it died.
        const EntityState dead = Entity(unit);
        Authority.RemoveEntity(unit);
        Wrecks.OnUnitDestroyed(dead);
    }
    // One step is half a second. Reclaiming runs before Salvage, so an engineer whose reclaiming
    // fails can take the wreck apart in the same step. Wrecks come last and bring the grid up to
    // date, which is why tests tick once before asking whether vehicles can pass.
    void Tick(int times = 1) {
        for (int i = 0; i < times; ++i) {
            Clock.Now += 0.5;
            Reclaiming.Tick(0.5);
            Salvage.Tick(0.5);
            Wrecks.Tick();
        }
    }
    std::size_t Count() const { return Wrecks.Snapshot().size(); }
    bool CanVehiclesPass() const { return Grid.IsWalkableFor(Cell, true); }

    // Sends the command as a player would: Commit follows only when Validate has no objection. The
    // same command arms an engineer and, sent again, disarms him. The refusal is returned so that
    // tests can compare it.
    SafeRefusal Toggle(const EntityKey& engineer) {
        const CommandRequest request =
            Request(CommandKind::UseUnitAbility, Payload::UnitsAbility{{engineer.Id}, "Reclaim"});
        const std::vector<EntityKey> selection{engineer};
        const CommandExecution execution{Authority.State(), Player, request, selection};
        const SafeRefusal refusal = Reclaiming.Validate(execution);
        if (refusal == SafeRefusal::None) {
            Reclaiming.Commit(execution);
        }
        return refusal;
    }

    // The order of these members matters, since each of the rules is built from ones declared
    // above it. The subscriptions stand last and so are destroyed first, while the lists their
    // callbacks write to still exist.
    BridgeRules Bridges{Authority, Grid, Combat};
    WreckRules Wrecks{Authority, Grid, Bridges};
    ReclaimRules Reclaiming{Economy, Wrecks};
    SalvageRules Salvage{Economy, Wrecks, Reclaiming};
    bool HasRoom = true;
    std::vector<SafeRefusal> Reasons;
    std::vector<double> Paid;
    Subscription Reclaimed;
    Subscription Recycled;
};

TEST_F(WreckTests, AWreckStopsVehiclesForAWhile) {
    // Infantry and aircraft leave no wreck.
    Destroy("Minigunner");
    Destroy("Gunship");
    EXPECT_EQ(Count(), 0);
    Destroy();
    EXPECT_EQ(Wrecks.Snapshot().front().Faction, Faction::Syndicate);
    Tick();
    EXPECT_FALSE(CanVehiclesPass());
    EXPECT_TRUE(Grid.IsWalkable(Cell)) << "infantry climbs over it";
    // The next tick moves the clock to 89.9, when the wreck is still there, and the one after it
    // to 90.4, when it is gone.
    Clock.Now = 89.4;
    Tick();
    EXPECT_EQ(Count(), 1);
    Tick();
    EXPECT_EQ(Count(), 0);
    EXPECT_TRUE(CanVehiclesPass());
}

TEST_F(WreckTests, NobodyIsCaughtInAWreckAndBridgesStayOpen) {
    Destroy("MediumTank", {384, 0, 600});
    Destroy();
    // At (102, 102) the Humvee is in the wreck's own cell, which stays open until it has left;
    // otherwise it would be stuck there.
    const EntityKey next = AddUnit(PlayerOwner, 102, 102, "Humvee");
    Tick();
    EXPECT_TRUE(CanVehiclesPass());
    MoveTo(next, 120, 100);
    Tick();
    EXPECT_FALSE(CanVehiclesPass());
    // The front is the oldest wreck, the one on the bridge. It exists but does not close the deck.
    EXPECT_FALSE(Wrecks.Snapshot().front().BlocksVehicles);
}

TEST_F(WreckTests, TheOldestMakesRoom) {
    Destroy();
    // Lets the first wreck close its cell, so that the last expectation shows the cell being
    // opened again.
    Tick();
    for (int i = 0; i < 32; ++i) {
        Destroy("MediumTank", {300, 0, 100.0 + i});
    }
    EXPECT_EQ(Count(), 32);
    // The 33rd wreck pushed out the first, and its cell is free at once, without another tick.
    EXPECT_TRUE(CanVehiclesPass());
}

TEST_F(WreckTests, InfantryBehindAWreckIsCovered) {
    Destroy();
    // The wreck lies at x 100, just in front of the soldier at 96. A shot from 110 has to pass it;
    // shots from 80 and from 99 start on the soldier's side of it.
    const EntityState soldier = Entity(AddUnit(PlayerOwner, 96, 100, "Minigunner"));
    const EntityState tank = Entity(AddUnit(PlayerOwner, 96, 100, "HeavyTank"));
    const EntityState beyond = Entity(AddUnit(EnemyOwner, 110, 100, "Minigunner"));
    const EntityState behind = Entity(AddUnit(EnemyOwner, 80, 100, "Minigunner"));
    const EntityState between = Entity(AddUnit(EnemyOwner, 99, 100, "Minigunner"));
    // Cover halves bullets against infantry. Cannon shells, and shots at vehicles, keep the full
    // multiplier of 1.
    EXPECT_EQ(Wrecks.CoverMultiplier(beyond, soldier, WeaponType::Bullets), 0.5);
    EXPECT_EQ(Wrecks.CoverMultiplier(beyond, soldier, WeaponType::Cannon), 1);
    EXPECT_EQ(Wrecks.CoverMultiplier(beyond, tank, WeaponType::Bullets), 1);
    EXPECT_EQ(Wrecks.CoverMultiplier(behind, soldier, WeaponType::Bullets), 1);
    EXPECT_EQ(Wrecks.CoverMultiplier(between, soldier, WeaponType::Bullets), 1);
}

TEST_F(WreckTests, EngineersAndHarvestersTakeItApart) {
    Destroy("HeavyTank");
    const EntityKey harvester = AddUnit(PlayerOwner, 105, 100, "Harvester");
    // A harvester needs six ticks, or three seconds, without a break. Five are not enough, and the
    // tick spent out of reach at 130 throws them away, so five more still pay nothing.
    Tick(5);
    MoveTo(harvester, 130, 100);
    Tick();
    MoveTo(harvester, 105, 100);
    Tick(5);
    EXPECT_TRUE(Paid.empty()) << "it had to begin anew";
    Tick();
    EXPECT_EQ(Paid, std::vector{375.0});
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 5375);
    EXPECT_EQ(Count(), 0);

    // Syndicate's are faster, and get more.
    Destroy("HeavyTank", {300, 0, 100});
    AddUnit(EnemyOwner, 300, 100, "Harvester");
    // Three ticks instead of six, and 500 credits instead of 375 for the same kind of tank.
    Tick(2);
    EXPECT_EQ(Count(), 1);
    Tick();
    EXPECT_EQ(Paid.back(), 500);

    // An engineer is done at once, with all that is in reach.
    Destroy("MediumTank", {500, 0, 100});
    Destroy("MediumTank", {504, 0, 100});
    AddUnit(PlayerOwner, 502, 104, "Engineer");
    Tick();
    EXPECT_EQ(Count(), 0);
    // The two harvests before and one payment for each of the two wrecks here.
    EXPECT_EQ(Paid.size(), 4);
}

TEST_F(WreckTests, AnEngineerMakesItDriveAgain) {
    Destroy();
    Tick();
    const EntityKey engineer = AddUnit(PlayerOwner, 104, 100, "Engineer");
    EXPECT_EQ(Toggle(AddUnit(PlayerOwner, 400, 100, "Minigunner")), SafeRefusal::MissingPrerequisites);
    EXPECT_EQ(Toggle(engineer), SafeRefusal::None);
    // Reclaiming takes ten ticks, so five make 0.5. An armed engineer leaves the wreck to this
    // work; unarmed he would have salvaged it in the first tick.
    Tick(5);
    EXPECT_NEAR(Wrecks.Snapshot().front().ReclaimProgress, 0.5, 1e-9);
    MoveTo(engineer, 130, 100);
    Tick();
    // Leaving loses all progress, so the full ten ticks are needed after his return.
    EXPECT_EQ(Wrecks.Snapshot().front().ReclaimProgress, 0);
    MoveTo(engineer, 104, 100);
    Tick(9);
    EXPECT_TRUE(Exists(engineer));
    Tick();
    // The engineer is used up by the vehicle he brings back, which also costs 200 of the 5000
    // credits.
    EXPECT_FALSE(Exists(engineer));
    EXPECT_EQ(Reasons, std::vector{SafeRefusal::None});
    EXPECT_TRUE(Reclaiming.Armed().empty());
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 4800);
    EXPECT_EQ(Count(), 0);
    EXPECT_TRUE(CanVehiclesPass());
    const auto entities = Authority.State().SnapshotEntities();
    const auto tank = std::ranges::find(*entities, Name("MediumTank"), &EntityState::DefinitionId);
    ASSERT_NE(tank, entities->end());
    EXPECT_EQ(tank->Owner, PlayerOwner);
    EXPECT_EQ(tank->Position, Middle);
    // A quarter of the 450 it was spawned with.
    EXPECT_EQ(tank->HitPoints, 112.5);
}

TEST_F(WreckTests, WithoutRoomForAVehicleItIsTakenApart) {
    Destroy();
    const EntityKey engineer = AddUnit(PlayerOwner, 104, 100, "Engineer");
    HasRoom = false;
    Toggle(engineer);
    Tick(9);
    EXPECT_TRUE(Paid.empty());
    // The tenth tick finishes the reclaiming, which is refused for want of room. He is disarmed,
    // and Salvage, running later in the same tick, already pays for the wreck. The balance of 5200
    // shows that the failed attempt cost nothing.
    Tick();
    EXPECT_EQ(Reasons, std::vector{SafeRefusal::InvalidPlacement});
    EXPECT_FALSE(Reclaiming.IsArmed(engineer));
    // They are an engineer like others again.
    EXPECT_EQ(Paid, std::vector{200.0});
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), 5200);
}

TEST_F(WreckTests, ReclaimingNeedsCredits) {
    Destroy();
    const EntityKey engineer = AddUnit(PlayerOwner, 104, 100, "Engineer");
    Toggle(engineer);
    // Leaves 99 credits after he was armed with 5000, which shows that the price is checked again
    // later. A failure for want of credits does not use up the engineer.
    Economy.RemoveCredits(PlayerOwner, 4901);
    Tick(10);
    EXPECT_EQ(Reasons, std::vector{SafeRefusal::InsufficientCredits});
    EXPECT_TRUE(Exists(engineer));
    // Reads the balance first, so that it ends at 99 whatever the ticks before have paid. Arming
    // is refused with 99 and allowed with 100.
    Economy.RemoveCredits(PlayerOwner, Economy.GetCredits(PlayerOwner) - 99);
    EXPECT_EQ(Toggle(engineer), SafeRefusal::InsufficientCredits);
    EXPECT_FALSE(Reclaiming.IsArmed(engineer));
    Economy.AddCredits(PlayerOwner, 1);
    EXPECT_EQ(Toggle(engineer), SafeRefusal::None);
    Economy.RemoveCredits(PlayerOwner, 100);
    EXPECT_EQ(Toggle(engineer), SafeRefusal::None) << "he may always stop";
    EXPECT_FALSE(Reclaiming.IsArmed(engineer));
}

}  // namespace
}  // namespace Ordovan::Rules
