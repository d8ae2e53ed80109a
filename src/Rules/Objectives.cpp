#include "Rules/Objectives.h"

#include <algorithm>
#include <cmath>

#include "Base/Errors.h"
#include "Base/RandomStream.h"
#include "Match/Ground/ReachableCells.h"
#include "Match/Map/MapControlConfig.h"
#include "Rules/MatchRules.h"

namespace Ordovan::Rules {

namespace {

constexpr std::string_view DerrickId = "OilDerrick";
constexpr int WantedDerricks = 3;
/// Cells on each side of one.
constexpr int DerrickCells = 2;
constexpr int DerrickTries = 80;
constexpr double DerrickEdgeMargin = 90;
constexpr double DerrickBaseDistance = 160;
/// On every side of the cell that it is put on.
constexpr int DerrickFreeCells = 2;
/// World units that one base may be nearer to the derrick between them.
constexpr double MostLead = 40;

class Placer {
public:
    explicit Placer(MatchRules& rules)
        : rules_(rules), grid_(rules.Grid), map_(*rules.Setup.Blueprint), reachable_(FindReachableFromBases(grid_)) {}

    void PlaceDerricks() {
        const MatchKind kind = rules_.Setup.Kind;
        const int rounds = kind == MatchKind::Sandbox || kind == MatchKind::Blitz ? 60 : 3;
        RandomStream random(rules_.Setup.SeedOf(Salt("OILD")));
        int placed = 0;
        for (int round = 0; round < rounds && placed < WantedDerricks; ++round) {
            // A side that had more of them at hand won two matches of three.
            placed += WantedDerricks - placed > 1 ? PlaceDerrickPair(random) : PlaceDerrickBetween(random);
        }
        if (kind == MatchKind::Sandbox && placed != WantedDerricks) {
            throw InvalidOperationError("Neutral practice layout rejected.");
        }
    }

    void PlaceControlPoints() {
        const auto isClear = [this](CellCoordinate cell) { return CanHoldControlPoint(cell); };
        for (const ControlPointPlacement& placement : ControlPointLayout::Plan(map_, isClear)) {
            rules_.ControlPoints.TryAdd(placement);
        }
    }

private:
    static CellMask FindReachableFromBases(const OccupancyGrid& grid) {
        std::vector<CellCoordinate> bases;
        for (const BaseSite& site : grid.Blueprint().BaseSites()) {
            if (const auto cell = grid.WorldToCell(site.Position)) {
                bases.push_back(*cell);
            }
        }
        return FindReachable(grid, bases, [&](CellCoordinate cell) { return grid.IsStaticWalkable(cell); });
    }

    bool IsFarFromBases(const WorldPosition& place, double distance) const {
        return std::ranges::all_of(
            map_.BaseSites(), [&](const BaseSite& site) { return GroundDistance(site.Position, place) >= distance; });
    }

    /// They lie alike for both bases.
    int PlaceDerrickPair(RandomStream& random) {
        const auto twinOf = [this](CellCoordinate cell) {
            return CellCoordinate{grid_.GridWidth() - cell.X - DerrickCells,
                                  grid_.GridHeight() - cell.Z - DerrickCells};
        };
        const auto cell = DrawDerrickCell(random, [&](CellCoordinate at) {
            return CellsBetween(at, twinOf(at)) > 2 * DerrickFreeCells && CanHoldDerrick(twinOf(at));
        });
        return cell ? PlaceDerrick(*cell) + PlaceDerrick(twinOf(*cell)) : 0;
    }
    /// It lies nearly as far from one base as from the other.
    int PlaceDerrickBetween(RandomStream& random) {
        std::optional<CellCoordinate> between;
        double least = MostLead;
        DrawDerrickCell(random, [&](CellCoordinate cell) {
            const double lead = LeadAt(cell);
            between = lead < least ? cell : between;
            least = std::min(lead, least);
            return false;
        });
        return between ? PlaceDerrick(*between) : 0;
    }
    int PlaceDerrick(CellCoordinate cell) {
        return rules_.Buildings.TryCreateStartingBuilding(0, DerrickId, cell) ? 1 : 0;
    }

    template <typename Test>
    std::optional<CellCoordinate> DrawDerrickCell(RandomStream& random, Test&& accepts) const {
        const int lastX = static_cast<int>(std::floor(map_.MapWidth() - DerrickEdgeMargin));
        const int lastZ = static_cast<int>(std::floor(map_.MapHeight() - DerrickEdgeMargin));
        const int first = static_cast<int>(DerrickEdgeMargin);
        for (int i = 0; i < DerrickTries && std::min(lastX, lastZ) >= first; ++i) {
            const double x = random.Inclusive(first, lastX);
            const double z = random.Inclusive(first, lastZ);
            const auto cell = grid_.WorldToCell({x, 0, z});
            if (cell && CanHoldDerrick(*cell) && accepts(*cell)) {
                return cell;
            }
        }
        return std::nullopt;
    }
    bool CanHoldDerrick(CellCoordinate cell) const {
        const CellRectangle around = CellRectangle{cell.X, cell.Z, 1, 1}.GrownBy(DerrickFreeCells);
        return around.HasOnly([this](CellCoordinate near) { return reachable_.Has(near); }) &&
               IsFarFromBases(*grid_.CellToWorld(cell), DerrickBaseDistance) &&
               rules_.Buildings.CanPlaceStartingAt(0, DerrickId, cell);
    }
    /// World units by which one base is nearer to a derrick than another.
    double LeadAt(CellCoordinate cell) const {
        const WorldPosition middle = CellRectangle{cell.X, cell.Z, DerrickCells, DerrickCells}.Centre(grid_.GridSize());
        const auto distanceTo = [&](const BaseSite& site) { return GroundDistance(site.Position, middle); };
        const auto [nearest, farthest] = std::ranges::minmax(map_.BaseSites(), {}, distanceTo);
        return distanceTo(farthest) - distanceTo(nearest);
    }

    bool CanHoldControlPoint(CellCoordinate cell) const {
        const WorldPosition middle = *grid_.CellToWorld(cell);
        const auto isAtBridge = [&](const ObstacleGeometry& obstacle) {
            return obstacle.Kind == ObstacleKind::Bridge &&
                   std::fabs(middle.X - obstacle.CenterX) <= obstacle.SizeX / 2 + MapControlConfig::BridgeClearance &&
                   std::fabs(middle.Z - obstacle.CenterZ) <= obstacle.SizeZ / 2 + MapControlConfig::BridgeClearance;
        };
        return grid_.IsFootprintFree({cell.X, cell.Z, 1, 1}) && reachable_.Has(cell) &&
               IsFarFromBases(middle, MapControlConfig::MinBaseDistance) &&
               std::ranges::none_of(map_.Obstacles(), isAtBridge);
    }

    MatchRules& rules_;
    const OccupancyGrid& grid_;
    const MapBlueprint& map_;
    /// From the bases, over natural ground.
    CellMask reachable_;
};

}  // namespace

void PlaceObjectives(MatchRules& rules) {
    if (rules.Setup.Kind == MatchKind::Training) {
        return;
    }
    Placer placer(rules);
    if (rules.Setup.Options.NeutralDerricks) {
        placer.PlaceDerricks();
    }
    placer.PlaceControlPoints();
}

}  // namespace Ordovan::Rules
