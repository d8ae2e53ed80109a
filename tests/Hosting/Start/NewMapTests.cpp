#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Hosting/Start/NewMap.h"

namespace Ordovan::Hosting {
namespace {

using Map = std::shared_ptr<const Match::MapBlueprint>;

TEST(NewMapTests, AnErrorLeadsToTheNextMapThreeTimes) {
    for (const std::size_t errors : {0, 3, 4}) {
        std::vector<Map> tried;
        const auto make = [&](Map map) {
            tried.push_back(map);
            if (tried.size() <= errors) {
                throw InvalidOperationError("The base stands in a lake.");
            }
            return map;
        };
        if (errors < 4) {
            const Map map = OnNewMap("temperate", 7, make);
            EXPECT_EQ(map, tried.back());
            EXPECT_EQ(tried.size(), errors + 1);
        } else {
            EXPECT_THROW(OnNewMap("temperate", 7, make), InvalidOperationError);
            EXPECT_EQ(tried.size(), errors);
            EXPECT_NE(tried.front()->Provenance().SeedOrCursor, tried.back()->Provenance().SeedOrCursor);
        }
    }
}

}  // namespace
}  // namespace Ordovan::Hosting
