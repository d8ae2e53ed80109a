/*
 * Lets crates fall from a fixed seed and checks where they lie, how many there may be and what a
 * unit near one receives. Time passes in Wait, in steps of a tenth of a second, while SendTo puts
 * a unit beside a crate of the wanted kind. A following Tick(0) then hands out the contents
 * without letting time pass.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <span>

#include "Rules/Battlefield/Spoils/CrateRules.h"
#include "Rules/EconomyFixture.h"

namespace Ordovan::Rules {
namespace {

class CrateRulesTests : public ::testing::Test, protected EconomyFixture {
protected:
    void Wait(double seconds) {
        for (int i = 0; i < seconds * 10; ++i) {
            Crates.Tick(0.1);
        }
    }
    /// Of the player's own, where the first crate of this kind lies; there must be one.
    EntityKey SendTo(CrateKind kind, double offset) {
        while (true) {
            for (const CrateSnapshot& crate : Crates.Snapshot()) {
                if (crate.Kind == kind) {
                    return AddUnit(PlayerOwner, crate.Position.X + offset, crate.Position.Z);
                }
            }
            // No crate of this kind lies there yet, so more time passes and the snapshot is taken
            // anew.
            Wait(20);
        }
    }

    CrateRules Crates{Economy, 1};
};

TEST_F(CrateRulesTests, TheyFallOnOpenGroundAndNeverTooMany) {
    Crates.DropFirst();
    EXPECT_EQ(Crates.Snapshot().size(), 3);
    Wait(20 * 30);
    EXPECT_EQ(Crates.Snapshot().size(), 6);
    for (const CrateSnapshot& crate : Crates.Snapshot()) {
        const WorldPosition& place = crate.Position;
        EXPECT_TRUE(place.X >= 60 && place.X <= 708 && place.Z >= 60 && place.Z <= 708);
    }
    CrateRules again(Economy, 1);
    again.DropFirst();
    // The same seed gives the same crates in the same order, and the first three still lead the
    // list after ten minutes.
    EXPECT_TRUE(std::ranges::equal(again.Snapshot(), std::span(Crates.Snapshot()).first(3)));
}

TEST_F(CrateRulesTests, WhoeverComesNearGetsCredits) {
    Crates.DropFirst();
    const double before = Economy.GetCredits(PlayerOwner);
    const EntityKey unit = SendTo(CrateKind::Credits, 14.1);
    // Counted after SendTo, which may have waited and let more crates fall.
    const std::size_t crates = Crates.Snapshot().size();
    Crates.Tick(0);
    EXPECT_EQ(Crates.Snapshot().size(), crates) << "too far away";
    // The first unit has to go, so that the pickup can only come from the one at 14.
    Authority.RemoveEntity(unit);
    SendTo(CrateKind::Credits, 14);
    Crates.Tick(0);
    EXPECT_EQ(Crates.Snapshot().size(), crates - 1);
    EXPECT_EQ(Economy.GetCredits(PlayerOwner), before + 1000);
}

TEST_F(CrateRulesTests, OrTheUnitAndItsBaseAreRepaired) {
    Crates.DropFirst();
    const auto hurt = [this](const EntityKey& key, double hitPoints) {
        SetHitPoints(key, hitPoints);
        return key;
    };
    const EntityKey unit = hurt(SendTo(CrateKind::Repair, 0), 40);
    const EntityKey plant = hurt(AddBuilding(PlayerOwner, 10, 10), 100);
    const EntityKey nearlyWhole = hurt(AddBuilding(PlayerOwner, 30, 10), 490);
    const EntityKey ofAlly = hurt(AddBuilding(AllyOwner, 50, 10), 100);
    Crates.Tick(0);
    EXPECT_EQ(Entity(unit).HitPoints, 100);
    // A building gains 125, so 100 becomes 225. The next one would pass its limit with 490 + 125
    // and stops at 500.
    EXPECT_EQ(Entity(plant).HitPoints, 225);
    EXPECT_EQ(Entity(nearlyWhole).HitPoints, 500);
    EXPECT_EQ(Entity(ofAlly).HitPoints, 100);
}

}  // namespace
}  // namespace Ordovan::Rules
