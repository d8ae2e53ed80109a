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
    // SmallMatch gives the computer the Syndicate, so both factions are set here. Otherwise the
    // two sides would share it.
    MatchSetup setup = SmallMatch();
    setup.Roster[0].Faction = Faction::Syndicate;
    setup.Roster[1].Faction = Faction::Vanguard;
    return setup;
}

// The base HostedMatch is built first, then Rules is bound to its match, and Start runs last in
// the constructor body, so a test begins with a running match.
class HazardTests : public ::testing::Test, protected HostedMatch {
protected:
    HazardTests() : HostedMatch(SyndicateMatch()) { Match.Start(); }

    // Order plays a tenth of a second after submitting, so time has already moved on when this
    // returns. It speaks for the human and suits the human's units.
    void Send(const EntityKey& unit, const WorldPosition& place) {
        Order(CommandKind::Move, Payload::UnitsAt{{unit.Id}, place});
    }
    // Entity unwraps the lookup, so the unit must still exist. Ask Exists about one that may have
    // died.
    double Harm(const EntityKey& unit) const {
        const EntityState entity = Entity(unit);
        return entity.MaxHitPoints - entity.HitPoints;
    }

    MatchRules& Rules = Match.Rules();
    const WorldPosition Crystal = TestGrid::At(31, 32);
};

TEST_F(HazardTests, WhoeverReachesACrateOpensIt) {
    // The list is copied because See() takes a new picture at each call, and the loop goes through
    // many of them.
    const std::vector<CrateSnapshot> crates = *See()->Crates;
    ASSERT_FALSE(crates.empty());
    const EntityKey scout = Add(Human, "Gunship", 100, 300);
    for (const CrateSnapshot& crate : crates) {
        // The gunship is set back to 100 hit points before each crate, so a crate without credits
        // has to restore it fully for the harm to be 0.
        EntityState hurt = Entity(scout);
        hurt.HitPoints = 100;
        Rules.Authority.TryUpdateEntity(hurt);
        Send(scout, crate.Position);
        const double credits = Rules.Economy.GetCredits(Human);
        // The crate is looked for by its id, since others may still lie on the map when this one
        // is gone.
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
    // Both soldiers stand on the straight line from x 220 to x 300 that the tank is sent along,
    // and they differ in their owner alone.
    const EntityKey soldier = Add(Computer, "Medic", 250, 200);
    const EntityKey friendly = Add(Human, "Medic", 270, 200);
    Send(Add(Human, "HeavyTank", 220, 200), {300, 0, 200});
    Play(8);
    EXPECT_FALSE(Exists(soldier));
    EXPECT_EQ(Harm(friendly), 0);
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
    // Taken before the first step, so that nothing harvested goes uncounted.
    const double before = left();
    Play(1);
    const auto cargo = [&] { return Rules.Harvesters.TryGetSnapshot(harvester).value().Cargo; };
    for (int second = 0; second < 60 && cargo() < 100; ++second) {
        Play(1);
    }
    EXPECT_GE(cargo(), 100);
    // What leaves the field counts double in the cargo: with 50 gone, about 100 is expected, and
    // 80 to 120 passes.
    EXPECT_NEAR(cargo(), 2 * (before - left()), 20);

    const EntityKey tank = Add(Human, "HeavyTank", Crystal.X, Crystal.Z + 24);
    const EntityKey victim = Add(Computer, "Medic", Crystal.X, Crystal.Z);
    // This tank stands about 20 from the victim and is not the ordered target, so its harm tells
    // how far the explosion reaches.
    const EntityKey other = Add(Computer, "HeavyTank", Crystal.X + 18, Crystal.Z - 8);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, victim});
    Play(6);
    EXPECT_EQ(left(), 0) << "the whole field has gone up";
    EXPECT_GT(Harm(other), 0);
}

TEST_F(HazardTests, AComputersSoldiersLeaveTheCrystalToWhichAnAttackMoveHasLedThem) {
    const EntityKey soldier = Add(Computer, "RocketSoldier", Crystal.X, Crystal.Z - 16);
    // The order goes straight into the book, because Order would submit it in the human's name.
    Rules.Orders.Book.Give(soldier, {Task::AttackMove{Crystal}, Crystal});
    Play(8);
    const double harm = Harm(soldier);
    // Harm above 0 shows that the soldier did step on the crystal. The same harm five seconds
    // later shows that he has left it.
    EXPECT_GT(harm, 0);
    Play(5);
    EXPECT_EQ(Harm(soldier), harm);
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
    // The missile needs NukeDelay to arrive, and the extra second lets the zone appear before it
    // is counted.
    Play(GameDefinition::Default.NukeDelay + 1);
    ASSERT_EQ(See()->ToxicZones->size(), 1u);
    // Both medics are added after the impact, so what they lose comes from the ground and not from
    // the blast.
    const EntityKey enemy = Add(Computer, "Medic", 300, 400);
    const EntityKey ours = Add(Human, "Medic", 330, 400);
    Play(2);
    EXPECT_GT(Harm(enemy), 20);
    EXPECT_EQ(Harm(ours), 0);
}

}  // namespace
}  // namespace Ordovan::Hosting
