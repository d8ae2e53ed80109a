#include "Rules/Battlefield/Spoils/WreckRules.h"

#include <algorithm>
#include <array>
#include <cstdlib>

#include "Match/Economy/SpoilsConfig.h"
#include "Match/Entities/GroundVector.h"
#include "Rules/State/FactionCatalog.h"
#include "Rules/State/LivingUnit.h"

namespace Ordovan::Rules {
namespace {

/// All around a cell, from side to corner to side.
constexpr std::array<CellCoordinate, 8> Around{{{1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}, {0, -1}, {1, -1}}};

/// Vehicles that come to one side of the cell get to its other sides without crossing it.
bool HasWayAround(const OccupancyGrid& grid, CellCoordinate cell) {
    const auto isFree = [&](std::size_t step) {
        const CellCoordinate next = Around[step % Around.size()];
        return grid.IsWalkableFor({cell.X + next.X, cell.Z + next.Z}, true);
    };
    int ways = 0;
    for (std::size_t side = 0; side < Around.size(); side += 2) {
        ways += isFree(side) && !(isFree(side + 1) && isFree(side + 2));
    }
    return ways <= 1;
}

}  // namespace

WreckRules::WreckRules(MatchAuthority& authority, OccupancyGrid& grid, const BridgeRules& bridges)
    : authority_(authority), grid_(grid), bridges_(bridges) {}

void WreckRules::OnUnitDestroyed(const EntityState& unit) {
    const UnitDefinition* definition = UnitDefinitions::TryGet(unit.DefinitionId);
    const auto cell = grid_.WorldToCell(unit.Position);
    if (!definition || !definition->IsGroundVehicle() || !cell) {
        return;
    }
    if (wrecks_.size() == SpoilsConfig::MaxWrecks) {
        Remove(wrecks_.front().State.Id);
    }
    wrecks_.push_back({.State = {.Id = ++lastId_,
                                 .DefinitionId = unit.DefinitionId,
                                 .Faction = FactionCatalog::FactionOf(authority_.State(), unit.Owner),
                                 .Position = unit.Position,
                                 .Heading = unit.HeadingRadians,
                                 .CreatedAt = authority_.Now(),
                                 .ExpiresAt = authority_.Now() + SpoilsConfig::WreckLifetime},
                       .Cell = *cell});
}

void WreckRules::Tick() {
    while (!wrecks_.empty() && authority_.Now() >= wrecks_.front().State.ExpiresAt) {
        Remove(wrecks_.front().State.Id);
    }
    for (Wreck& wreck : wrecks_) {
        if (!wreck.State.BlocksVehicles && CanBlock(wreck)) {
            wreck.State.BlocksVehicles = grid_.StageVehicleBlock(wreck.Cell, /*blocked=*/true);
        }
    }
    grid_.CommitVehicleBlocks();
}

bool WreckRules::CanBlock(const Wreck& wreck) const {
    if (!grid_.IsWalkable(wreck.Cell) || bridges_.IsOnDeck(wreck.State.Position) || !HasWayAround(grid_, wreck.Cell)) {
        return false;
    }
    const auto entities = authority_.State().SnapshotEntities();
    return std::ranges::none_of(*entities, [&](const EntityState& entity) {
        const UnitDefinition* unit = grid_.WorldToCell(entity.Position) == wreck.Cell ? LivingUnit(entity) : nullptr;
        return unit && unit->IsGroundVehicle();
    });
}

void WreckRules::Unblock(Wreck& wreck) {
    if (wreck.State.BlocksVehicles) {
        grid_.StageVehicleBlock(wreck.Cell, /*blocked=*/false);
        wreck.State.BlocksVehicles = false;
    }
}

void WreckRules::Remove(std::int64_t id) {
    const auto wreck = std::ranges::find(wrecks_, id, [](const Wreck& candidate) { return candidate.State.Id; });
    if (wreck != wrecks_.end()) {
        Unblock(*wreck);
        wrecks_.erase(wreck);
    }
}

double WreckRules::CoverMultiplier(const EntityState& attacker, const EntityState& victim, WeaponType weapon) const {
    const UnitDefinition* unit = SpoilsConfig::IsCoverWeapon(weapon) && victim.Key.Kind == EntityKind::Unit
                                     ? UnitDefinitions::TryGet(victim.DefinitionId)
                                     : nullptr;
    if (!unit || unit->ArmorType != ArmorType::Infantry || unit->IsAir) {
        return 1;
    }
    const auto toAttacker = GroundVector::Between(victim.Position, attacker.Position);
    const double range = toAttacker.Length();
    const auto covers = [&](const Wreck& wreck) {
        const auto toWreck = GroundVector::Between(victim.Position, wreck.State.Position);
        const double distance = toWreck.Length();
        const double cosine = toAttacker.Dot(toWreck) / (distance * range);
        return distance == 0 ||
               (distance <= std::min(range, SpoilsConfig::WreckCoverRadius) && cosine >= SpoilsConfig::WreckCoverCos);
    };
    return std::ranges::any_of(wrecks_, covers) ? SpoilsConfig::WreckCoverMultiplier : 1;
}

bool WreckRules::IsInReach(const Wreck& wreck, const WorldPosition& place) const {
    const auto cell = grid_.WorldToCell(place);
    return GroundDistance(place, wreck.State.Position) <= SpoilsConfig::WreckRecycleReach ||
           (cell && CellsBetween(*cell, wreck.Cell) <= SpoilsConfig::WreckReachCells);
}

bool WreckRules::IsNearSalvage(const WorldPosition& place) const {
    return std::ranges::any_of(wrecks_,
                               [&](const Wreck& wreck) { return !wreck.IsReclaimed() && IsInReach(wreck, place); });
}

std::vector<WreckSnapshot> WreckRules::Snapshot() const {
    std::vector<WreckSnapshot> states;
    std::ranges::transform(wrecks_, std::back_inserter(states), &Wreck::State);
    return states;
}

}  // namespace Ordovan::Rules
