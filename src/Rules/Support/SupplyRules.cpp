#include "Rules/Support/SupplyRules.h"

#include <algorithm>
#include <cmath>

namespace Ordovan::Rules {
namespace {

/// Many small steps don't add up to exactly the time that was set.
constexpr double Grace = 1e-9;
/// Most that wait at a time; further trucks go down quietly.
constexpr std::size_t MaxBlasts = 64;

/// Only the owner's own depots give supplies.
bool IsNearDepot(const BuildingRules& buildings, const EntityState& truck) {
    const MatchState& state = buildings.Authority().State();
    const auto entities = state.SnapshotEntities();
    return std::ranges::any_of(*entities, [&](const EntityState& entity) {
        if (entity.Owner != truck.Owner || (entity.DefinitionId != "WarFactory" && entity.DefinitionId != "Refinery")) {
            return false;
        }
        const auto depot = buildings.TryGetBuildingSnapshot(entity.Key);
        if (!depot || !depot->IsBuilt) {
            return false;
        }
        const double edge = BuildingDefinitions::Get(depot->DefinitionId).HalfLength(state.GridSize());
        return GroundDistance(truck.Position, entity.Position) <= edge + SupplyConfig::DepotRadius;
    });
}

}  // namespace

const SupplyTruck& SupplyRules::Find(const EntityKey& truck) const {
    static const SupplyTruck fresh;
    const auto found = trucks_.find(truck);
    return found == trucks_.end() ? fresh : found->second;
}

void SupplyRules::Tick(double dt) {
    const MatchState& state = authority_.State();
    std::erase_if(trucks_, [&](const auto& truck) { return !state.TryGetLiving(truck.first); });
    const auto entities = state.SnapshotEntities();
    for (const EntityState& entity : *entities) {
        if (entity.IsAlive() && UnitDefinitions::Has(entity.DefinitionId, &UnitDefinition::IsSupplyTruck)) {
            Advance(entity, trucks_[entity.Key], dt, authority_.Now());
        }
    }
    aura_.Update(trucks_, dt);
    // What others repaired must not hide the next hit.
    for (auto& [key, truck] : trucks_) {
        truck.HitPoints = state.TryGetEntity(key)->HitPoints;
    }
}

void SupplyRules::Advance(const EntityState& entity, SupplyTruck& truck, double dt, double now) const {
    if (entity.HitPoints < truck.HitPoints - Grace) {
        truck.LastCombatAt = now;
    }
    if (truck.IsInTransition() && now >= truck.TransitionEndsAt - Grace) {
        truck.State =
            truck.State == SupplyDeployState::Deploying ? SupplyDeployState::Deployed : SupplyDeployState::Mobile;
    }
    if (truck.ChargeEndsAt && now >= *truck.ChargeEndsAt - Grace) {
        truck.ChargeEndsAt.reset();
        ++truck.Cargo;
    }
    if (truck.Pool < SupplyConfig::MaxPool) {
        const bool isIdle = now - truck.LastCombatAt >= SupplyConfig::IdleDelaySeconds;
        const double refill = IsNearDepot(buildings_, entity) ? SupplyConfig::DepotRefillPerSecond
                              : isIdle                        ? SupplyConfig::IdleRefillPerSecond
                                                              : 0;
        truck.Pool = std::min(SupplyConfig::MaxPool, truck.Pool + refill * dt);
    }
}

double SupplyRules::FireIntervalMultiplier(const EntityKey& attacker) const {
    const SupplyAura::Buff* buff = aura_.Find(attacker);
    const auto truck = buff ? trucks_.find(buff->Truck) : trucks_.end();
    return truck != trucks_.end() && truck->second.Pool > 0 ? 1 / buff->FireRate : 1;
}

void SupplyRules::OnShotsFired(const EntityKey& attacker, int shots) {
    const SupplyAura::Buff* buff = aura_.Find(attacker);
    const auto truck = buff ? trucks_.find(buff->Truck) : trucks_.end();
    if (truck != trucks_.end()) {
        truck->second.Pool = std::max(0.0, truck->second.Pool - SupplyConfig::ShotCost * shots);
        truck->second.LastCombatAt = authority_.Now();
    }
}

void SupplyRules::OnUnitDestroyed(const EntityState& destroyed) {
    if (!UnitDefinitions::Has(destroyed.DefinitionId, &UnitDefinition::IsSupplyTruck)) {
        return;
    }
    const double fill = Find(destroyed.Key).Pool / SupplyConfig::MaxPool;
    trucks_.erase(destroyed.Key);
    if (blasts_.size() < MaxBlasts) {
        blasts_.push_back({.Owner = destroyed.Owner,
                           .Center = destroyed.Position,
                           .Radius = SupplyConfig::BlastBaseRadius + SupplyConfig::BlastPoolRadius * fill,
                           .Damage = SupplyConfig::BlastBaseDamage + SupplyConfig::BlastPoolDamage * fill});
    }
}

std::optional<SupplyBlast> SupplyRules::TryTakeBlast() {
    if (blasts_.empty()) {
        return std::nullopt;
    }
    const SupplyBlast blast = blasts_.front();
    blasts_.pop_front();
    return blast;
}

bool SupplyRules::IsImmobile(const EntityKey& unit) const {
    if (const auto truck = trucks_.find(unit); truck != trucks_.end()) {
        return truck->second.State != SupplyDeployState::Mobile;
    }
    const auto entity = authority_.State().TryGetEntity(unit);
    return entity && UnitDefinitions::Has(entity->DefinitionId, &UnitDefinition::IsDecoy);
}

std::optional<SupplyTruckSnapshot> SupplyRules::TryGet(const EntityKey& key) const {
    const auto entity = authority_.State().TryGetLiving(key);
    if (!entity || !UnitDefinitions::Has(entity->DefinitionId, &UnitDefinition::IsSupplyTruck)) {
        return std::nullopt;
    }
    const SupplyTruck& truck = Find(key);
    return SupplyTruckSnapshot{.Truck = key,
                               .Owner = entity->Owner,
                               .State = truck.State,
                               .TransitionEndsAt = truck.TransitionEndsAt,
                               .Pool = truck.Pool,
                               .Cargo = truck.Cargo,
                               .ChargeEndsAt = truck.ChargeEndsAt,
                               .Radius = truck.Radius()};
}

std::vector<SupplyTruckSnapshot> SupplyRules::Snapshot() const {
    std::vector<SupplyTruckSnapshot> snapshots;
    for (const auto& [key, truck] : trucks_) {
        if (const auto snapshot = TryGet(key)) {
            snapshots.push_back(*snapshot);
        }
    }
    return snapshots;
}

}  // namespace Ordovan::Rules
