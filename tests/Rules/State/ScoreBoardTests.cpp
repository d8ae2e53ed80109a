/*
 * Checks how destroyed units are scored: all three lost tanks are losses for their owner, but only
 * the one shot by the other side is a kill, and the decoy changes neither number.
 */
#include <gtest/gtest.h>

#include "Rules/State/ScoreBoard.h"

namespace Ordovan::Rules {
namespace {

TEST(ScoreBoardTests, CountsForBothSidesButNeitherDecoysNorOwnFire) {
    constexpr std::int64_t one = 1001;
    constexpr std::int64_t two = 2001;
    ScoreBoard board;
    EntityState tank;
    tank.Owner = two;
    tank.DefinitionId = "MediumTank";
    board.OnDestroyed(tank, one);
    board.OnDestroyed(tank, two);
    board.OnDestroyed(tank, 0);
    tank.DefinitionId = "Decoy";
    board.OnDestroyed(tank, one);
    EXPECT_EQ(board.Of(one), (Score{.Kills = 1, .Losses = 0}));
    EXPECT_EQ(board.Of(two), (Score{.Kills = 0, .Losses = 3}));
}

}  // namespace
}  // namespace Ordovan::Rules
