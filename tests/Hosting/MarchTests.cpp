// Armies on the march that stay together, whatever happens on their way.

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <set>
#include <vector>

#include "Hosting/HostedMatch.h"
#include "Match/Entities/IdsOf.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

class MarchTests : public ::testing::Test, protected HostedMatch {
protected:
    explicit MarchTests(MatchSetup setup = SmallMatch()) : HostedMatch(std::move(setup)) { Match.Start(); }

    std::vector<EntityKey> AddLine(std::int64_t owner, const std::vector<Name>& types, double x, double z) {
        std::vector<EntityKey> line;
        for (const Name type : types) {
            line.push_back(Add(owner, type, x, z + 8 * static_cast<double>(line.size())));
        }
        return line;
    }
    double X(const EntityKey& unit) const { return Entity(unit).Position.X; }
    /// To the right, for seven seconds.
    void RunAway(const EntityKey& unit, double speed) {
        for (int step = 0; step < 70; ++step) {
            EntityState leaving = Entity(unit);
            leaving.Position.X += 0.1 * speed;
            Match.Rules().Authority.TryUpdateEntity(leaving);
            Play(0.1);
        }
    }
};

class RiverMarchTests : public MarchTests {
protected:
    RiverMarchTests() : MarchTests(RiverMatch()) {}
};

/// A ridge lies across the map, and the ways around its ends are as long as each other.
class RidgeMarchTests : public MarchTests {
protected:
    RidgeMarchTests() : MarchTests(RidgeMatch()) {}

private:
    static MatchSetup RidgeMatch() {
        MapBlueprintParts parts = SmallBattlefield();
        parts.Obstacles.push_back({ObstacleKind::Rock, "", 256, 240, 208, 16, 4, 0, true});
        MatchSetup setup = SmallMatch();
        setup.Blueprint = std::make_shared<const MapBlueprint>(std::move(parts));
        return setup;
    }
};

TEST_F(MarchTests, ManyTanksAndTheirHelpersDontWaitForOneSlowGun) {
    std::vector<Name> types(9, "MediumTank");
    types.insert(types.end(), {"Artillery", "RepairVehicle"});
    const auto group = AddLine(Human, types, 80, 180);
    Order(CommandKind::AttackMove, Payload::UnitsAt{IdsOf(group), {420, 0, 220}});
    Play(18);
    EXPECT_LT(X(group[9]), X(group[0]) - 100);
    EXPECT_GT(X(group[10]), X(group[0]) - 50);
}

TEST_F(MarchTests, TheFastestOfAnArmyCatchWhoCanOnlyFlee) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const EntityKey truck = Add(Computer, "SupplyTruck", 400, 200);
    const auto army = AddLine(Human, {"Humvee", "Humvee", "HeavyTank", "HeavyTank", "HeavyTank"}, 80, 180);
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{IdsOf(army), truck});
    Play(14);
    EXPECT_GT(X(army[0]), 360);
}

TEST_F(MarchTests, WhoIsNearToTheBaseDefendsItWithoutTheOthers) {
    Match.Rules().Visibility.SetSandboxReveal(1, true);
    const EntityKey raider = Add(Computer, "HeavyTank", 110, 90);
    const auto near = AddLine(Human, {"MediumTank", "MediumTank", "MediumTank"}, 290, 90);
    auto army = AddLine(Human, std::vector<Name>(6, "MediumTank"), 480, 90);
    army.insert(army.end(), near.begin(), near.end());
    const auto expectHelp = [&] {
        Play(8);
        for (const EntityKey& tank : near) {
            EXPECT_LT(X(tank), 190);
        }
    };
    Order(CommandKind::AttackMove, Payload::UnitsAt{IdsOf(army), {110, 0, 90}});
    expectHelp();
    for (std::size_t i = 0; i < near.size(); ++i) {
        EntityState back = Entity(near[i]);
        back.Position = {290, 0, 90 + 8 * static_cast<double>(i)};
        Match.Rules().Authority.TryUpdateEntity(back);
    }
    Order(CommandKind::AttackTarget, Payload::UnitsTarget{IdsOf(army), raider});
    expectHelp();
}

}  // namespace
}  // namespace Ordovan::Hosting
