/*
 * Works out afresh at each Update which ground units stand near a truck of their team that still
 * has supplies. It notes the best fire rate for each in `buffs_` and repairs those near a deployed
 * truck. The entity list is sorted, so `buffs_` is too, and the binary search in Find depends on
 * that. What Find returns is good until the next Update.
 */
#include "Rules/Support/SupplyAura.h"

#include <algorithm>

#include "Definitions/UnitDefinitions.h"

namespace Ordovan::Rules {
namespace {

bool IsOnGround(const EntityState& unit) {
    const UnitDefinition* definition = UnitDefinitions::TryGet(unit.DefinitionId);
    return definition && !definition->IsAir;
}

// With a fraction of 0.01 a second, a maximum of 400 and half a second, 2 hit points come back.
EntityState Repaired(EntityState unit, double dt) {
    const double amount = unit.MaxHitPoints * SupplyConfig::DeployedRepairFractionPerSecond * dt;
    unit.HitPoints = std::min(unit.MaxHitPoints, unit.HitPoints + amount);
    return unit;
}

}  // namespace

std::vector<SupplyAura::Provider> SupplyAura::FindProviders(const SupplyTrucks& trucks) const {
    const MatchState& state = authority_.State();
    std::vector<Provider> providers;
    for (const auto& [key, truck] : trucks) {
        const auto entity = truck.Pool > 0 ? state.TryGetLiving(key) : std::nullopt;
        const int team = entity ? state.TeamOf(entity->Owner) : 0;
        // Team 0 means no team. Leaving it out here keeps units of nobody from being helped, as
        // their team is 0 too.
        if (team != 0) {
            providers.push_back({key, entity->Position, team, &truck});
        }
    }
    return providers;
}

void SupplyAura::Update(const SupplyTrucks& trucks, double dt) {
    buffs_.clear();
    const std::vector<Provider> providers = FindProviders(trucks);
    if (providers.empty()) {
        return;
    }
    // Held for the whole walk: the repairs below then go to a copy, and the loop goes on over the
    // list as it was.
    const auto entities = authority_.State().SnapshotEntities();
    for (const EntityState& unit : *entities) {
        if (unit.Key.Kind != EntityKind::Unit || !unit.IsAlive() || !IsOnGround(unit)) {
            continue;
        }
        const int team = authority_.State().TeamOf(unit.Owner);
        std::optional<Buff> best;
        bool isRepaired = false;
        for (const Provider& provider : providers) {
            const SupplyTruck& truck = *provider.Truck;
            if (provider.Team != team || GroundDistance(unit.Position, provider.Position) > truck.Radius()) {
                continue;
            }
            // Rates don't add up; the highest counts, and among equals the truck that comes first.
            if (!best || truck.FireRate() > best->FireRate) {
                best = {unit.Key, provider.Key, truck.FireRate()};
            }
            // A flag and not a sum, so two deployed trucks repair no faster than one.
            isRepaired = isRepaired || truck.IsDeployed();
        }
        if (best) {
            buffs_.push_back(*best);
        }
        if (isRepaired && !UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::IsDecoy)) {
            authority_.TryUpdateEntity(Repaired(unit, dt));
        }
    }
}

const SupplyAura::Buff* SupplyAura::Find(const EntityKey& unit) const {
    const auto found = std::ranges::lower_bound(buffs_, unit, {}, &Buff::Unit);
    return found != buffs_.end() && found->Unit == unit ? &*found : nullptr;
}

}  // namespace Ordovan::Rules
