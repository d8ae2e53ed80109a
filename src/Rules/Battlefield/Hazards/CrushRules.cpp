#include "Rules/Battlefield/Hazards/CrushRules.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "Rules/State/LivingUnit.h"

namespace Ordovan::Rules {
namespace {

constexpr double CrushRadius = 3.5;
constexpr double LeastMove = 0.05;
/// Between two soldiers whom one vehicle runs over: seven tanks went through a guard of thirteen in two seconds, and
/// nobody gets out of the way so quickly.
constexpr double PauseSeconds = 2;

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
            vehicles_.push_back({body});
        } else if (unit->Category == UnitCategory::Infantry && !garrisons_.IsGarrisoned(entity.Key)) {
            infantry_.Update(body);
        }
    }
    // Both lists run by key.
    const double now = authority_.Now();
    auto last = lastVehicles_.begin();
    for (Vehicle& vehicle : vehicles_) {
        while (last != lastVehicles_.end() && last->Body.Key < vehicle.Body.Key) {
            ++last;
        }
        if (last == lastVehicles_.end() || last->Body.Key != vehicle.Body.Key) {
            continue;
        }
        vehicle.PausesUntil = last->PausesUntil;
        if (GroundDistance(last->Body.Position, vehicle.Body.Position) < LeastMove) {
            vehicle.Body.Position = last->Body.Position;
        } else if (now >= vehicle.PausesUntil && !SparesSoldiers(vehicle.Body.Key) && Crush(vehicle.Body)) {
            vehicle.PausesUntil = now + PauseSeconds;
        }
    }
    std::swap(lastVehicles_, vehicles_);
}

bool CrushRules::Crush(const SpatialBody& vehicle) {
    std::optional<std::pair<double, EntityKey>> victim;
    infantry_.ForEachNear(vehicle.Position, CrushRadius, [&](const SpatialBody& body) {
        const std::pair soldier(GroundDistance(body.Position, vehicle.Position), body.Key);
        // Whoever is dead by now stays so.
        if (body.Team != vehicle.Team && soldier.first <= CrushRadius && (!victim || soldier < *victim) &&
            authority_.State().TryGetLiving(body.Key)) {
            victim = soldier;
        }
    });
    if (victim) {
        const double hitPoints = authority_.State().TryGetEntity(victim->second)->MaxHitPoints;
        combat_.ApplyHazardDamage(victim->second, hitPoints, DamageCause::Crush, vehicle.Position);
    }
    return victim.has_value();
}

}  // namespace Ordovan::Rules
