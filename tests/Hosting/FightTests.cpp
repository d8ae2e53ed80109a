// Who fights whom when nobody has said so, and what becomes of orders to fight.

#include <algorithm>
#include <gtest/gtest.h>
#include <vector>

#include "Hosting/HostedMatch.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

class FightTests : public ::testing::Test, protected HostedMatch {
protected:
    FightTests() { Match.Start(); }

    EntityKey Build(std::int64_t owner, Name type, int x, int z) {
        return Match.Rules().Buildings.TryCreateStartingBuilding(owner, type, {x, z}).value();
    }
    std::vector<EntityKey> AddLine(std::int64_t owner, Name type, int count, double x) {
        std::vector<EntityKey> line;
        for (int i = 0; i < count; ++i) {
            line.push_back(Add(owner, type, x, 184 + 8 * i));
        }
        return line;
    }
    int CountLiving(const std::vector<EntityKey>& units) const {
        return static_cast<int>(std::ranges::count_if(units, [this](const EntityKey& unit) { return Exists(unit); }));
    }
};

TEST_F(FightTests, TanksBesideAFactoryTurnToWhoShootsAtThem) {
    Build(Computer, "WarFactory", 26, 23);
    const auto tanks = AddLine(Human, "MediumTank", 5, 194);
    Play(3);
    const auto soldiers = AddLine(Computer, "RocketSoldier", 5, 165);
    Play(30);
    EXPECT_EQ(CountLiving(soldiers), 0);
    EXPECT_EQ(CountLiving(tanks), 5);
}

TEST_F(FightTests, AnArmyMarchesPastWallsAndNobodyShootsThemUntold) {
    std::vector<EntityKey> walls;
    for (int x = 20; x < 40; ++x) {
        walls.push_back(Build(Computer, "Wall", x, 27));
    }
    const EntityKey tank = Add(Human, "MediumTank", 130, 200);
    Order(CommandKind::AttackMove, Payload::UnitsAt{{tank.Id}, {340, 0, 200}});
    Play(16);
    EXPECT_GT(Entity(tank).Position.X, 325);
    EXPECT_EQ(CountLiving(walls), 20);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{{tank.Id}, walls.back()});
    Play(25);
    EXPECT_FALSE(Exists(walls.back()));
}

}  // namespace
}  // namespace Ordovan::Hosting
