#include <gtest/gtest.h>

#include "Match/Economy/SpoilsConfig.h"

namespace Ordovan::Match::SpoilsConfig {
namespace {

TEST(SpoilsConfigTests, SalvageRoundsHalvesToEvenWithinBounds) {
    const struct {
        double Cost;
        double Salvage;
        double Reclaim;
    } cases[] = {{1000, 250, 250}, {300, 100, 75}, {3000, 600, 750}, {1002, 250, 250}, {1006, 252, 252}};
    for (const auto& [cost, salvage, reclaim] : cases) {
        EXPECT_EQ(SalvageReward({.Cost = cost}), salvage);
        EXPECT_EQ(ReclaimCost({.Cost = cost}), reclaim);
    }
}

}  // namespace
}  // namespace Ordovan::Match::SpoilsConfig
