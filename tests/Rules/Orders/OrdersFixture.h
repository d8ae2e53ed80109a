#pragma once

// A small match whose units move and fight, on open ground, a drawing or a generated map.
//
//     struct RiverTests : ::testing::Test, OrdersFixture {
//         RiverTests() : OrdersFixture(MapGenerator::Generate("river", 1)) {}
//     };
//
//     const EntityKey tank = AddUnit(PlayerOwner, 100, 100);
//     Send(CommandKind::Move, {tank}, {300, 0, 100});
//     Play(20);

#include <algorithm>
#include <gtest/gtest.h>

#include "Match/TestGrid.h"
#include "Rules/MatchFixture.h"
#include "Rules/Orders/UnitOrders.h"

namespace Ordovan::Rules {

/// Everybody sees everything, and every weapon works.
class OpenBattle final : public ICombatPolicy {
public:
    bool IsVisible(int, const EntityState&) override { return true; }
    CombatOperation Operation(const EntityState&) override { return {.Enabled = true}; }
    void OnDestroyed(const EntityState& destroyed, std::int64_t) override { OnLoss(destroyed); }

    std::function<void(const EntityState&)> OnLoss;
};

class OrdersFixture : public MatchFixture {
public:
    explicit OrdersFixture(MapBlueprint map = MapBlueprint(TestGrid::Open(96, 96)))
        : Grid(std::make_shared<const MapBlueprint>(std::move(map))) {
        Combat.Hooks().ShotsFired = [this](const EntityKey& attacker, const CombatFireReceipt& shots) {
            Orders.Combat.Answer(attacker, shots);
        };
        Battle.OnLoss = [this](const EntityState& destroyed) { Orders.Book.Forget(destroyed.Key); };
        for (const CommandKind kind : AllOf<CommandKind>()) {
            Router.RegisterHandler(kind, Orders.Commands);
        }
    }

    /// A tenth of a second.
    void Step() {
        Clock.Now += 0.1;
        for (int frame = 0; frame < 6; ++frame) {
            Paths.ProcessWork(8192);
        }
        Orders.Movement.Tick(0.1);
        if (++steps_ % 5 == 0) {
            Orders.Combat.Tick(Defences);
        }
    }
    void Play(double seconds) {
        for (int step = 0; step < seconds * 10; ++step) {
            Step();
        }
    }
    /// Until nobody of them is on the way any more. Answers how long that took, at most `seconds`.
    double PlayUntilArrived(const std::vector<EntityKey>& units, double seconds) {
        const double start = Clock.Now;
        const auto isMoving = [this](const EntityKey& unit) { return Orders.Movement.HasMoveTarget(unit); };
        while (Clock.Now - start < seconds && std::ranges::any_of(units, isMoving)) {
            Step();
        }
        return Clock.Now - start;
    }

    std::vector<EntityKey> AddGroup(const WorldPosition& corner, int count = 30, Name definition = "MediumTank") {
        std::vector<EntityKey> group;
        for (int i = 0; i < count; ++i) {
            group.push_back(AddUnit(PlayerOwner, corner.X + i % 6 * 4, corner.Z + i / 6 * 4, definition));
        }
        return group;
    }

    void Send(CommandKind kind, const std::vector<EntityKey>& units, const WorldPosition& place) {
        Obey(kind, Payload::UnitsAt{IdsOf(units), place});
    }
    void Obey(CommandKind kind, CommandPayload payload) {
        // A patient player: nobody is told too much at once.
        Clock.Now += 10;
        ASSERT_EQ(Command(Player, kind, std::move(payload)).Status, CommandStatus::Accepted);
    }
    static std::vector<std::int64_t> IdsOf(const std::vector<EntityKey>& units) {
        std::vector<std::int64_t> ids;
        for (const EntityKey& unit : units) {
            ids.push_back(unit.Id);
        }
        return ids;
    }

    WorldPosition At(const EntityKey& unit) const { return Entity(unit).Position; }
    /// Between the two of them that stand nearest to each other.
    double SmallestGap(const std::vector<EntityKey>& units) const {
        double gap = 1e9;
        for (const EntityKey& unit : units) {
            for (const EntityKey& other : units) {
                gap = unit == other ? gap : std::min(gap, GroundDistance(At(unit), At(other)));
            }
        }
        return gap;
    }

    OccupancyGrid Grid;
    Rules::Navigation Paths{Grid};
    OpenBattle Battle;
    CombatRules Combat{Authority, Battle};
    UnitOrders Orders{Authority, Grid, Paths, Combat};
    std::vector<BuildingSnapshot> Defences;

private:
    int steps_ = 0;
};

}  // namespace Ordovan::Rules
