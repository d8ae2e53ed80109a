#include <algorithm>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <vector>

#include "Base/Name.h"

namespace Ordovan {
namespace {

TEST(Name, EqualTextsAreOneNameHoweverTheyAreGiven) {
    const std::string text = "HeavyTank";
    const Name name = "HeavyTank";
    EXPECT_EQ(name, Name(text));
    EXPECT_EQ(std::hash<Name>{}(name), std::hash<Name>{}(Name(std::string_view(text))));
    EXPECT_TRUE(name == text && name == "HeavyTank" && name == std::string_view(text));
    EXPECT_NE(name, Name("heavytank"));
    EXPECT_EQ(name.ToString(), text);
}

TEST(Name, EmptyTextIsTheEmptyName) {
    EXPECT_EQ(Name(""), Name());
    EXPECT_TRUE(Name("").Empty());
    EXPECT_EQ(Name().Text(), "");
}

TEST(Name, OrderIsThatOfTheBytes) {
    std::vector<Name> names{"b", "a", "Z", "é", "ab", ""};
    std::ranges::sort(names);
    EXPECT_THAT(names, testing::ElementsAre("", "Z", "a", "ab", "b", "é"));
}

}  // namespace
}  // namespace Ordovan
