#include <gtest/gtest.h>

#include "Hosting/Orders/OrdersFixture.h"

namespace Ordovan::Hosting {
namespace {

class UnitMovementTests : public ::testing::Test, protected OrdersFixture {};

TEST_F(UnitMovementTests, AGroupSpreadsAtItsGoal) {
    std::vector<EntityKey> group;
    for (int i = 0; i < 30; ++i) {
        group.push_back(AddUnit(PlayerOwner, 100 + i % 6 * 4, 100 + i / 6 * 4));
    }
    Send(CommandKind::Move, group, {400, 0, 300});
    Play(60);
    for (const EntityKey& unit : group) {
        EXPECT_LT(GroundDistance(At(unit), {400, 0, 300}), 30);
        for (const EntityKey& other : group) {
            EXPECT_TRUE(unit == other || GroundDistance(At(unit), At(other)) > 5.5);
        }
    }
}

}  // namespace
}  // namespace Ordovan::Hosting
