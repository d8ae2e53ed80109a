/*
 * Answers one seat's questions by passing them to the rules of buildings, production and vision
 * with the owner or team filled in. Supply trucks, strikes and bridges come through lookups that
 * may be left unset and then yield nothing. Apart from the seat's own team, which is read once at
 * construction, no answer is kept, so each call asks the match afresh.
 */
#include "Rules/Computers/AiWorldView.h"

#include <algorithm>

#include "Match/Entities/McvConfig.h"
#include "Match/Ground/ReachableCells.h"

namespace Ordovan::Rules {

AiWorldView::AiWorldView(std::int64_t owner, const MapBlueprint& blueprint, const EconomyRules& economy,
                         const BuildingRules& buildings, const ProductionRules& production,
                         const TeamVisibility& visibility)
    : owner_(owner),
      team_(economy.Authority().State().TeamOf(owner)),
      state_(economy.Authority().State()),
      blueprint_(blueprint),
      economy_(economy),
      buildings_(buildings),
      production_(production),
      visibility_(visibility) {}

SafeRefusal AiWorldView::CheckPlacement(std::string_view buildingType, CellCoordinate cell) const {
    return buildings_.CheckPlacement(owner_, buildingType, cell);
}

std::optional<ProductionQueueSnapshot> AiWorldView::TryGetQueue(const EntityKey& building) const {
    return production_.TryGetSnapshot(building);
}

std::optional<SupplyTruckSnapshot> AiWorldView::TryGetOwnSupplyTruck(const EntityKey& truck) const {
    auto snapshot = SupplyLookup ? SupplyLookup(truck) : std::nullopt;
    // Another owner's truck looks the same as an unknown one.
    return snapshot && snapshot->Owner == owner_ ? snapshot : std::nullopt;
}

std::vector<AbilitySnapshot> AiWorldView::Strikes() const {
    return StrikeLookup ? StrikeLookup() : std::vector<AbilitySnapshot>();
}

std::vector<BridgeSnapshot> AiWorldView::Bridges() const {
    return BridgeLookup ? BridgeLookup() : std::vector<BridgeSnapshot>();
}

bool AiWorldView::AreJoined(const WorldPosition& from, const WorldPosition& to) const {
    const OccupancyGrid& grid = buildings_.Occupancy();
    const auto start = grid.WorldToCell(from);
    const auto goal = grid.WorldToCell(to);
    const auto isOpen = [&](CellCoordinate cell) { return grid.IsStaticWalkable(cell); };
    // A place without a cell is joined to nothing, and this is checked before either cell is
    // dereferenced. Each call searches anew from the start, so its cost grows with the open
    // ground.
    return start && goal && FindReachable(grid, {*start}, isOpen).Has(*goal);
}

bool AiWorldView::IsHostile(const EntityState& entity) const {
    const int team = state_.TeamOf(entity.Owner);
    return entity.IsAlive() && team != 0 && team != team_;
}

std::optional<WorldPosition> AiWorldView::EnemyBaseInSight() const {
    std::optional<WorldPosition> found;
    // Buildings come by id, so the fallback is the lowest id in sight. With a hostile barracks at
    // id 4 and a yard at id 9, both seen, the loop keeps 4, goes on, and returns the yard's place.
    for (const BuildingSnapshot& building : Buildings()) {
        const auto entity = state_.TryGetEntity(building.Key);
        // Nobody shoots at a derrick without being told: an army would stand beside it for good.
        const bool isTarget = entity && IsHostile(*entity) && building.DefinitionId != "OilDerrick";
        if (!isTarget || !IsInSight(*entity)) {
            continue;
        }
        if (building.DefinitionId == McvConfig::YardId) {
            return entity->Position;
        }
        found = found ? found : entity->Position;
    }
    return found;
}

std::optional<WorldPosition> AiWorldView::EnemyStart() const {
    const auto& sites = blueprint_.BaseSites();
    // The first site of another team in the blueprint's order; whether anybody still stands there
    // is not looked up.
    const auto site = std::ranges::find_if(sites, [&](const BaseSite& each) { return each.TeamId != team_; });
    return site != sites.end() ? std::optional(site->Position) : std::nullopt;
}

}  // namespace Ordovan::Rules
