#include <gtest/gtest.h>

#include "Base/Gradual.h"

namespace Ordovan {
namespace {

TEST(GradualTests, DoesAsManyPiecesAsThereIsTimeFor) {
    int done = 0;
    const auto work = [&]() -> Gradual {
        for (; done < 100; ++done) {
            co_yield 0.0f;
        }
    };
    Gradual building = work();
    EXPECT_FALSE(building.AdvanceFor(0));
    EXPECT_FALSE(building.AdvanceFor(0));
    EXPECT_EQ(done, 1);
    EXPECT_TRUE(building.AdvanceFor(1e9));
    EXPECT_EQ(done, 100);
}

}  // namespace
}  // namespace Ordovan
