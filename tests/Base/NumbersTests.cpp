#include <gtest/gtest.h>

#include "Base/Numbers.h"

namespace Ordovan {
namespace {

constexpr double NotANumber = std::numeric_limits<double>::quiet_NaN();
constexpr double Infinity = std::numeric_limits<double>::infinity();

TEST(Numbers, HalvesRoundInTwoWays) {
    const struct {
        double Value, ToEven, AwayFromZero;
    } cases[] = {{0.5, 0, 1}, {1.5, 2, 2}, {2.5, 2, 3}, {-2.5, -2, -3}, {2.4, 2, 2}, {-0.6, -1, -1}};
    for (const auto& [value, toEven, awayFromZero] : cases) {
        EXPECT_EQ(RoundHalfToEven(value), toEven) << value;
        EXPECT_EQ(RoundHalfAwayFromZero(value), awayFromZero) << value;
    }
}

TEST(Numbers, LimitsPassNaNOn) {
    EXPECT_TRUE(std::isnan(Max(NotANumber, 1)));
    EXPECT_TRUE(std::isnan(Max(1, NotANumber)));
    EXPECT_TRUE(std::isnan(Min(NotANumber, 1)));
    EXPECT_TRUE(std::isnan(Min(1, NotANumber)));
    EXPECT_TRUE(std::isnan(Clamp(NotANumber, 0, 1)));
    EXPECT_EQ(Max(2, 3), 3);
    EXPECT_EQ(Min(2, 3), 2);
    EXPECT_EQ(Clamp(-1, 0, 1), 0);
    EXPECT_EQ(Clamp(5, 0, 1), 1);
    EXPECT_EQ(Clamp(5, 3, 1), 3);
}

TEST(Numbers, IntegersSaturate) {
    const struct {
        double Value;
        int Expected;
    } cases[] = {{2.9, 2},
                 {-2.9, -2},
                 {1e10, 2147483647},
                 {-1e10, -2147483647 - 1},
                 {NotANumber, 0},
                 {Infinity, 2147483647},
                 {2147483646.5, 2147483646}};
    for (const auto& [value, expected] : cases) {
        EXPECT_EQ(ToIntSaturated(value), expected) << value;
    }
}

TEST(Numbers, CountersStopWhereADoubleLosesOnes) {
    EXPECT_EQ(NextCounter(0), 1);
    EXPECT_EQ(NextCounter(MaxExactInteger), MaxExactInteger);
}

}  // namespace
}  // namespace Ordovan
