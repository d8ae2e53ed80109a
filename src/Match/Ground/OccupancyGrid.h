#pragma once

// Which cells of one match are blocked by terrain, hold a building, carry crystal or stop vehicles. Every change
// raises the revision, and each row keeps its latest one: so path finding looks again only at what has changed.

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "Match/Ground/CellRectangle.h"
#include "Match/Map/MapBlueprint.h"

namespace Ordovan::Match {

class OccupancyGrid {
public:
    /// Throws InvalidOperationError when the obstacles cover too many cells.
    explicit OccupancyGrid(std::shared_ptr<const MapBlueprint> blueprint);

    std::int64_t Revision() const { return revision_; }
    /// The revision at which a cell of this row was last changed.
    std::int64_t RevisionOfRow(int row) const { return rowRevisions_[static_cast<std::size_t>(row)]; }
    const MapBlueprint& Blueprint() const { return *blueprint_; }
    double MapWidth() const { return blueprint_->MapWidth(); }
    double MapHeight() const { return blueprint_->MapHeight(); }
    double GridSize() const { return blueprint_->GridSize(); }
    int GridWidth() const { return blueprint_->GridWidth(); }
    int GridHeight() const { return blueprint_->GridHeight(); }
    /// The place of a cell in lists with one item for each cell. The cell must be on the map.
    std::size_t IndexOf(CellCoordinate cell) const {
        return static_cast<std::size_t>(cell.Z) * static_cast<std::size_t>(GridWidth()) +
               static_cast<std::size_t>(cell.X);
    }
    std::size_t CellCount() const {
        return static_cast<std::size_t>(GridWidth()) * static_cast<std::size_t>(GridHeight());
    }

    /// The cell around a place; none off the map, to which the far edges belong.
    std::optional<CellCoordinate> WorldToCell(const WorldPosition& place) const;
    /// The cell's centre on the ground; none outside the grid.
    std::optional<WorldPosition> CellToWorld(CellCoordinate cell) const;
    bool IsInBounds(CellCoordinate cell) const;
    /// The cells that an obstacle covers in part or in full.
    CellRectangle CellsUnder(const ObstacleGeometry& obstacle) const;

    /// Terrain alone.
    bool IsStaticWalkable(CellCoordinate cell) const;
    bool IsWaterBlocked(CellCoordinate cell) const;
    bool IsBridge(CellCoordinate cell) const;
    /// The map had crystal there from the start. Nobody can ever build there.
    bool IsCrystalGround(CellCoordinate cell) const;
    /// Terrain and buildings.
    bool IsWalkable(CellCoordinate cell) const;
    /// Terrain, buildings and, for a ground vehicle, wrecks and the like.
    bool IsWalkableFor(CellCoordinate cell, bool vehicle) const;
    /// The same, once whatever units can shoot down is gone: all buildings but those that belong to the map.
    bool IsWalkableBeneathBuildings(CellCoordinate cell, bool vehicle) const;
    std::optional<std::int64_t> TryGetOccupant(CellCoordinate cell) const;

    /// Whether something could be put down there: on the map, neither on crystal nor on a bridge, nothing in the way.
    bool IsFootprintFree(const CellRectangle& cells) const;
    /// Gives every cell of the rectangle to `occupantId`, or none of them.
    bool TryReserveFootprint(const CellRectangle& cells, std::int64_t occupantId);
    bool TryReleaseFootprint(const CellRectangle& cells, std::int64_t occupantId);

    /// Adds or removes one vehicle block. Seen by queries at once; stage all of one change, then commit once.
    bool StageVehicleBlock(CellCoordinate cell, bool blocked);
    void CommitVehicleBlocks();

    /// A bridge falls or is rebuilt: its deck is water while it is closed.
    void SetDeckOpen(const CellRectangle& deck, bool isOpen);

private:
    /// What the ground of one cell is made of. Rock and water block it; crystal and bridges only keep buildings away.
    struct Ground {
        bool Solid = false;
        bool Water = false;
        bool Crystal = false;
        bool Bridge = false;

        bool IsBlocked() const { return Solid || Water; }
        bool IsBuildingGround() const { return !IsBlocked() && !Crystal && !Bridge; }
    };

    void DrawTerrain();
    bool IsRectangleInBounds(const CellRectangle& cells) const;
    void SetOccupant(const CellRectangle& cells, std::int64_t occupantId);
    /// These rows belong to the next revision.
    void MarkRows(int first, int count);

    std::shared_ptr<const MapBlueprint> blueprint_;
    std::int64_t revision_ = 1;
    std::vector<std::int64_t> rowRevisions_;
    std::vector<Ground> ground_;
    /// For each cell, the id of what stands there; 0 when it is free.
    std::vector<std::int64_t> occupants_;
    /// For each cell, how many things stop vehicles there.
    std::vector<std::uint8_t> vehicleBlocks_;
    bool vehicleBlocksStaged_ = false;
};

}  // namespace Ordovan::Match
