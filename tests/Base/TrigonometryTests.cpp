#include <cmath>
#include <gtest/gtest.h>
#include <limits>

#include "Base/RandomStream.h"
#include "Base/Trigonometry.h"

namespace Ordovan {
namespace {

TEST(Trigonometry, RoundsTheHardestAnglesRight) {
    // The first four lie so near to the middle of two doubles that usual C libraries miss one of the two answers; the
    // next two lie next to a multiple of π/2, where almost every digit cancels.
    struct Case {
        double Radians, Sin, Cos;
    };
    for (const Case& angle : {
             Case{0x1.598bae9e632f6p-7, 0x1.598a0aea48996p-7, 0x1.fff8b65d498e0p-1},
             Case{0x1.37b1311fb4936p-22, 0x1.37b1311fb48e9p-22, 0x1.ffffffffffe85p-1},
             Case{0x1.5e5c1cd6c4e6fp-22, 0x1.5e5c1cd6c4e02p-22, 0x1.ffffffffffe21p-1},
             Case{0x1.26851b567579fp-19, 0x1.26851b5674761p-19, 0x1.fffffffffab4bp-1},
             Case{0x1.6c6cbc45dc8dep+5, 1.0, -0x1.6d61b58c99c43p-61},
             Case{0x1.6c6cbc45dc8dep+6, -0x1.6d61b58c99c43p-60, -1.0},
             Case{0x1.86a0000000000p+16, 0x1.24daa9c527e96p-5, -0x1.ffac3841b3da7p-1},
             Case{0x1.4000000000000p+1, 0x1.326af0dcfcab1p-1, -0x1.9a2f7ef858b7dp-1},
             Case{0.0, 0.0, 1.0},
         }) {
        EXPECT_EQ(ExactSin(angle.Radians), angle.Sin) << angle.Radians;
        EXPECT_EQ(ExactSin(-angle.Radians), -angle.Sin) << angle.Radians;
        EXPECT_EQ(ExactCos(angle.Radians), angle.Cos) << angle.Radians;
        EXPECT_EQ(ExactCos(-angle.Radians), angle.Cos) << angle.Radians;
    }
    EXPECT_TRUE(std::isnan(ExactSin(std::numeric_limits<double>::infinity())));
    EXPECT_TRUE(std::isnan(ExactCos(std::numeric_limits<double>::quiet_NaN())));
}

/// Whether no other double lies nearer to the value, as far as the longer type can tell.
bool IsNearest(double rounded, long double value) {
    const double toward = std::nextafter(rounded, value > rounded ? 2.0 : -2.0);
    const long double half = std::fabs(static_cast<long double>(toward) - rounded) / 2;
    return std::fabs(value - rounded) <= half * (1 + 0x1p-9L);
}

TEST(Trigonometry, IsTheNearestDoubleEverywhere) {
    if (std::numeric_limits<long double>::digits < 64) {
        GTEST_SKIP() << "needs a longer type to compare with";
    }
    RandomStream random(1);
    for (int i = 0; i < 50000; ++i) {
        const double angle = std::ldexp(random.Fraction() - 0.5, random.Inclusive(-30, 30));
        ASSERT_TRUE(IsNearest(ExactSin(angle), std::sin(static_cast<long double>(angle)))) << angle;
        ASSERT_TRUE(IsNearest(ExactCos(angle), std::cos(static_cast<long double>(angle)))) << angle;
    }
}

/// How far off an answer is, in steps between neighbouring doubles.
double Steps(double answer, long double value) {
    const double step = std::nextafter(std::fabs(answer), 2 * std::fabs(answer) + 1) - std::fabs(answer);
    return static_cast<double>(std::fabs(answer - value)) / step;
}

TEST(Trigonometry, TheQuickOnesAreNearby) {
    if (std::numeric_limits<long double>::digits < 64) {
        GTEST_SKIP() << "needs a longer type to compare with";
    }
    RandomStream random(1);
    for (int i = 0; i < 200000; ++i) {
        const double angle = std::ldexp(random.Fraction() - 0.5, random.Inclusive(-30, 18));
        ASSERT_LT(Steps(Sin(angle), std::sin(static_cast<long double>(angle))), 1) << angle;
        ASSERT_LT(Steps(Cos(angle), std::cos(static_cast<long double>(angle))), 1) << angle;
        const double x = std::ldexp(random.Fraction() - 0.5, random.Inclusive(-5, 5));
        const double y = std::ldexp(random.Fraction() - 0.5, random.Inclusive(-5, 5));
        ASSERT_LT(Steps(Atan2(y, x), std::atan2(static_cast<long double>(y), static_cast<long double>(x))), 4)
            << y << ' ' << x;
    }
}

TEST(Trigonometry, AxesAndZeroesHaveTheirUsualAngles) {
    for (const double y : {-2.0, -0.0, 0.0, 2.0}) {
        for (const double x : {-2.0, -0.0, 0.0, 2.0}) {
            EXPECT_EQ(Atan2(y, x), std::atan2(y, x)) << y << ' ' << x;
        }
    }
    EXPECT_TRUE(std::isnan(Atan2(std::numeric_limits<double>::quiet_NaN(), 1)));
}

}  // namespace
}  // namespace Ordovan
