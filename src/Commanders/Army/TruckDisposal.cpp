#include "Commanders/Army/TruckDisposal.h"

#include <algorithm>
#include <iterator>

#include "Match/Entities/IdsOf.h"
#include "Match/Entities/SupplyConfig.h"

namespace Ordovan::Commanders {
namespace {

constexpr double BlastRadius = SupplyConfig::BlastBaseRadius + SupplyConfig::BlastPoolRadius + 1;
/// From the truck to those who have got out of its way.
constexpr double SafeDistance = 42;
/// Whoever is so near to it has nothing else to do.
constexpr double AttentionRadius = 55;
constexpr std::size_t MostShooters = 8;
constexpr double OrderSeconds = 2;

std::vector<EntityKey> ShootersAmong(const std::vector<EntityState>& units) {
    std::vector<EntityKey> shooters;
    for (const EntityState& unit : units) {
        if (UnitDefinitions::Get(unit.DefinitionId).Range > BlastRadius && shooters.size() < MostShooters) {
            shooters.push_back(unit.Key);
        }
    }
    return shooters;
}

}  // namespace

void TruckDisposal::Tick(const AiBlackboard& board, std::vector<EntityState>& units) {
    // With an army behind them, trucks are there to draw everybody away from it.
    if (board.EnemyTrucks.empty() || board.Crowd) {
        return;
    }
    const bool isTimeForOrders = board.Now >= nextOrderAt_;
    nextOrderAt_ = isTimeForOrders ? board.Now + OrderSeconds : nextOrderAt_;
    const std::vector<EntityKey> shooters = ShootersAmong(units);
    for (const EntityState& truck : board.EnemyTrucks) {
        const auto isWithin = [&](double radius) {
            return [&truck, radius](const EntityState& unit) {
                return GroundDistance(unit.Position, truck.Position) <= radius;
            };
        };
        std::vector<EntityState> inDanger;
        std::ranges::copy_if(units, std::back_inserter(inDanger), isWithin(BlastRadius));
        if (isTimeForOrders && !inDanger.empty()) {
            const GroundVector home = GroundVector::Between(truck.Position, *board.Base);
            board.Orders.Send(CommandKind::Move, inDanger,
                              GroundVector::Facing(home.Heading()).Scaled(SafeDistance).From(truck.Position));
        } else if (isTimeForOrders && !shooters.empty()) {
            board.Orders.Submit(CommandKind::AttackTarget, Payload::UnitsTarget{IdsOf(shooters), truck.Key});
        }
        std::erase_if(units, isWithin(AttentionRadius));
    }
}

}  // namespace Ordovan::Commanders
