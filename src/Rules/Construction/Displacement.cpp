#include "Rules/Construction/Displacement.h"

#include <algorithm>

#include "Definitions/UnitDefinitions.h"
#include "Match/Map/FindAround.h"

namespace Ordovan::Rules {
namespace {

/// World units between a displaced unit and every other.
constexpr double UnitSpacing = 6;
/// Cells beyond the footprint's own size that a unit may be sent.
constexpr int Reach = 8;

bool IsGroundUnit(const EntityState& entity) {
    if (entity.Key.Kind != EntityKind::Unit) {
        return false;
    }
    const UnitDefinition* unit = UnitDefinitions::TryGet(entity.DefinitionId);
    return !unit || !unit->IsAir;
}

/// The cells around a footprint, and which of them can be reached from one another.
class Surroundings {
public:
    Surroundings(const OccupancyGrid& grid, const CellRectangle& footprint)
        : grid_(grid), footprint_(footprint), rings_(std::max(footprint.Width, footprint.Height) + Reach) {
        const int left = std::max(0, footprint.X - rings_);
        const int top = std::max(0, footprint.Z - rings_);
        window_ = {left, top, std::min(grid.GridWidth(), footprint.X + footprint.Width + rings_) - left,
                   std::min(grid.GridHeight(), footprint.Z + footprint.Height + rings_) - top};
        areas_.resize(static_cast<std::size_t>(window_.Width) * static_cast<std::size_t>(window_.Height));
    }

    /// The middle of the nearest free cell that can be reached from `start`, ring by ring.
    template <typename Test>
    std::optional<WorldPosition> FindPlace(CellCoordinate start, Test&& hasRoom) {
        const int area = AreaOf(start);
        const auto cell = FindAround(start, 1, rings_, [&](CellCoordinate near) {
            return window_.Contains(near) && At(near) == area && !footprint_.Contains(near) &&
                   hasRoom(*grid_.CellToWorld(near));
        });
        return cell ? grid_.CellToWorld(*cell) : std::nullopt;
    }

    /// Whether something there could be in a unit's way.
    bool IsNear(const WorldPosition& position) const {
        const auto isWithin = [this](double value, int first, int count) {
            return value > first * grid_.GridSize() - UnitSpacing &&
                   value < (first + count) * grid_.GridSize() + UnitSpacing;
        };
        return isWithin(position.X, window_.X, window_.Width) && isWithin(position.Z, window_.Z, window_.Height);
    }

private:
    int& At(CellCoordinate cell) {
        return areas_[static_cast<std::size_t>((cell.Z - window_.Z) * window_.Width + cell.X - window_.X)];
    }

    /// The number of the connected area that `start` lies in; units that stand together share it.
    int AreaOf(CellCoordinate start) {
        if (At(start) != 0) {
            return At(start);
        }
        const int area = ++lastArea_;
        At(start) = area;
        std::vector<CellCoordinate> open{start};
        while (!open.empty()) {
            const CellCoordinate cell = open.back();
            open.pop_back();
            for (const CellCoordinate next : {CellCoordinate{cell.X + 1, cell.Z}, CellCoordinate{cell.X - 1, cell.Z},
                                              CellCoordinate{cell.X, cell.Z + 1}, CellCoordinate{cell.X, cell.Z - 1}}) {
                if (window_.Contains(next) && At(next) == 0 && grid_.IsWalkable(next)) {
                    At(next) = area;
                    open.push_back(next);
                }
            }
        }
        return area;
    }

    const OccupancyGrid& grid_;
    CellRectangle footprint_;
    int rings_;
    CellRectangle window_;
    /// One number for each cell of the window; 0 where nobody has looked yet.
    std::vector<int> areas_;
    int lastArea_ = 0;
};

}  // namespace

std::optional<std::vector<Displacement>> PlanDisplacement(const MatchState& state, const OccupancyGrid& grid,
                                                          const CellRectangle& footprint) {
    const auto entities = state.SnapshotEntities();
    const auto cellOnFootprint = [&](const EntityState& entity) {
        const auto cell = grid.WorldToCell(entity.Position);
        return cell && footprint.Contains(*cell) ? cell : std::nullopt;
    };

    std::vector<Displacement> plans;
    for (const EntityState& entity : *entities) {
        if (entity.Key.Kind == EntityKind::Unit && cellOnFootprint(entity) && IsGroundUnit(entity)) {
            plans.push_back({entity, {}});
        }
    }
    if (plans.empty()) {
        return plans;
    }

    Surroundings surroundings(grid, footprint);
    std::vector<WorldPosition> taken;
    for (const EntityState& entity : *entities) {
        if (surroundings.IsNear(entity.Position) && IsGroundUnit(entity) && !cellOnFootprint(entity)) {
            taken.push_back(entity.Position);
        }
    }
    const auto hasRoom = [&taken](const WorldPosition& place) {
        return std::ranges::none_of(taken, [&](const WorldPosition& other) {
            const double x = other.X - place.X;
            const double z = other.Z - place.Z;
            return x * x + z * z < UnitSpacing * UnitSpacing - 1e-6;
        });
    };

    for (Displacement& plan : plans) {
        const auto place = surroundings.FindPlace(*cellOnFootprint(plan.Unit), hasRoom);
        if (!place) {
            return std::nullopt;
        }
        taken.push_back(*place);
        plan.Destination = {place->X, plan.Unit.Position.Y, place->Z};
    }
    return plans;
}

}  // namespace Ordovan::Rules
