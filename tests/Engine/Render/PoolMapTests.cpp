/*
 * Checks the ground light map that PoolMap fills from a list of light pools. Every test calls Fill
 * and then reads texels back, through LightAt or directly. The tests cover the shape of a beam,
 * the limit on added light and the dark border.
 */
#include <gtest/gtest.h>

#include "Engine/Render/OpenGl/PoolMap.h"

namespace Ordovan::Engine {
namespace {

class PoolMapTests : public testing::Test {
protected:
    /// From 0 to 1.
    float LightAt(const Vector2& place) const {
        // One texel covers one unit of ground, so taking away the origin and dropping the fraction
        // gives the column and row.
        const glm::ivec2 texel(place - map.Origin());
        return static_cast<float>(map.Texels()[texel.y * PoolMap::Side + texel.x][0]) / 255;
    }

    PoolMap map;
};

TEST_F(PoolMapTests, ABeamOpensAheadAndLeavesWhatIsBehindInTheDark) {
    map.Fill({{.From = {50, 1, 50}, .To = {50, 0, 70}, .Radius = 8}}, {50, 0, 50}, 1);
    EXPECT_GT(LightAt({50, 60}), 0.2f);
    EXPECT_GT(LightAt({50, 70}), 0.1f);
    // Five units off the axis there is light near the far end but none one unit ahead of the lamp,
    // so the beam has to widen as it goes.
    EXPECT_GT(LightAt({55, 68}), 0);
    EXPECT_EQ(LightAt({55, 51}), 0);
    EXPECT_EQ(LightAt({50, 44}), 0);
}

TEST_F(PoolMapTests, ACrowdIsBrighterThanOneButDoesNotDazzle) {
    // From and To are the same place, so this pool has no direction.
    const LightPool lantern{.From = {10, 2, 10}, .To = {10, 2, 10}, .Radiance = Vector3(0.5f)};
    map.Fill({lantern}, {0, 0, 0}, 1);
    const float one = LightAt({10, 10});
    map.Fill(std::vector(100, lantern), {0, 0, 0}, 1);
    EXPECT_GT(LightAt({10, 10}), one);
    // A plain sum would be far above 1, yet the byte must stay below 255.
    EXPECT_LT(LightAt({10, 10}), 1);
}

TEST_F(PoolMapTests, WhatLiesBeyondThePictureStaysDark) {
    // The card repeats the outermost texels for ever.
    map.Fill({{.Radius = 1000}}, {0, 0, 0}, 1);
    for (int i = 0; i < PoolMap::Side; ++i) {
        EXPECT_EQ(map.Texels()[i][0], 0);
        // This is the last texel of row i, while the line above walks along row 0.
        EXPECT_EQ(map.Texels()[i * PoolMap::Side + PoolMap::Side - 1][0], 0);
    }
}

}  // namespace
}  // namespace Ordovan::Engine
