#include "Commanders/Army/SupplyNode.h"

#include <algorithm>

#include "Definitions/AbilityDefinitions.h"
#include "Match/Entities/SupplyConfig.h"

namespace Ordovan::Commanders {
namespace {

constexpr int LeastArmy = 6;
/// What must be left when a truck or a decoy has been paid.
constexpr double TruckReserve = 500;
constexpr double DecoyReserve = 300;
/// Between the truck and the middle of the army.
constexpr double DistanceBehind = 18;
/// So far from its place the truck may stay.
constexpr double Slack = 20;
constexpr double MoveSeconds = 6;
constexpr double DecoySeconds = 4;

void BuyTruck(AiBlackboard& board) {
    if (board.ArmySize >= LeastArmy && board.Owns("WarFactory") && board.Owns("ServiceDepot") &&
        board.CanAfford(SupplyConfig::TruckId, TruckReserve)) {
        board.TryProduce(SupplyConfig::TruckId);
    }
}

/// Behind the army, on the way home; at the base when there is no army.
WorldPosition PlaceBehindArmy(const AiBlackboard& board) {
    const WorldPosition& base = *board.Base;
    WorldPosition middle;
    int fighters = 0;
    for (const EntityState& unit : board.OwnUnits) {
        const UnitDefinition* definition = UnitDefinitions::TryGet(unit.DefinitionId);
        if (definition && definition->Damage > 0 && !definition->IsAir && !definition->IsDecoy) {
            middle.X += unit.Position.X;
            middle.Z += unit.Position.Z;
            ++fighters;
        }
    }
    if (fighters == 0) {
        return {base.X, 0, base.Z};
    }
    middle.X /= fighters;
    middle.Z /= fighters;
    const double way = GroundDistance(middle, base);
    if (way <= 1e-6) {
        return middle;
    }
    const double step = std::min(DistanceBehind, way) / way;
    return {middle.X + (base.X - middle.X) * step, 0, middle.Z + (base.Z - middle.Z) * step};
}

}  // namespace

void SupplyNode::Tick(AiBlackboard& board) {
    const EntityState* truck = board.FindOwnUnit(SupplyConfig::TruckId);
    if (!truck) {
        BuyTruck(board);
        return;
    }
    const auto supplies = board.World.TryGetOwnSupplyTruck(truck->Key);
    if (!supplies) {
        return;
    }
    TendDecoys(board, *supplies);
    if (board.Base && board.Now >= nextMoveAt_) {
        nextMoveAt_ = board.Now + MoveSeconds;
        FollowArmy(board, *truck, supplies->State);
    }
}

void SupplyNode::TendDecoys(AiBlackboard& board, const SupplyTruckSnapshot& truck) {
    if (board.HasJustAttacked && truck.Cargo > 0) {
        board.Orders.Submit(CommandKind::UnloadTransport, Payload::Entity{truck.Truck});
    } else if (board.Now >= nextDecoyAt_ && truck.Cargo < SupplyConfig::CargoSlots && !truck.ChargeEndsAt &&
               board.Credits >= AbilityDefinitions::Get(SupplyConfig::LoadDecoyAbility).Cost + DecoyReserve) {
        nextDecoyAt_ = board.Now + DecoySeconds;
        board.Orders.Submit(CommandKind::UseUnitAbility,
                            Payload::UnitsAbility{{truck.Truck.Id}, std::string(SupplyConfig::LoadDecoyAbility)});
    }
}

void SupplyNode::FollowArmy(AiBlackboard& board, const EntityState& truck, SupplyDeployState state) {
    const WorldPosition place = PlaceBehindArmy(board);
    const bool isInPlace = GroundDistance(truck.Position, place) <= Slack;
    if (state == SupplyDeployState::Mobile && !isInPlace) {
        board.Orders.Submit(CommandKind::Move, Payload::UnitsAt{{truck.Key.Id}, place});
    } else if (state == (isInPlace ? SupplyDeployState::Mobile : SupplyDeployState::Deployed)) {
        // The same order deploys a truck and packs it up.
        board.Orders.Submit(CommandKind::UseUnitAbility,
                            Payload::UnitsAbility{{truck.Key.Id}, std::string(SupplyConfig::DeployAbility)});
    }
}

}  // namespace Ordovan::Commanders
