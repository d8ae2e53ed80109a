#include "Rules/Battlefield/Strikes/ToxicZoneRules.h"

#include <algorithm>
#include <utility>

#include "Definitions/UnitDefinitions.h"
#include "Match/Map/CellMask.h"

namespace Ordovan::Rules {
namespace {

/// Hit points a second.
constexpr double Damage = 22;
constexpr double BuildingShare = 0.25;
constexpr double VehicleShare = 0.6;
/// So far from the poison, whoever comes after doesn't push them back in.
constexpr double SafeDistance = 8;
/// Whoever is farther from its shelter has been sent there. Many crowd into the same one.
constexpr double ShelterRadius = 20;

/// How much of the damage it suffers.
double ShareOf(const EntityState& victim) {
    if (victim.Key.Kind == EntityKind::Building) {
        return BuildingShare;
    }
    const UnitDefinition* unit = UnitDefinitions::TryGet(victim.DefinitionId);
    if (!unit || unit->IsAir) {
        return 0;
    }
    return unit->Category == UnitCategory::Infantry ? 1 : VehicleShare;
}

}  // namespace

ToxicZoneRules::ToxicZoneRules(MatchAuthority& authority, OccupancyGrid& grid, CombatRules& combat)
    : authority_(authority), grid_(grid), combat_(combat) {}

void ToxicZoneRules::Add(std::int64_t owner, const WorldPosition& center, double radius) {
    if (zones_.size() == MaxZones) {
        zones_.erase(zones_.begin());
    }
    zones_.push_back({authority_.State().TeamOf(owner), {center, radius, authority_.Now() + Seconds}});
    Spread();
}

void ToxicZoneRules::Spread() {
    std::vector<PoisonedGround> poison;
    for (const Zone& zone : zones_) {
        poison.push_back({zone.Ground.Center, zone.Ground.Radius, zone.Team});
    }
    grid_.SetPoison(std::move(poison));
}

void ToxicZoneRules::Tick(double dt) {
    if (std::erase_if(zones_, [&](const Zone& zone) { return authority_.Now() >= zone.Ground.EndsAt; }) > 0) {
        Spread();
    }
    BringBack();
    if (zones_.empty()) {
        return;
    }
    const auto entities = authority_.State().SnapshotEntities();
    for (const EntityState& entity : *entities) {
        const int team = authority_.State().TeamOf(entity.Owner);
        if (team == 0) {
            continue;
        }
        const Zone* zone = Find(entity.Position, team);
        const double share = zone ? ShareOf(entity) : 0;
        if (share == 0) {
            continue;
        }
        combat_.ApplyHazardDamage(entity.Key, Damage * share * dt, DamageCause::Toxin, zone->Ground.Center);
        if (entity.Key.Kind == EntityKind::Unit && IsFree(entity.Key)) {
            if (const auto place = FindWayOut(entity, team)) {
                Flee(entity, *place);
            }
        }
    }
}

void ToxicZoneRules::Flee(const EntityState& unit, const WorldPosition& shelter) {
    const auto known = std::ranges::find(refugees_, unit.Key, &Refugee::Unit);
    if (known == refugees_.end()) {
        refugees_.push_back({unit.Key, unit.Position, shelter});
    } else {
        known->Shelter = shelter;
    }
    Send(unit.Key, shelter);
}

void ToxicZoneRules::BringBack() {
    std::erase_if(refugees_, [this](const Refugee& refugee) {
        const auto unit = authority_.State().TryGetLiving(refugee.Unit);
        if (unit && (!IsFree(unit->Key) || Find(refugee.Home, authority_.State().TeamOf(unit->Owner)))) {
            return false;
        }
        if (unit && GroundDistance(unit->Position, refugee.Shelter) <= ShelterRadius) {
            Send(unit->Key, refugee.Home);
        }
        return true;
    });
}

const ToxicZoneRules::Zone* ToxicZoneRules::Find(const WorldPosition& place, int team, double distance) const {
    const auto zone = std::ranges::find_if(zones_, [&](const Zone& each) {
        return each.Team != team && GroundDistance(each.Ground.Center, place) <= each.Ground.Radius + distance;
    });
    return zone != zones_.end() ? &*zone : nullptr;
}

std::optional<WorldPosition> ToxicZoneRules::FindWayOut(const EntityState& unit, int team) const {
    const auto here = grid_.WorldToCell(unit.Position);
    if (!here) {
        return std::nullopt;
    }
    const bool isVehicle = UnitDefinitions::Get(unit.DefinitionId).Category == UnitCategory::Vehicle;
    std::optional<WorldPosition> out;
    CellMask seen(grid_.GridWidth(), grid_.GridHeight());
    SpreadFrom(
        *here, seen, [&](CellCoordinate cell) { return cell == *here || grid_.IsWalkableFor(cell, isVehicle); },
        [&](CellCoordinate cell) {
            const WorldPosition place = grid_.CellToWorld(cell).value();
            out = Find(place, team, SafeDistance) ? std::nullopt : std::optional(place);
            return !out;
        });
    return out;
}

std::vector<ToxicZoneSnapshot> ToxicZoneRules::Snapshot() const {
    std::vector<ToxicZoneSnapshot> zones;
    for (const Zone& zone : zones_) {
        zones.push_back(zone.Ground);
    }
    return zones;
}

}  // namespace Ordovan::Rules
