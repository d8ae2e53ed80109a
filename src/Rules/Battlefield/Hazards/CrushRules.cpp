#include "Rules/Battlefield/Hazards/CrushRules.h"

#include <algorithm>
#include <utility>

#include "Rules/State/LivingUnit.h"

namespace Ordovan::Rules {
namespace {

constexpr double CrushRadius = 3.5;
constexpr double LeastMove = 0.05;

}  // namespace

CrushRules::CrushRules(MatchAuthority& authority, CombatRules& combat, const GarrisonRules& garrisons)
    : authority_(authority), combat_(combat), garrisons_(garrisons) {}

void CrushRules::Tick() {
    const MatchState& state = authority_.State();
    vehicles_.clear();
    infantry_.Clear();
    const auto entities = state.SnapshotEntities();
    for (const EntityState& entity : *entities) {
        const UnitDefinition* unit = LivingUnit(entity);
        const int team = unit ? state.TeamOf(entity.Owner) : 0;
        if (team == 0) {
            continue;
        }
        const SpatialBody body{entity.Key, entity.Position, unit->IsAir, team};
        if (unit->Crushes) {
            vehicles_.push_back(body);
        } else if (unit->Category == UnitCategory::Infantry && !garrisons_.IsGarrisoned(entity.Key)) {
            infantry_.Update(body);
        }
    }
    // Both lists run by key.
    auto last = lastPlaces_.begin();
    for (SpatialBody& vehicle : vehicles_) {
        while (last != lastPlaces_.end() && last->Key < vehicle.Key) {
            ++last;
        }
        if (last == lastPlaces_.end() || last->Key != vehicle.Key) {
            continue;
        }
        if (GroundDistance(last->Position, vehicle.Position) >= LeastMove) {
            Crush(vehicle);
        } else {
            vehicle.Position = last->Position;
        }
    }
    std::swap(lastPlaces_, vehicles_);
}

void CrushRules::Crush(const SpatialBody& vehicle) {
    std::vector<EntityKey> victims;
    infantry_.ForEachNear(vehicle.Position, CrushRadius, [&](const SpatialBody& body) {
        if (body.Team != vehicle.Team && GroundDistance(body.Position, vehicle.Position) <= CrushRadius) {
            victims.push_back(body.Key);
        }
    });
    std::ranges::sort(victims);
    for (const EntityKey& victim : victims) {
        // Whoever is dead by now stays so.
        if (const auto unit = authority_.State().TryGetLiving(victim)) {
            combat_.ApplyHazardDamage(victim, unit->MaxHitPoints, DamageCause::Crush, vehicle.Position);
        }
    }
}

}  // namespace Ordovan::Rules
