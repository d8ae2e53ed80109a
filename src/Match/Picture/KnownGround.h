#pragma once

#include <map>
#include <memory>

#include "Match/Ground/OccupancyGrid.h"
#include "Match/Picture/PlayerPicture.h"

namespace Ordovan::Match {

/// The map with everything on it that the player knows of.
///
///     KnownGround ground(match.Map());
///     ground.Draw(*match.Picture());
///     if (ground.Grid().IsWalkable({x, z})) ...
class KnownGround {
public:
    explicit KnownGround(std::shared_ptr<const MapBlueprint> map) : terrain_(std::move(map)), grid_(terrain_) {}

    /// Cheap for the same picture.
    void Draw(const PlayerPicture& picture);

    const OccupancyGrid& Grid() const { return grid_; }
    /// Of a building; none for what else occupies a cell.
    std::optional<CellRectangle> FootprintOf(std::int64_t occupant) const;

private:
    void Build(const CellRectangle& footprint, std::int64_t building);

    OccupancyGrid terrain_;
    OccupancyGrid grid_;
    std::map<std::int64_t, CellRectangle> buildings_;
    /// What is drawn.
    std::shared_ptr<const ViewProjection> view_;
    SharedList<BuildingSnapshot> own_;
};

}  // namespace Ordovan::Match
