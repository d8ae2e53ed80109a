/*
 * Plans where control points go, from the bases, a river in the middle and the cells that are
 * clear. Plan works out wanted places in world units, and Planner looks for the closest fitting
 * footprint around them on the grid. Points off the centre are added with their mirror image
 * through the middle of the map, so neither side is favoured. What finds no room is silently left
 * out.
 */
#include "Rules/Battlefield/Structures/ControlPointLayout.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <optional>
#include <tuple>

#include "Match/Map/FindAround.h"
#include "Match/Map/MapControlConfig.h"

namespace Ordovan::Rules::ControlPointLayout {
namespace {

using namespace MapControlConfig;

constexpr int SmallestGrid = 8;
/// Cells around the wanted place in which room is looked for.
constexpr int SearchCells = 14;
/// Where the flanks lie: part of the way between the bases, and of the map's shorter side.
constexpr double FlankAxisFraction = 0.22;
constexpr double FlankSideFraction = 0.28;
/// Between the bases of a map that has fewer than two, as a part of its depth.
constexpr double UnknownBaseDistance = 0.6;

struct Direction {
    double X, Z;
};

/// The way from the first base to the second.
struct BaseAxis {
    Direction Way;
    double Length;
};

// The way has length 1: bases at (50, 50) and (50, 250) give (0, 1) and 200. With fewer than two
// bases, or two on nearly the same spot, dividing by the length would be useless or impossible.
// Then the way runs along Z, and a map 300 deep counts as 180 between the bases.
BaseAxis FindBaseAxis(const MapBlueprint& blueprint) {
    const auto& sites = blueprint.BaseSites();
    const double length = sites.size() < 2 ? 0 : GroundDistance(sites[0].Position, sites[1].Position);
    if (length <= 1) {
        return {{0, 1}, UnknownBaseDistance * blueprint.MapHeight()};
    }
    return {
        {(sites[1].Position.X - sites[0].Position.X) / length, (sites[1].Position.Z - sites[0].Position.Z) / length},
        length};
}

/// Half the width of the river that crosses the middle of the map, if one does.
std::optional<double> CentralRiver(const MapBlueprint& blueprint) {
    std::optional<double> widest;
    for (const ObstacleGeometry& river : blueprint.Obstacles()) {
        const bool isCentral = std::fabs(river.CenterX - blueprint.MapWidth() / 2) < river.SizeX &&
                               std::fabs(river.CenterZ - blueprint.MapHeight() / 2) < river.SizeZ;
        if (river.Kind == ObstacleKind::River && river.BlocksNavigation && isCentral) {
            // The shorter side is the river's width: 60 by 8 gives 4. Of several rivers the widest
            // counts.
            widest = std::max(widest.value_or(0), std::min(river.SizeX, river.SizeZ) / 2);
        }
    }
    return widest;
}

// Collects placements on the grid of one map. It keeps references to the blueprint and the test,
// so both must outlive it.
class Planner {
public:
    Planner(const MapBlueprint& blueprint, const std::function<bool(CellCoordinate)>& isClear)
        : map_(blueprint), isClear_(isClear) {}

    // Adds both points or neither, since one alone would favour a side.
    void AddPair(ControlPointKind kind, double x, double z) {
        const auto hasRoomTwice = [this](CellCoordinate cell) {
            const CellCoordinate mirror = MirrorOf(cell);
            // On at least one axis the two must start two footprints apart, which leaves a gap as
            // wide as a footprint between them.
            const bool overlaps =
                std::abs(cell.X - mirror.X) < 2 * FootprintCells && std::abs(cell.Z - mirror.Z) < 2 * FootprintCells;
            return !overlaps && HasRoom(cell) && HasRoom(mirror);
        };
        if (const auto cell = FindNear(x, z, hasRoomTwice)) {
            Add(kind, *cell);
            Add(kind, MirrorOf(*cell));
        }
    }
    void AddSingle(ControlPointKind kind, double x, double z) {
        if (const auto cell = FindNear(x, z, [this](CellCoordinate at) { return HasRoom(at); })) {
            Add(kind, *cell);
        }
    }

    std::vector<ControlPointPlacement> Placements;

private:
    void Add(ControlPointKind kind, CellCoordinate cell) { Placements.push_back({kind, FootprintAt(cell)}); }
    static CellRectangle FootprintAt(CellCoordinate cell) { return {cell.X, cell.Z, FootprintCells, FootprintCells}; }
    CellCoordinate MirrorOf(CellCoordinate cell) const {
        // A cell is the low corner of its footprint, hence the footprint is subtracted too. Were
        // it 2 cells wide on a grid of 100, cell 10 would cover 10 and 11, and its mirror 88 would
        // cover 88 and 89.
        return {map_.GridWidth() - cell.X - FootprintCells, map_.GridHeight() - cell.Z - FootprintCells};
    }

    /// For the footprint and a cell on every side.
    bool HasRoom(CellCoordinate cell) const {
        const int last = FootprintCells + 1;
        const bool isOnMap =
            cell.X >= 1 && cell.Z >= 1 && cell.X + last < map_.GridWidth() && cell.Z + last < map_.GridHeight();
        // The bounds come first, so the test is asked only about cells on the map.
        return isOnMap && FootprintAt(cell).GrownBy(1).HasOnly(isClear_);
    }

    /// The footprint nearest to a place, looked for in growing squares.
    template <typename Test>
    std::optional<CellCoordinate> FindNear(double x, double z, Test&& fits) const {
        const CellCoordinate first{static_cast<int>(std::floor(x / map_.GridSize())) - 1,
                                   static_cast<int>(std::floor(z / map_.GridSize())) - 1};
        // The first ring with a fitting cell ends the search. A corner of ring 3, at a squared
        // distance of 18, therefore wins over a cell straight ahead in ring 4, at 16.
        for (int ring = 0; ring <= SearchCells; ++ring) {
            std::optional<std::tuple<int, int, int>> nearest;
            FindAround(first, ring, ring, [&](CellCoordinate cell) {
                const int dx = cell.X - first.X;
                const int dz = cell.Z - first.Z;
                // Equal distances are settled by Z, then X, so the same map gives the same plan
                // whatever the order of the visit.
                const std::tuple choice{dx * dx + dz * dz, cell.Z, cell.X};
                // The distance is compared first, which spares the costlier look at the cells.
                if ((!nearest || choice < *nearest) && fits(cell)) {
                    nearest = choice;
                }
                return false;
            });
            if (nearest) {
                return CellCoordinate{std::get<2>(*nearest), std::get<1>(*nearest)};
            }
        }
        return std::nullopt;
    }

    const MapBlueprint& map_;
    const std::function<bool(CellCoordinate)>& isClear_;
};

}  // namespace

std::vector<ControlPointPlacement> Plan(const MapBlueprint& blueprint,
                                        const std::function<bool(CellCoordinate cell)>& isClear) {
    if (blueprint.GridWidth() < SmallestGrid || blueprint.GridHeight() < SmallestGrid) {
        return {};
    }
    Planner planner(blueprint, isClear);
    const double x = blueprint.MapWidth() / 2;
    const double z = blueprint.MapHeight() / 2;
    const auto [way, length] = FindBaseAxis(blueprint);

    if (const auto river = CentralRiver(blueprint)) {
        // From the middle of the river to beyond its bank, with the clearance and a whole
        // footprint added, so that a tower stands on either side.
        const double beyond = *river + BridgeClearance + FootprintCells * blueprint.GridSize();
        planner.AddPair(ControlPointKind::RadioTower, x + way.X * beyond, z + way.Z * beyond);
    } else {
        planner.AddSingle(ControlPointKind::RadioTower, x, z);
    }
    const double along = FlankAxisFraction * length;
    const double aside = FlankSideFraction * std::min(blueprint.MapWidth(), blueprint.MapHeight());
    const auto addFlank = [&](ControlPointKind kind, double side) {
        // Goes along the way between the bases, then aside at a right angle to it. On a map of 200
        // by 200 with bases 150 apart along Z, along is 33 and aside 56: the depot is wanted at
        // (44, 133) and the hospital at (156, 133), with their mirrors near (156, 67) and (44,
        // 67).
        planner.AddPair(kind, x + way.X * along - way.Z * side, z + way.Z * along + way.X * side);
    };
    addFlank(ControlPointKind::FuelDepot, aside);
    addFlank(ControlPointKind::FieldHospital, -aside);
    // A member isn't moved by a plain return, so the move spares a copy.
    return std::move(planner.Placements);
}

}  // namespace Ordovan::Rules::ControlPointLayout
