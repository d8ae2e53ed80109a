#include <gtest/gtest.h>

#include "Hosting/Start/NewMap.h"

namespace Ordovan::Hosting {
namespace {

using Map = std::shared_ptr<const Match::MapBlueprint>;

TEST(NewMapTests, OnlyWhereSomethingFindsNoRoomAnotherMapIsTried) {
    std::vector<Map> tried;
    const auto chosen = OnNewMap("temperate", 7, [&](Map map) {
        tried.push_back(map);
        if (tried.size() < 3) {
            throw Rules::NoRoomError("The base stands in a lake.");
        }
        return map;
    });
    ASSERT_EQ(tried.size(), 3u);
    EXPECT_EQ(chosen, tried.back());
    EXPECT_NE(tried[0]->Provenance().SeedOrCursor, tried[2]->Provenance().SeedOrCursor);

    int calls = 0;
    const auto fail = [&](Map) -> Map {
        ++calls;
        throw ArgumentError("Nobody plays.");
    };
    EXPECT_THROW(OnNewMap("temperate", 7, fail), ArgumentError);
    EXPECT_EQ(calls, 1) << "no map helps against that";
}

}  // namespace
}  // namespace Ordovan::Hosting
