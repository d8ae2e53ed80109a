#include <gtest/gtest.h>

#include "UI/Look/HudLayout.h"

namespace Ordovan::UI {
namespace {

using Engine::Placement;
using Engine::Vector2;

HudLayout Between(Vector2 size, float left, float right) {
    HudLayout layout(size, false);
    layout.Left = left;
    layout.Right = right;
    return layout;
}

void ExpectPlace(const Placement& place, Vector2 position, Vector2 size) {
    EXPECT_EQ(place.Position, position);
    EXPECT_EQ(place.Size, size);
}

TEST(HudLayout, TheSelectionFindsRoomBetweenMinimapAndSidebar) {
    ExpectPlace(Between({1280, 720}, 216, 250).Selection(), {-17, 8}, {360, 68});
    // Too narrow for it: it stands above the minimap.
    ExpectPlace(Between({600, 720}, 216, 250).Selection(), {8, 216}, {334, 68});
    // Narrow ones need a second row.
    ExpectPlace(Between({726, 720}, 216, 250).Selection(), {-17, 8}, {240, 68});
    ExpectPlace(Between({725, 720}, 216, 250).Selection(), {-17, 8}, {239, 112});
}

TEST(HudLayout, ControlGroupsGrowASecondColumnWhereTheScreenIsLow) {
    HudLayout low = Between({1280, 380}, 216, 250);
    const HudLayout::Grid grid = low.Groups(5);
    EXPECT_EQ(grid.Columns, 2);
    EXPECT_EQ(grid.Rows, 3);
    ExpectPlace(grid.Place, {8, 156}, {92, 140});
    EXPECT_EQ(low.Groups(0).Place.Size, Vector2(0));
    low.Size.y = 1080;
    EXPECT_EQ(low.Groups(5).Columns, 1);
}

TEST(HudLayout, MenusFollowTheRoom) {
    struct Case {
        Vector2 Size;
        MenuSize Expected;
    };
    for (const Case& c :
         {Case{{599, 1000}, MenuSize::Narrow}, Case{{600, 559}, MenuSize::Compact}, Case{{899, 800}, MenuSize::Compact},
          Case{{900, 560}, MenuSize::Medium}, Case{{1499, 900}, MenuSize::Medium}, Case{{1500, 560}, MenuSize::Wide}}) {
        EXPECT_EQ(MenuSizeFor(c.Size), c.Expected) << c.Size.x << " x " << c.Size.y;
    }
}

}  // namespace
}  // namespace Ordovan::UI
