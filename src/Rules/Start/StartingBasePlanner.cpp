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

class Planner {
public:
    explicit Planner(const OccupancyGrid& grid) : grid_(grid), reserved_(grid.GridWidth(), grid.GridHeight()) {}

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
    bool IsFree(CellCoordinate cell) const { return grid_.IsWalkable(cell) && !reserved_.Has(cell); }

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
        const auto isOpen = [&](CellCoordinate cell) { return IsFree(cell) && !grid_.IsCrystalGround(cell); };
        if (!std::ranges::all_of(footprints, [&](const auto& cells) { return cells.GrownBy(1).HasOnly(isOpen); })) {
            return false;
        }
        for (const CellRectangle& footprint : footprints) {
            footprint.ForEach([this](CellCoordinate cell) { reserved_.Add(cell); });
        }
        return true;
    }

    static CellRectangle FootprintOf(const BuildingDefinition& building, CellCoordinate corner) {
        return {corner.X, corner.Z, building.FootprintX, building.FootprintZ};
    }

    /// The first free cell beside the refinery.
    bool FindExit(StartingBasePlan& plan) const {
        const auto exit =
            FootprintOf(refinery_, plan.Refinery).GrownBy(1).Find([this](CellCoordinate cell) { return IsFree(cell); });
        plan.Exit = exit ? *grid_.CellToWorld(*exit) : plan.Exit;
        return exit.has_value();
    }

    /// From one exit one reaches all others, and crystal.
    bool AreConnected(const std::vector<StartingBasePlan>& plans) const {
        const auto exitOf = [&](const StartingBasePlan& plan) { return *grid_.WorldToCell(plan.Exit); };
        const CellMask reached =
            FindReachable(grid_, {exitOf(plans.front())}, [this](CellCoordinate cell) { return IsFree(cell); });
        return std::ranges::all_of(plans, [&](const auto& plan) { return reached.Has(exitOf(plan)); }) &&
               std::ranges::any_of(grid_.Blueprint().ResourceFields(), [&](const ResourceFieldCell& field) {
                   return field.Amount > 0 && reached.Has({field.CellX, field.CellZ});
               });
    }

    const OccupancyGrid& grid_;
    const BuildingDefinition& yard_ = BuildingDefinitions::Get(McvConfig::YardId);
    const BuildingDefinition& powerPlant_ = BuildingDefinitions::Get("PowerPlant");
    const BuildingDefinition& refinery_ = BuildingDefinitions::Get("Refinery");
    /// Under a planned building.
    CellMask reserved_;
};

}  // namespace

std::optional<std::vector<StartingBasePlan>> StartingBasePlanner::Plan(const OccupancyGrid& grid,
                                                                       const std::vector<RosterEntry>& players) {
    return Planner(grid).Plan(players);
}

}  // namespace Ordovan::Rules
