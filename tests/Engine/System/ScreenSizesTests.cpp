/*
 * Checks which window sizes are offered to the player and how stepping through them works.
 */
#include <gtest/gtest.h>

#include "Engine/System/ScreenSizes.h"

namespace Ordovan::Engine {
namespace {

constexpr WindowSize Small{1280, 720};
constexpr WindowSize Large{1920, 1080};

TEST(ScreenSizesTests, EachSizeWithRoomForTheGameIsOfferedOnce) {
    const ScreenSizes sizes({Large, {800, 600}, Small, Small}, Large);
    // The list comes back from small to large, without the repeated size and without 800 by 600.
    EXPECT_EQ(sizes.All(), (std::vector{Small, Large}));
    // When nothing larger is supported, the small size is offered after all, so the list is not
    // empty.
    EXPECT_EQ(ScreenSizes({{800, 600}}, {800, 600}).All(), (std::vector<WindowSize>{{800, 600}}));
}

TEST(ScreenSizesTests, StepsBeginAtTheNearestSizeAndGoRound) {
    const std::vector<WindowSize> supported{Large, Small};
    // 1300 by 740 is not in the list. The step starts from 1280 by 720, the nearest, and leads to
    // the large size.
    EXPECT_EQ(ScreenSizes(supported, {1300, 740}).Next(1), Large);
    EXPECT_EQ(ScreenSizes(supported, Large).Next(1), Small);
    EXPECT_EQ(ScreenSizes(supported, Small).Next(-1), Large);
}

}  // namespace
}  // namespace Ordovan::Engine
