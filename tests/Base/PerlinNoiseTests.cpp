#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>

#include "Base/PerlinNoise.h"

namespace Ordovan {
namespace {

TEST(PerlinNoiseTests, IsSmoothEverywhereAndUsesItsRange) {
    float lowest = 1;
    float highest = 0;
    for (float y = -7.3f; y < 7; y += 0.37f) {
        for (float x = -9; x < 9; x += 0.01f) {
            const float here = PerlinNoise(x, y);
            EXPECT_LT(std::abs(PerlinNoise(x + 0.01f, y) - here), 0.03f) << x << ' ' << y;
            lowest = std::min(lowest, here);
            highest = std::max(highest, here);
        }
    }
    EXPECT_LT(lowest, 0.2f);
    EXPECT_GT(highest, 0.8f);
}

}  // namespace
}  // namespace Ordovan
