#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Base/RandomStream.h"

namespace Ordovan {
namespace {

TEST(RandomStream, DrawsTheKnownSequence) {
    RandomStream stream(1);
    for (const std::uint32_t expected : {270369u, 67634689u, 2647435461u, 307599695u, 2398689233u}) {
        EXPECT_EQ(stream.Next(), expected);
    }
    EXPECT_EQ(stream.Draws(), 5);
}

TEST(RandomStream, RefusesWhatItCannotDraw) {
    EXPECT_THROW(RandomStream(0), ArgumentError);
    RandomStream stream(7);
    EXPECT_THROW(stream.Inclusive(2, 1), ArgumentError);
    EXPECT_THROW(stream.Inclusive(-2147483647 - 1, 2147483647), ArgumentRangeError);
    EXPECT_EQ(stream.Inclusive(5, 5), 5);
    EXPECT_EQ(stream.Draws(), 1);
}

}  // namespace
}  // namespace Ordovan
