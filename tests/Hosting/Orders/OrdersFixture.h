#pragma once

// A small match whose units move and fight: open ground, a drawing or a generated map.
//
//     struct Bridge : OrdersFixture { Bridge() : OrdersFixture(MapGenerator::Generate("temperate", 12)) {} };
//
//     const EntityKey tank = AddUnit(PlayerOwner, 100, 100);
//     Send(CommandKind::Move, {tank}, {300, 0, 100});
//     Play(20);

#include "Core/MatchFixture.h"
#include "Core/TestGrid.h"
#include "Hosting/Orders/UnitOrders.h"

namespace Ordovan::Hosting {

/// Everybody sees everything, and every weapon works.
class OpenBattle final : public ICombatPolicy {
public:
    bool IsVisible(int, const EntityState&) override { return true; }
    CombatOperation Operation(const EntityState&) override { return {.Enabled = true}; }
    void OnDestroyed(const EntityState& destroyed, const EntityKey&) override { OnLoss(destroyed); }

    std::function<void(const EntityState&)> OnLoss;
};

class OrdersFixture : public MatchFixture {
public:
    explicit OrdersFixture(MapBlueprint map = MapBlueprint(TestGrid::Open(96, 96)))
        : Grid(Authority.State().Stamp(), std::make_shared<const MapBlueprint>(std::move(map))) {
        Battle.OnLoss = [this](const EntityState& destroyed) { Orders.Book.Forget(destroyed.Key); };
        for (const CommandKind kind : OrderCommands::Kinds) {
            Router.RegisterHandler(kind, Orders.Commands);
        }
    }

    /// A tenth of a second at a time, as in a match.
    void Play(double seconds) {
        for (int step = 0; step < seconds * 10; ++step) {
            Clock.Now += 0.1;
            for (int frame = 0; frame < 6; ++frame) {
                Paths.ProcessWork(8192);
            }
            Orders.Movement.Tick(0.1);
            if (++steps_ % 5 == 0) {
                Orders.Combat.Tick(Defences);
            }
        }
    }

    void Send(CommandKind kind, const std::vector<EntityKey>& units, const WorldPosition& place) {
        ASSERT_EQ(Command(Player, kind, CommandPayload::UnitsAt(IdsOf(units), place)).Status, CommandStatus::Accepted);
    }
    static std::vector<std::int64_t> IdsOf(const std::vector<EntityKey>& units) {
        std::vector<std::int64_t> ids;
        for (const EntityKey& unit : units) {
            ids.push_back(unit.Id);
        }
        return ids;
    }
    WorldPosition At(const EntityKey& unit) const { return Entity(unit).Position; }

    OccupancyGrid Grid;
    Core::Navigation Paths{Grid};
    OpenBattle Battle;
    CombatRules Combat{Authority, Battle};
    UnitOrders Orders{Authority, Grid, Paths, Combat};
    std::vector<BuildingSnapshot> Defences;

private:
    int steps_ = 0;
};

}  // namespace Ordovan::Hosting
