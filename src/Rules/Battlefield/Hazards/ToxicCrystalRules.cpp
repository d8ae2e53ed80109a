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
        const UnitDefinition* unit = LivingUnit(entity);
        const auto cell = unit && unit->Category == UnitCategory::Infantry && !unit->WearsMask
                              ? economy_.Occupancy().WorldToCell(entity.Position)
                              : std::nullopt;
        if (!cell || !economy_.HasCrystal(*cell)) {
            continue;
        }
        const auto before = seconds_.find(entity.Key);
        double& time = seconds[entity.Key];
        time = before == seconds_.end() ? 0 : before->second + dt;
        combat_.ApplyHazardDamage(entity.Key, DamagePerSecond * dt, DamageCause::Toxin, entity.Position);
        if (time >= SecondsBeforeLeaving && ShouldLeave(entity)) {
            if (const auto place = FindCleanGround(*cell)) {
                Send(entity.Key, *place);
                time = 0;
            }
        }
    }
    seconds_ = std::move(seconds);
}

bool ToxicCrystalRules::ShouldLeave(const EntityState& unit) const {
    const RosterEntry* player = authority_.State().FindPlayer(unit.Owner);
    return Send && player && player->Namespace == ActorNamespace::Ai && authority_.State().TryGetLiving(unit.Key) &&
           IsIdle && IsIdle(unit.Key);
}

std::optional<WorldPosition> ToxicCrystalRules::FindCleanGround(CellCoordinate from) const {
    const OccupancyGrid& grid = economy_.Occupancy();
    const auto cell = FindAround(
        from, 1, SearchCells, [&](CellCoordinate near) { return grid.IsWalkable(near) && !economy_.HasCrystal(near); });
    return cell ? grid.CellToWorld(*cell) : std::nullopt;
}

}  // namespace Ordovan::Rules
