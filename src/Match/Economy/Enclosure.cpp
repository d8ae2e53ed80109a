#include "Match/Economy/Enclosure.h"

#include <algorithm>
#include <optional>

#include "Definitions/UnitDefinitions.h"

namespace Ordovan::Match {
namespace {

constexpr CellCoordinate Steps[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};

/// Over an edge: nobody squeezes past a corner.
bool IsBeside(const CellRectangle& cells, CellCoordinate cell) {
    return std::ranges::any_of(Steps, [&](CellCoordinate step) {
        return cells.Contains({cell.X + step.X, cell.Z + step.Z});
    });
}

template <typename Test>
std::vector<CellCoordinate> CellsBeside(const CellRectangle& cells, const Test& accepts) {
    std::vector<CellCoordinate> beside;
    cells.GrownBy(1).ForEach([&](CellCoordinate cell) {
        if (!cells.Contains(cell) && IsBeside(cells, cell) && accepts(cell)) {
            beside.push_back(cell);
        }
    });
    return beside;
}

bool SendsOutTroops(const BuildingSnapshot& building) {
    return std::ranges::any_of(UnitDefinitions::ProducedAt(building.DefinitionId),
                               [](Name unit) { return !UnitDefinitions::Get(unit).IsAir; });
}

/// The ground around a site, in parts that hang together.
struct Parts {
    /// For each cell of the map; 0 lies elsewhere.
    std::vector<std::size_t> Of;
    std::size_t Largest = 0;
};

/// None when all of it hangs together.
template <typename Test>
std::optional<Parts> PartsAround(const CellRectangle& site, const OccupancyGrid& ground, const Test& isFree) {
    Parts parts{.Of = std::vector<std::size_t>(ground.CellCount())};
    std::vector<std::size_t> sizes{0};
    const std::vector<CellCoordinate> sides = CellsBeside(site, isFree);
    std::size_t awaited = sides.size();
    for (const CellCoordinate side : sides) {
        std::vector<CellCoordinate> reached;
        const auto reach = [&](CellCoordinate cell) {
            std::size_t& part = parts.Of[ground.IndexOf(cell)];
            if (part == 0) {
                part = sizes.size();
                reached.push_back(cell);
                awaited -= IsBeside(site, cell) ? 1 : 0;
            }
        };
        reach(side);
        for (std::size_t i = 0; i < reached.size(); ++i) {
            if (awaited == 0 && sizes.size() == 1) {
                return std::nullopt;
            }
            const CellCoordinate from = reached[i];
            for (const CellCoordinate step : Steps) {
                const CellCoordinate next{from.X + step.X, from.Z + step.Z};
                if (isFree(next)) {
                    reach(next);
                }
            }
        }
        if (!reached.empty()) {
            sizes.push_back(reached.size());
        }
    }
    parts.Largest = static_cast<std::size_t>(std::ranges::max_element(sizes) - sizes.begin());
    return parts;
}

}  // namespace

bool ShutsIn(const OccupancyGrid& ground, const std::vector<BuildingSnapshot>& base,
             const std::vector<CellCoordinate>& troops, const CellRectangle& site) {
    const auto isFree = [&](CellCoordinate cell) { return ground.IsWalkable(cell) && !site.Contains(cell); };
    const auto parts = PartsAround(site, ground, isFree);
    if (!parts) {
        return false;
    }
    const auto partOf = [&](CellCoordinate cell) { return parts->Of[ground.IndexOf(cell)]; };
    const auto isShut = [&](std::size_t part) { return part != 0 && part != parts->Largest; };
    return std::ranges::any_of(troops, isShut, partOf) || std::ranges::any_of(base, [&](const auto& building) {
               const auto exits = CellsBeside(building.Footprint, isFree);
               return SendsOutTroops(building) && std::ranges::any_of(exits, isShut, partOf) &&
                      std::ranges::find(exits, parts->Largest, partOf) == exits.end();
           });
}

}  // namespace Ordovan::Match
