#include <gtest/gtest.h>

#include "Base/UtcTime.h"

namespace Ordovan {
namespace {

TEST(UtcTimeTests, ReadsWhatItWritesAndNothingElse) {
    EXPECT_EQ(WriteUtcTime(1'782'050'709), "2026-06-21T14:05:09Z");
    EXPECT_EQ(ReadUtcTime("2026-06-21T14:05:09Z"), 1'782'050'709);
    EXPECT_EQ(ReadUtcTime("2026-06-21T14:05:09.1234567+00:00"), 1'782'050'709);
    for (const auto* bad : {"", "2026-06-21T14:05:09", "2026-02-30T00:00:00Z", "2026-06-21T24:00:00Z",
                            "2026-06-21 14:05:09Z", "2026-06-21T14:05:09+02:00", "2026-06-21T14:05:09.Z"}) {
        EXPECT_EQ(ReadUtcTime(bad), std::nullopt) << bad;
    }
}

}  // namespace
}  // namespace Ordovan
