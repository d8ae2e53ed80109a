/*
 * Checks that looking up a unit or building for an owner gives the figures of that owner's
 * faction, and null for an unknown name.
 */
#include <gtest/gtest.h>

#include "Rules/MatchFixture.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {

class FactionCatalogTests : public ::testing::Test, protected MatchFixture {};

TEST_F(FactionCatalogTests, EachOwnerGetsTheRowOfTheirFaction) {
    using namespace FactionCatalog;
    const MatchState& state = Authority.State();
    constexpr std::int64_t nobody = 0;
    constexpr std::int64_t stranger = 99;

    EXPECT_EQ(TryUnitFor(state, EnemyOwner, "Minigunner")->Cost, 80);
    EXPECT_EQ(TryBuildingFor(state, EnemyOwner, "Wall")->Cost, 45);
    // Owners 0 and 99 get the same row as the player instead of null, so only the name can make a
    // lookup fail.
    for (const std::int64_t owner : {PlayerOwner, nobody, stranger}) {
        EXPECT_EQ(TryUnitFor(state, owner, "Minigunner")->Cost, 100) << owner;
        EXPECT_EQ(TryBuildingFor(state, owner, "Wall")->Cost, 50) << owner;
    }
    EXPECT_EQ(TryUnitFor(state, EnemyOwner, "Toaster"), nullptr);
}

}  // namespace Ordovan::Rules
