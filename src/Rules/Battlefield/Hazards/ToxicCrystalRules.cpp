#include "Rules/Battlefield/Hazards/ToxicCrystalRules.h"

#include "Match/Map/FindAround.h"
#include "Rules/State/LivingUnit.h"

namespace Ordovan::Rules {
namespace {

constexpr double DamagePerSecond = 3;
constexpr double SecondsBeforeLeaving = 1;
constexpr int SearchCells = 8;

}  // namespace

ToxicCrystalRules::ToxicCrystalRules(EconomyRules& economy, CombatRules& combat)
    : authority_(economy.Authority()), economy_(economy), combat_(combat) {}

void ToxicCrystalRules::Tick(double dt) {
    std::unordered_map<EntityKey, double> seconds;
    const auto entities = authority_.State().SnapshotEntities();
    for (const EntityState& entity : *entities) {
        if (!IsPoisonedAt(entity, entity.Position)) {
            continue;
        }
        const auto before = seconds_.find(entity.Key);
        double& time = seconds[entity.Key];
        time = before == seconds_.end() ? 0 : before->second + dt;
        combat_.ApplyHazardDamage(entity.Key, DamagePerSecond * dt, DamageCause::Toxin, entity.Position);
        if (time >= SecondsBeforeLeaving && ShouldLeave(entity)) {
            const WorldPosition place = FindCleanGround(entity, entity.Position);
            if (place != entity.Position) {
                Send(entity.Key, place);
                time = 0;
            }
        }
    }
    seconds_ = std::move(seconds);
}

bool ToxicCrystalRules::ShouldLeave(const EntityState& unit) const {
    return Send && authority_.State().TryGetLiving(unit.Key) && IsFree && IsFree(unit.Key);
}

bool ToxicCrystalRules::IsPoisonedAt(const EntityState& unit, const WorldPosition& place) const {
    const UnitDefinition* definition = LivingUnit(unit);
    const auto cell =
        definition && definition->IsPoisonedByCrystal() ? economy_.Occupancy().WorldToCell(place) : std::nullopt;
    return cell && economy_.HasCrystal(*cell);
}

WorldPosition ToxicCrystalRules::FindCleanGround(const EntityState& unit, const WorldPosition& place) const {
    if (!IsPoisonedAt(unit, place)) {
        return place;
    }
    const OccupancyGrid& grid = economy_.Occupancy();
    const auto cell = FindAround(*grid.WorldToCell(place), 1, SearchCells, [&](CellCoordinate near) {
        return grid.IsWalkable(near) && !economy_.HasCrystal(near);
    });
    return cell ? *grid.CellToWorld(*cell) : place;
}

}  // namespace Ordovan::Rules
