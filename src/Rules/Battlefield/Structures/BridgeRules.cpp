/*
 * Turns explosions into damage on bridges and kills those on the ground when a deck gives way.
 * Impacts, and callers who use Find, leave hits on a bridge; Tick settles them and drops whoever
 * is on a bridge that has just fallen. An engineer can bring it back at the cost of his own life.
 */
#include "Rules/Battlefield/Structures/BridgeRules.h"

#include <algorithm>

#include "Definitions/DamageDefinitions.h"
#include "Match/Map/MapControlConfig.h"
#include "Rules/Battlefield/Structures/FindShape.h"
#include "Rules/Battlefield/Structures/StructureConfig.h"

namespace Ordovan::Rules {
namespace {

constexpr double DeadlyDamage = 1e9;

/// A unit that is not in the air.
bool IsOnGround(const EntityState& entity) {
    // A unit without a known definition counts as being on the ground.
    const UnitDefinition* unit = UnitDefinitions::TryGet(entity.DefinitionId);
    return entity.Key.Kind == EntityKind::Unit && entity.IsAlive() && !(unit && unit->IsAir);
}

}  // namespace

BridgeRules::BridgeRules(MatchAuthority& authority, OccupancyGrid& grid, CombatRules& combat)
    : authority_(authority), combat_(combat) {
    const auto& obstacles = grid.Blueprint().Obstacles();
    for (std::size_t i = 0; i < obstacles.size(); ++i) {
        if (obstacles[i].Kind == ObstacleKind::Bridge) {
            // The bridge keeps its place among all obstacles, so the numbers of bridges may have
            // gaps.
            bridges_.emplace_back(static_cast<int>(i), grid);
        }
    }
}

Bridge* BridgeRules::Find(const WorldPosition& place, double tolerance) {
    return FindShape(bridges_, place, tolerance);
}

bool BridgeRules::IsOnDeck(const WorldPosition& place) const {
    return std::ranges::any_of(bridges_, [&](const Bridge& bridge) { return bridge.Carries(place); });
}

// Weapons that don't harm structures are ignored. Every bridge within the splash, which counts as
// at least MinStructureSplash, takes the same damage however far away it is. It is reckoned as
// against a building and scaled by BridgeSplashFactor.
void BridgeRules::OnImpact(const WorldPosition& center, WeaponType weapon, double splash, double rawDamage) {
    if (!StructureConfig::IsStructureDamageWeapon(weapon)) {
        return;
    }
    const double damage = MapControlConfig::BridgeSplashFactor *
                          DamageDefinitions::CalculateDamage(rawDamage, weapon, ArmorType::Building);
    for (Bridge& bridge : bridges_) {
        if (bridge.DistanceTo(center) <= std::max(StructureConfig::MinStructureSplash, splash)) {
            bridge.TakeHit(damage);
        }
    }
}

void BridgeRules::Tick() {
    for (Bridge& bridge : bridges_) {
        // The deck is already closed here, and ApplyHits doesn't report this fall again.
        if (bridge.ApplyHits()) {
            DropThoseOn(bridge);
        }
    }
}

void BridgeRules::DropThoseOn(const Bridge& bridge) {
    const auto entities = authority_.State().SnapshotEntities();
    for (const EntityState& entity : *entities) {
        if (IsOnGround(entity) && bridge.Carries(entity.Position)) {
            combat_.ApplyHazardDamage(entity.Key, DeadlyDamage, DamageCause::BridgeCollapse, bridge.Center());
        }
    }
}

bool BridgeRules::CanRepair(const EntityState& unit, const Bridge& bridge) const {
    return UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::IsEngineer) && unit.IsAlive() &&
           bridge.IsDestroyed();
}

bool BridgeRules::TryRepair(const EntityKey& engineer, Bridge& bridge) {
    const auto unit = authority_.State().TryGetLiving(engineer);
    // The removal comes last, so the engineer is spent only when all else holds. If it fails, the
    // bridge stays down.
    if (!unit || !CanRepair(*unit, bridge) || !bridge.IsInRepairReach(unit->Position) ||
        !authority_.RemoveEntity(engineer)) {
        return false;
    }
    bridge.Rebuild();
    return true;
}

std::vector<BridgeSnapshot> BridgeRules::Snapshot() const {
    std::vector<BridgeSnapshot> bridges;
    std::ranges::transform(bridges_, std::back_inserter(bridges), &Bridge::Describe);
    return bridges;
}

}  // namespace Ordovan::Rules
