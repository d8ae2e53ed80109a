/*
 * Schedules impacts on a clock that the test sets by hand and drains them in batches. Each landing
 * adds its id to a shared vector, from which the order is read. The limits on batch, time ahead
 * and number are probed too, and so is the loss of impacts when their match restarts or ends.
 */
#include <gtest/gtest.h>
#include <vector>

#include "Base/Errors.h"
#include "Core/Combat/ImpactClock.h"
#include "Core/MatchFixture.h"

namespace Ordovan::Core {
namespace {

class ImpactClockTests : public ::testing::Test, protected MatchFixture {
protected:
    bool Schedule(double deadline, int id = 0) {
        return impacts_.TrySchedule(deadline, [this, id] { landed_.push_back(id); });
    }

    ImpactClock impacts_{Authority};
    std::vector<int> landed_;
};

TEST_F(ImpactClockTests, ImpactsLandInOrder) {
    Schedule(5, 1);
    Schedule(3, 2);
    Schedule(3, 3);
    Clock.Now = 4;
    // Ids 2 and 3 are both due at 4, but a batch of one takes the earlier planned.
    EXPECT_EQ(impacts_.Drain(1), 1);
    EXPECT_EQ(impacts_.Drain(64), 1);
    Clock.Now = 5;
    EXPECT_EQ(impacts_.Drain(64), 1);
    EXPECT_EQ(landed_, (std::vector{2, 3, 1}));
    EXPECT_THROW(impacts_.Drain(0), ArgumentRangeError);
    EXPECT_THROW(impacts_.Drain(65), ArgumentRangeError);
}

TEST_F(ImpactClockTests, OnlySoManyAndSoFarAhead) {
    Clock.Now = 10;
    EXPECT_FALSE(Schedule(9.999));
    EXPECT_FALSE(Schedule(3610.001));
    EXPECT_TRUE(Schedule(3610));
    // The impact at 3610 is the first, so 255 more make 256.
    for (int impact = 1; impact < 256; ++impact) {
        EXPECT_TRUE(Schedule(10));
    }
    EXPECT_FALSE(Schedule(10));
}

TEST_F(ImpactClockTests, AnotherMatchKnowsNothingOfThem) {
    Schedule(1);
    Authority.RestartToLobby();
    Authority.Start();
    Clock.Now = 2;
    EXPECT_EQ(impacts_.Drain(64), 0);
    Schedule(3);
    Authority.End();
    EXPECT_EQ(impacts_.Pending(), 0u);
    Clock.Now = 3;
    EXPECT_EQ(impacts_.Drain(64), 0);
    EXPECT_TRUE(landed_.empty());
}

}  // namespace
}  // namespace Ordovan::Core
