#include "Rules/Objectives.h"

#include <algorithm>
#include <cmath>

#include "Base/RandomStream.h"
#include "Match/Ground/ReachableCells.h"
#include "Match/Map/MapControlConfig.h"
#include "Rules/Maps/NoRoomError.h"
#include "Rules/MatchRules.h"

namespace Ordovan::Rules {

namespace {

constexpr std::string_view DerrickId = "OilDerrick";
constexpr int WantedDerricks = 3;
constexpr int DerrickTries = 80;
constexpr double DerrickEdgeMargin = 90;
constexpr double DerrickBaseDistance = 160;
/// On every side of the cell that it is put on.
constexpr int DerrickFreeCells = 2;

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
            const auto cell = FindDerrickCell(random);
            placed += cell && rules_.Buildings.TryCreateStartingBuilding(0, DerrickId, *cell) ? 1 : 0;
        }
        if (kind == MatchKind::Sandbox && placed != WantedDerricks) {
            throw NoRoomError("Neutral practice layout rejected.");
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

    std::optional<CellCoordinate> FindDerrickCell(RandomStream& random) const {
        const int lastX = static_cast<int>(std::floor(map_.MapWidth() - DerrickEdgeMargin));
        const int lastZ = static_cast<int>(std::floor(map_.MapHeight() - DerrickEdgeMargin));
        const int first = static_cast<int>(DerrickEdgeMargin);
        for (int i = 0; i < DerrickTries && std::min(lastX, lastZ) >= first; ++i) {
            const double x = random.Inclusive(first, lastX);
            const double z = random.Inclusive(first, lastZ);
            const auto cell = grid_.WorldToCell({x, 0, z});
            if (cell && HasRoomForDerrick(*cell) && IsFarFromBases({x, 0, z}, DerrickBaseDistance)) {
                return cell;
            }
        }
        return std::nullopt;
    }
    bool HasRoomForDerrick(CellCoordinate cell) const {
        const CellRectangle around = CellRectangle{cell.X, cell.Z, 1, 1}.GrownBy(DerrickFreeCells);
        return around.HasOnly([this](CellCoordinate near) { return reachable_.Has(near); }) && grid_.IsWalkable(cell);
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
