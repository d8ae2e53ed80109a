/*
 * Keeps a short list of poisoned circles and harms enemies who stand in them. A zone remembers the
 * team of whoever made it and the moment it ends. A tick first drops zones that have run out, then
 * measures the match's entities against the rest and hands the damage to the combat rules.
 */
#include "Rules/Battlefield/Strikes/ToxicZoneRules.h"

#include <algorithm>

#include "Definitions/UnitDefinitions.h"

namespace Ordovan::Rules {
namespace {

/// Hit points a second.
constexpr double Damage = 22;
constexpr double BuildingShare = 0.25;
constexpr double VehicleShare = 0.6;

/// How much of the damage it suffers.
double ShareOf(const EntityState& victim) {
    // In a tick of 0.5 seconds, infantry loses 22 * 0.5 = 11 hit points, other ground units 6.6
    // and buildings 2.75, before whatever the combat rules make of it.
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

ToxicZoneRules::ToxicZoneRules(MatchAuthority& authority, CombatRules& combat)
    : authority_(authority), combat_(combat) {}

void ToxicZoneRules::Add(std::int64_t owner, const WorldPosition& center, double radius) {
    // New zones go to the back, so the front is the oldest.
    if (zones_.size() == MaxZones) {
        zones_.erase(zones_.begin());
    }
    zones_.push_back({authority_.State().TeamOf(owner), {center, radius, authority_.Now() + Seconds}});
}

void ToxicZoneRules::Tick(double dt) {
    std::erase_if(zones_, [&](const Zone& zone) { return authority_.Now() >= zone.Ground.EndsAt; });
    if (zones_.empty()) {
        return;
    }
    const auto entities = authority_.State().SnapshotEntities();
    for (const EntityState& entity : *entities) {
        const int team = authority_.State().TeamOf(entity.Owner);
        // Entities without a team would otherwise count as enemies of every zone.
        if (team == 0) {
            continue;
        }
        // Where several overlap, one of them harms.
        const auto zone = std::ranges::find_if(zones_, [&](const Zone& each) {
            return each.Team != team && GroundDistance(each.Ground.Center, entity.Position) <= each.Ground.Radius;
        });
        if (zone != zones_.end()) {
            combat_.ApplyHazardDamage(entity.Key, Damage * ShareOf(entity) * dt, DamageCause::Toxin,
                                      zone->Ground.Center);
        }
    }
}

std::vector<ToxicZoneSnapshot> ToxicZoneRules::Snapshot() const {
    std::vector<ToxicZoneSnapshot> zones;
    for (const Zone& zone : zones_) {
        zones.push_back(zone.Ground);
    }
    return zones;
}

}  // namespace Ordovan::Rules
