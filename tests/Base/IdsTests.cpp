#include <gtest/gtest.h>

#include "Base/Ids.h"

namespace Ordovan {
namespace {

TEST(Ids, TextFormReadsBackAndKeepsTheOrder) {
    const Uid uid{0x0123456789abcdef, 0xfedcba9876543210};
    EXPECT_EQ(uid.ToString(), "0123456789abcdeffedcba9876543210");
    EXPECT_EQ(Uid::Parse(uid.ToString()), uid);
    const Uid later{uid.High + 1, 0};
    EXPECT_LT(uid, later);
    EXPECT_LT(uid.ToString(), later.ToString());
}

TEST(Ids, ParseTakesExactly32LowercaseDigits) {
    const std::string right(32, 'a');
    EXPECT_TRUE(Uid::Parse(right));
    for (const std::string& wrong : {std::string(), right.substr(1), right + "a", "A" + right.substr(1),
                                     "-" + right.substr(1), right.substr(1) + "g"}) {
        EXPECT_FALSE(Uid::Parse(wrong)) << wrong;
    }
}

TEST(Ids, SeededIdsRepeatAndFreshOnesDoNot) {
    IdSource ids = SeededIds(5);
    IdSource same = SeededIds(5);
    IdSource other = SeededIds(6);
    const Uid first = ids();
    EXPECT_EQ(first, same());
    EXPECT_NE(first, other());
    const Uid second = ids();
    EXPECT_NE(second, first);
    EXPECT_EQ(second, same());
    EXPECT_NE(FreshUid(), FreshUid());
}

}  // namespace
}  // namespace Ordovan
