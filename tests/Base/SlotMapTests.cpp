#include <algorithm>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <iterator>
#include <memory>
#include <string>

#include "Base/SlotMap.h"

namespace Ordovan {
namespace {

using testing::ElementsAre;

using Table = SlotMap<std::string, int>;
static_assert(std::forward_iterator<decltype(std::declval<Table&>().begin())>);
static_assert(std::forward_iterator<decltype(std::declval<const Table&>().begin())>);

TEST(SlotMap, NewEntriesTakeTheMostRecentlyFreedSlot) {
    Table table;
    for (const char* key : {"a", "b", "c", "d"}) {
        table.Set(key, 1);
    }
    table.Set("b", 2);  // stays where it stands
    EXPECT_THAT(table.Keys(), ElementsAre("a", "b", "c", "d"));

    EXPECT_TRUE(table.Remove("a"));
    EXPECT_TRUE(table.Remove("c"));
    EXPECT_FALSE(table.Remove("c"));
    EXPECT_THAT(table.Keys(), ElementsAre("b", "d"));

    table.Set("e", 1);
    table.Set("f", 1);
    table.Set("g", 1);
    EXPECT_THAT(table.Keys(), ElementsAre("f", "b", "e", "d", "g"));
    EXPECT_EQ(table.Size(), 5u);
    EXPECT_EQ(*table.Find("b"), 2);
    EXPECT_EQ(table.Find("a"), nullptr);
}

TEST(SlotMap, ClearForgetsFreedSlots) {
    Table table;
    table.Set("a", 1);
    table.Set("b", 1);
    table.Remove("a");
    table.Clear();
    EXPECT_TRUE(table.Empty());
    EXPECT_EQ(table.begin(), table.end());
    table.Set("c", 1);
    table.Set("d", 1);
    EXPECT_THAT(table.Keys(), ElementsAre("c", "d"));
}

TEST(SlotMap, ReferencesSurviveAdditions) {
    SlotMap<int, std::unique_ptr<int>> table;
    const std::unique_ptr<int>& first = table.Set(0, std::make_unique<int>(7));
    for (int key = 1; key < 1000; ++key) {
        table.Set(key, nullptr);
    }
    EXPECT_EQ(&first, table.Find(0));
    EXPECT_EQ(*first, 7);
}

TEST(SlotMap, WalksInAlgorithmsAndChangesValues) {
    Table table;
    table.Set("gone", 9);
    table.Set("a", 1);
    table.Set("b", 2);
    table.Remove("gone");
    for (auto& [key, value] : table) {
        value *= 10;
    }
    const Table& fixed = table;
    const auto found = std::ranges::find_if(fixed, [](const auto& entry) { return entry.second == 20; });
    ASSERT_NE(found, fixed.end());
    EXPECT_EQ((*found).first, "b");
}

}  // namespace
}  // namespace Ordovan
