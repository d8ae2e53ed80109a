#include "Rules/Start/StartingBasePlanner.h"

#include <algorithm>
#include <array>

#include "Definitions/BuildingDefinitions.h"
#include "Match/Entities/McvConfig.h"
#include "Match/Ground/ReachableCells.h"
#include "Match/Map/FindAround.h"

namespace Ordovan::Rules {

namespace {

constexpr int MaxSearchRadius = 24;
/// Cells from the yard to the power plant along x, and to the refinery along z: enough for each of them.
constexpr int BuildingDistance = 5;

/// The cells around a building too.
constexpr CellRectangle WithMargin(const CellRectangle& cells) {
    return {cells.X - 1, cells.Z - 1, cells.Width + 2, cells.Height + 2};
}

/// True when `holds` is true for every cell; goes along z, then x.
template <typename Test>
bool AllCells(const CellRectangle& cells, Test&& holds) {
    for (int x = cells.X; x < cells.X + cells.Width; ++x) {
        for (int z = cells.Z; z < cells.Z + cells.Height; ++z) {
            if (!holds(CellCoordinate{x, z})) {
                return false;
            }
        }
    }
    return true;
}

class Planner {
public:
    explicit Planner(const OccupancyGrid& grid) : grid_(grid), crystal_(grid.CellCount()), reserved_(grid.CellCount()) {
        for (const ResourceFieldCell& field : grid.Blueprint().ResourceFields()) {
            crystal_[grid_.IndexOf({field.CellX, field.CellZ})] = true;
        }
    }

    std::optional<std::vector<StartingBasePlan>> Plan(std::vector<RosterEntry> players) {
        std::erase_if(players, [](const RosterEntry& player) { return !player.Participating; });
        std::ranges::sort(players, {}, &RosterEntry::Owner);
        std::vector<StartingBasePlan> plans;
        for (const RosterEntry& player : players) {
            const auto plan = PlanBase(player);
            if (!plan) {
                return std::nullopt;
            }
            plans.push_back(*plan);
        }
        if (plans.empty() || !std::ranges::all_of(plans, [&](auto& plan) { return FindExit(plan); }) ||
            !AreConnected(plans)) {
            return std::nullopt;
        }
        return plans;
    }

private:
    /// One can walk there, and no base is planned there.
    bool IsFree(CellCoordinate cell) const { return grid_.IsWalkable(cell) && !reserved_[grid_.IndexOf(cell)]; }

    /// The nearest place to the team's site, searched in growing squares, that holds a whole base. The buildings
    /// spread toward the middle of the map.
    std::optional<StartingBasePlan> PlanBase(const RosterEntry& player) {
        const auto& sites = grid_.Blueprint().BaseSites();
        const auto site = std::ranges::find(sites, player.Team, &BaseSite::TeamId);
        if (site == sites.end()) {
            return std::nullopt;
        }
        // A site on the far edge belongs to the last cell.
        const auto center = grid_.WorldToCell({std::min(site->Position.X, grid_.MapWidth() - 1e-6), 0,
                                               std::min(site->Position.Z, grid_.MapHeight() - 1e-6)});
        if (!center) {
            return std::nullopt;
        }
        const int stepX = site->Position.X < grid_.MapWidth() / 2 ? BuildingDistance : -BuildingDistance;
        const int stepZ = site->Position.Z < grid_.MapHeight() / 2 ? BuildingDistance : -BuildingDistance;
        StartingBasePlan plan;
        plan.Owner = player.Owner;
        const auto yard = FindAround(*center, 0, MaxSearchRadius, [&](CellCoordinate cell) {
            plan.Yard = cell;
            plan.PowerPlant = {cell.X + stepX, cell.Z};
            plan.Refinery = {cell.X, cell.Z + stepZ};
            return TryReserve(plan);
        });
        return yard ? std::optional(plan) : std::nullopt;
    }

    bool TryReserve(const StartingBasePlan& plan) {
        const std::array footprints{FootprintOf(yard_, plan.Yard), FootprintOf(powerPlant_, plan.PowerPlant),
                                    FootprintOf(refinery_, plan.Refinery)};
        const auto isOpen = [&](CellCoordinate cell) { return IsFree(cell) && !crystal_[grid_.IndexOf(cell)]; };
        if (!std::ranges::all_of(footprints, [&](const auto& cells) { return AllCells(WithMargin(cells), isOpen); })) {
            return false;
        }
        for (const CellRectangle& footprint : footprints) {
            AllCells(footprint, [&](CellCoordinate cell) { return reserved_[grid_.IndexOf(cell)] = true; });
        }
        return true;
    }

    static CellRectangle FootprintOf(const BuildingDefinition& building, CellCoordinate corner) {
        return {corner.X, corner.Z, building.FootprintX, building.FootprintZ};
    }

    /// The first free cell beside the refinery.
    bool FindExit(StartingBasePlan& plan) const {
        return !AllCells(WithMargin(FootprintOf(refinery_, plan.Refinery)), [&](CellCoordinate cell) {
            if (!IsFree(cell)) {
                return true;
            }
            plan.Exit = *grid_.CellToWorld(cell);
            return false;
        });
    }

    /// From one exit one reaches all others, and crystal.
    bool AreConnected(const std::vector<StartingBasePlan>& plans) const {
        const auto exitOf = [&](const StartingBasePlan& plan) { return *grid_.WorldToCell(plan.Exit); };
        const std::vector<bool> reached =
            FindReachable(grid_, {exitOf(plans.front())}, [this](CellCoordinate cell) { return IsFree(cell); });
        return std::ranges::all_of(plans, [&](const auto& plan) { return reached[grid_.IndexOf(exitOf(plan))]; }) &&
               std::ranges::any_of(grid_.Blueprint().ResourceFields(), [&](const ResourceFieldCell& field) {
                   return field.Amount > 0 && reached[grid_.IndexOf({field.CellX, field.CellZ})];
               });
    }

    const OccupancyGrid& grid_;
    const BuildingDefinition& yard_ = BuildingDefinitions::Get(McvConfig::YardId);
    const BuildingDefinition& powerPlant_ = BuildingDefinitions::Get("PowerPlant");
    const BuildingDefinition& refinery_ = BuildingDefinitions::Get("Refinery");
    std::vector<bool> crystal_;
    /// Under a planned building.
    std::vector<bool> reserved_;
};

}  // namespace

std::optional<std::vector<StartingBasePlan>> StartingBasePlanner::Plan(const OccupancyGrid& grid,
                                                                       const std::vector<RosterEntry>& players) {
    return Planner(grid).Plan(players);
}

}  // namespace Ordovan::Rules
