/*
 * Keeps the state of the map's cells in parallel arrays: the ground, the occupant's id and a count
 * of vehicle blocks. The constructor paints the ground from the blueprint through RectangleRaster;
 * afterwards footprints, vehicle blocks and decks change the cells. Walkability is asked in
 * layers, from bounds to ground to occupant to vehicle blocks. A later change stamps the rows it
 * touches with the coming revision, and then revision_ is raised, at once or, for vehicle blocks,
 * in CommitVehicleBlocks.
 */
#include "Match/Ground/OccupancyGrid.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <string>
#include <utility>

#include "Base/Errors.h"
#include "Match/Map/MapControlConfig.h"

namespace Ordovan::Match {

namespace {

/// The cells whose inside the rectangle overlaps; nothing when it lies off the map.
CellRectangle Covered(const MapBlueprint& blueprint, double centerX, double centerZ, double halfX, double halfZ) {
    // Works on one axis. With cells of 4, a centre of 10 and a half of 5 span 5 to 15, which gives
    // low 1, high 3 and so 3 cells. An edge that lies on a cell border does not take in the next
    // cell: 4 to 8 is cell 1 alone.
    const auto span = [&](double center, double half, int count) {
        const double low = std::floor((center - half) / blueprint.GridSize());
        // Without the max, a rectangle of no size on a cell border would end before it starts: at
        // 8 with cells of 4, low is 2 but the right side is 1.
        const double high = std::max(low, std::ceil((center + half) / blueprint.GridSize()) - 1);
        const int first = ToIntSaturated(std::max(low, 0.0));
        // Off the map the difference turns negative and becomes a count of 0. The first cell may
        // then lie beyond the grid, but no cell is visited.
        return std::pair(first, std::max(0, ToIntSaturated(std::min(high, count - 1.0)) - first + 1));
    };
    const auto [firstX, width] = span(centerX, halfX, blueprint.GridWidth());
    const auto [firstZ, height] = span(centerZ, halfZ, blueprint.GridHeight());
    return {firstX, firstZ, width, height};
}

/// Draws rectangles of the world into cells, and refuses to do so without end.
class RectangleRaster {
public:
    explicit RectangleRaster(const MapBlueprint& blueprint) : blueprint_(blueprint) {}

    void BeginPass(const char* name) { pass_ = name; }

    /// Calls `paint` with each cell that the rectangle covers.
    template <typename Paint>
    void Draw(double centerX, double centerZ, double halfX, double halfZ, const Paint& paint) {
        const CellRectangle cells = Covered(blueprint_, centerX, centerZ, halfX, halfZ);
        // Multiplied in 64 bits, so that two large sides can't overflow. The sum runs on through
        // all passes, and it is checked before any cell of this rectangle is painted.
        drawn_ += std::int64_t{cells.Width} * cells.Height;
        if (drawn_ > MapLimits::MaxRasterWorkBudget) {
            throw InvalidOperationError(std::string("Raster cell budget exceeded during ") + pass_ + ".");
        }
        cells.ForEach(paint);
    }

private:
    const MapBlueprint& blueprint_;
    const char* pass_ = "";
    std::int64_t drawn_ = 0;
};

}  // namespace

OccupancyGrid::OccupancyGrid(std::shared_ptr<const MapBlueprint> blueprint) : blueprint_(std::move(blueprint)) {
    ground_.resize(CellCount());
    occupants_.resize(CellCount());
    vehicleBlocks_.resize(CellCount());
    rowRevisions_.assign(static_cast<std::size_t>(GridHeight()), revision_);
    DrawTerrain();
    // Has to follow DrawTerrain, whose bridge pass replaces whole cells and would wipe the crystal
    // flag.
    for (const ResourceFieldCell& cell : blueprint_->ResourceFields()) {
        ground_[IndexOf({cell.CellX, cell.CellZ})].Crystal = true;
    }
}

/// A later pass wins: a bridge leads across a river, and a base clears its bank.
void OccupancyGrid::DrawTerrain() {
    const auto flood = [this](CellCoordinate cell) { ground_[IndexOf(cell)].Water = true; };
    const auto drain = [this](CellCoordinate cell) { ground_[IndexOf(cell)].Water = false; };
    // Replaces the whole cell, so the river's Water goes too. The solid pass comes later, so an
    // obstacle on a bridge keeps its flag.
    const auto span = [this](CellCoordinate cell) { ground_[IndexOf(cell)] = {.Bridge = true}; };
    const auto harden = [this](CellCoordinate cell) { ground_[IndexOf(cell)].Solid = true; };

    RectangleRaster raster(*blueprint_);
    raster.BeginPass("river pass");
    for (const ObstacleGeometry& obstacle : blueprint_->Obstacles()) {
        if (obstacle.Kind == ObstacleKind::River && obstacle.BlocksNavigation) {
            raster.Draw(obstacle.CenterX, obstacle.CenterZ, obstacle.SizeX / 2, obstacle.SizeZ / 2, flood);
        }
    }
    raster.BeginPass("bridge pass");
    for (const ObstacleGeometry& obstacle : blueprint_->Obstacles()) {
        if (obstacle.Kind == ObstacleKind::Bridge) {
            raster.Draw(obstacle.CenterX, obstacle.CenterZ, obstacle.SizeX / 2, obstacle.SizeZ / 2, span);
        }
    }
    raster.BeginPass("solid obstacle pass");
    for (const ObstacleGeometry& obstacle : blueprint_->Obstacles()) {
        const bool isWaterOrDeck = obstacle.Kind == ObstacleKind::River || obstacle.Kind == ObstacleKind::Bridge;
        if (!isWaterOrDeck && obstacle.BlocksNavigation) {
            // Added to the half size, so it counts on both sides: a width of 6 with a padding of 1
            // covers 8.
            const double padding = obstacle.ClearancePadding;
            raster.Draw(obstacle.CenterX, obstacle.CenterZ, obstacle.SizeX / 2 + padding, obstacle.SizeZ / 2 + padding,
                        harden);
        }
    }
    raster.BeginPass("apron pass");
    for (const BaseSite& site : blueprint_->BaseSites()) {
        // Covered gives even a rectangle of no size one cell, so a site without an apron must be
        // skipped, or it would drain the cell at its centre.
        if (site.ApronSize != 0) {
            raster.Draw(site.Position.X, site.Position.Z, site.ApronSize / 2, site.ApronSize / 2, drain);
        }
    }
}

std::optional<CellCoordinate> OccupancyGrid::WorldToCell(const WorldPosition& place) const {
    // Written so that NaN fails too.
    if (!(place.X >= 0 && place.X < MapWidth() && place.Z >= 0 && place.Z < MapHeight())) {
        return std::nullopt;
    }
    // Neither coordinate is negative here, so cutting off the fraction rounds down: 9.9 with cells
    // of 4 gives 2.
    const CellCoordinate cell{static_cast<int>(place.X / GridSize()), static_cast<int>(place.Z / GridSize())};
    return IsInBounds(cell) ? std::optional(cell) : std::nullopt;
}

std::optional<WorldPosition> OccupancyGrid::CellToWorld(CellCoordinate cell) const {
    if (!IsInBounds(cell)) {
        return std::nullopt;
    }
    return WorldPosition{(cell.X + 0.5) * GridSize(), 0, (cell.Z + 0.5) * GridSize()};
}

CellRectangle OccupancyGrid::CellsUnder(const ObstacleGeometry& obstacle) const {
    // Leaves out the ClearancePadding, so this can be smaller than what the solid pass drew.
    return Covered(*blueprint_, obstacle.CenterX, obstacle.CenterZ, obstacle.SizeX / 2, obstacle.SizeZ / 2);
}

bool OccupancyGrid::IsInBounds(CellCoordinate cell) const {
    return cell.X >= 0 && cell.X < GridWidth() && cell.Z >= 0 && cell.Z < GridHeight();
}

bool OccupancyGrid::IsStaticWalkable(CellCoordinate cell) const {
    return IsInBounds(cell) && !ground_[IndexOf(cell)].IsBlocked();
}

bool OccupancyGrid::IsWaterBlocked(CellCoordinate cell) const {
    return IsInBounds(cell) && ground_[IndexOf(cell)].Water;
}

bool OccupancyGrid::IsBridge(CellCoordinate cell) const {
    return IsInBounds(cell) && ground_[IndexOf(cell)].Bridge;
}

bool OccupancyGrid::IsCrystalGround(CellCoordinate cell) const {
    return IsInBounds(cell) && ground_[IndexOf(cell)].Crystal;
}

bool OccupancyGrid::IsWalkable(CellCoordinate cell) const {
    // An occupant of 0 means that the cell is free, so no real occupant can have that id.
    return IsStaticWalkable(cell) && occupants_[IndexOf(cell)] == 0;
}

bool OccupancyGrid::IsWalkableFor(CellCoordinate cell, bool vehicle) const {
    return IsWalkable(cell) && !(vehicle && vehicleBlocks_[IndexOf(cell)] != 0);
}

bool OccupancyGrid::IsWalkableBeneathBuildings(CellCoordinate cell, bool vehicle) const {
    // Occupants below MapFootprintIdBase are looked through; those from it upwards still block,
    // and so do vehicle blocks for a vehicle.
    return IsStaticWalkable(cell) && occupants_[IndexOf(cell)] < MapControlConfig::MapFootprintIdBase &&
           !(vehicle && vehicleBlocks_[IndexOf(cell)] != 0);
}

std::optional<std::int64_t> OccupancyGrid::TryGetOccupant(CellCoordinate cell) const {
    if (!IsInBounds(cell) || occupants_[IndexOf(cell)] == 0) {
        return std::nullopt;
    }
    return occupants_[IndexOf(cell)];
}

bool OccupancyGrid::IsRectangleInBounds(const CellRectangle& cells) const {
    // Subtracts instead of adding X and Width, whose sum could overflow. An empty rectangle is
    // refused, though it would reach past nothing.
    return cells.X >= 0 && cells.Z >= 0 && cells.Width > 0 && cells.Height > 0 &&
           cells.Width <= GridWidth() - cells.X && cells.Height <= GridHeight() - cells.Z;
}

void OccupancyGrid::SetOccupant(const CellRectangle& cells, std::int64_t occupantId) {
    // Checks nothing itself: the callers make sure that the rectangle lies within the grid.
    cells.ForEach([&](CellCoordinate cell) { occupants_[IndexOf(cell)] = occupantId; });
    MarkRows(cells.Z, cells.Height);
    ++revision_;
}

void OccupancyGrid::MarkRows(int first, int count) {
    // Stamps the revision that is about to come, so revision_ must be raised afterwards: at 7 the
    // rows get 8, and then revision_ becomes 8.
    std::fill_n(rowRevisions_.begin() + first, count, revision_ + 1);
}

bool OccupancyGrid::IsFootprintFree(const CellRectangle& cells) const {
    // The bounds come first, because IndexOf is only meaningful for cells of the grid. A vehicle
    // block prevents building as well.
    return IsRectangleInBounds(cells) && cells.HasOnly([this](CellCoordinate each) {
        const std::size_t cell = IndexOf(each);
        return ground_[cell].IsBuildingGround() && occupants_[cell] == 0 && vehicleBlocks_[cell] == 0;
    });
}

bool OccupancyGrid::TryReserveFootprint(const CellRectangle& cells, std::int64_t occupantId) {
    // Everything is checked before anything is written, so a refusal leaves the grid and its
    // revision as they were.
    if (!IsFootprintFree(cells)) {
        return false;
    }
    SetOccupant(cells, occupantId);
    return true;
}

bool OccupancyGrid::TryReleaseFootprint(const CellRectangle& cells, std::int64_t occupantId) {
    const auto isHeld = [&](CellCoordinate cell) { return occupants_[IndexOf(cell)] == occupantId; };
    // One cell with another id is enough to release nothing. A second release of the same
    // footprint fails too, since its cells then hold 0.
    if (!IsRectangleInBounds(cells) || !cells.HasOnly(isHeld)) {
        return false;
    }
    SetOccupant(cells, 0);
    return true;
}

bool OccupancyGrid::StageVehicleBlock(CellCoordinate cell, bool blocked) {
    if (!IsInBounds(cell)) {
        return false;
    }
    std::uint8_t& blocks = vehicleBlocks_[IndexOf(cell)];
    // Blocks are counted, since several may lie on one cell: after two are added, vehicles can
    // pass only when both are gone. At 255 and at 0 the change is refused, as the count would wrap
    // around.
    if (blocks == (blocked ? std::numeric_limits<std::uint8_t>::max() : 0)) {
        return false;
    }
    blocks = static_cast<std::uint8_t>(blocked ? blocks + 1 : blocks - 1);
    vehicleBlocksStaged_ = true;
    MarkRows(cell.Z, 1);
    return true;
}

void OccupancyGrid::CommitVehicleBlocks() {
    // However many blocks were staged, the revision rises once; with none staged it stays.
    if (std::exchange(vehicleBlocksStaged_, false)) {
        ++revision_;
    }
}

void OccupancyGrid::SetDeckOpen(const CellRectangle& deck, bool isOpen) {
    // Only Water changes, so a closed deck still answers to IsBridge. The deck must lie within the
    // grid, and the revision rises even when it already was in this state.
    deck.ForEach([&](CellCoordinate cell) { ground_[IndexOf(cell)].Water = !isOpen; });
    MarkRows(deck.Z, deck.Height);
    ++revision_;
}

}  // namespace Ordovan::Match
