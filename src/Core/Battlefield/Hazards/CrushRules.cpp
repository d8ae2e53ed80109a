/*
 * Sorts the living units of a tick into crushing vehicles and infantry on foot, then lets each
 * vehicle that has moved hit the enemies close to it. The places kept from earlier ticks tell who
 * has moved, so Tick has to run once the new positions are set.
 */
#include "Core/Battlefield/Hazards/CrushRules.h"

namespace Ordovan::Core {
namespace {

constexpr double CrushRadius = 3.5;
constexpr double LeastMove = 0.05;

}  // namespace

CrushRules::CrushRules(MatchAuthority& authority, CombatRules& combat, const GarrisonRules& garrisons)
    : authority_(authority), combat_(combat), garrisons_(garrisons) {}

void CrushRules::Tick() {
    std::vector<Body> vehicles;
    std::vector<Body> infantry;
    const auto entities = authority_.State().SnapshotEntities();
    for (const EntityState& entity : *entities) {
        const int team = entity.Key.Kind == EntityKind::Unit ? authority_.State().TeamOf(entity.Owner) : 0;
        const UnitDefinition* unit = team != 0 ? UnitDefinitions::TryGet(entity.DefinitionId) : nullptr;
        if (!unit || !entity.IsAlive()) {
            continue;
        }
        // A vehicle that crushes is never listed as a victim, whatever its category.
        if (unit->Crushes) {
            vehicles.push_back({entity, team});
        } else if (unit->Category == UnitCategory::Infantry && !garrisons_.IsGarrisoned(entity.Key)) {
            infantry.push_back({entity, team});
        }
    }
    std::unordered_map<EntityKey, WorldPosition> places;
    for (const Body& vehicle : vehicles) {
        const auto last = lastPlaces_.find(vehicle.Unit.Key);
        const bool isNew = last == lastPlaces_.end();
        const bool hasMoved = !isNew && GroundDistance(last->second, vehicle.Unit.Position) >= LeastMove;
        // A smaller move keeps the old place, so slow driving adds up: at 0.02 a tick in a
        // straight line, the third tick reaches 0.06 and crushes. A new vehicle is only noted and
        // can't crush yet.
        places[vehicle.Unit.Key] = isNew || hasMoved ? vehicle.Unit.Position : last->second;
        if (hasMoved) {
            Crush(vehicle, infantry);
        }
    }
    // Replacing the whole map also drops the vehicles that are gone.
    lastPlaces_ = std::move(places);
}

void CrushRules::Crush(const Body& vehicle, const std::vector<Body>& infantry) {
    const WorldPosition& place = vehicle.Unit.Position;
    for (const Body& victim : infantry) {
        if (victim.Team != vehicle.Team && GroundDistance(victim.Unit.Position, place) <= CrushRadius) {
            // Whoever is dead by now stays so.
            combat_.ApplyHazardDamage(victim.Unit.Key, victim.Unit.MaxHitPoints, DamageCause::Crush, place);
        }
    }
}

}  // namespace Ordovan::Core
