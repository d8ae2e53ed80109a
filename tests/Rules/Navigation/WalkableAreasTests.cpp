#include <gtest/gtest.h>

#include "Base/RandomStream.h"
#include "Match/TestGrid.h"
#include "Rules/Navigation/WalkableAreas.h"

namespace Ordovan::Rules {
namespace {

TEST(WalkableAreas, FollowAnyChangesAsIfTheyWereMadeAnew) {
    constexpr int Size = 16;
    RandomStream random(3);
    TestGrid ground(std::vector<std::string>(Size, std::string(Size, '.')));
    for (const Passage& passage : {Passage{.Body = {.IsVehicle = true}}, Passage{.Body = {.Radius = 5}},
                                   Passage{.Body = {}, .LeadsThroughBuildings = true}}) {
        WalkableAreas areas(ground.Grid, passage);
        for (int round = 0; round < 150; ++round) {
            // Every third time, the same place twice: all is as it was.
            const int first = random.Inclusive(0, Size * Size - 1);
            const int second = random.Inclusive(0, Size * Size - 1);
            for (const int cell : {first, round % 3 == 0 ? first : second}) {
                const CellRectangle site{cell % Size, cell / Size, 1, 1};
                if (!ground.Grid.TryReserveFootprint(site, 9)) {
                    ground.Grid.TryReleaseFootprint(site, 9);
                }
            }
            areas.Update();
            const WalkableAreas anew(ground.Grid, passage);
            const int start = random.Inclusive(0, Size * Size - 1);
            for (int cell = 0; cell < Size * Size; ++cell) {
                ASSERT_EQ(areas.AreJoined(start, cell), anew.AreJoined(start, cell)) << round;
            }
        }
    }
}

}  // namespace
}  // namespace Ordovan::Rules
