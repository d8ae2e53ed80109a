#pragma once

#include <memory>

#include "Core/Economy/Construction/PlacementChecks.h"
#include "Core/View/PlayerPicture.h"

namespace Ordovan::Core {

/// Whether the player may build somewhere, as far as they can know. The match goes by the same checks and has the last
/// word: what hides in the fog, or can't make room, only it knows.
///
///     PlacementPreview preview(match.Map());
///     if (preview.Check(*match.Picture(), "Barracks", cell) == SafeRefusal::None) ...
class PlacementPreview {
public:
    explicit PlacementPreview(std::shared_ptr<const MapBlueprint> map) : terrain_(std::move(map)), ground_(terrain_) {}

    /// Cheap for the same picture, however many cells are asked about.
    SafeRefusal Check(const PlayerPicture& picture, std::string_view buildingType, CellCoordinate cell);

private:
    /// Puts on the ground what the player knows of.
    void Draw(const PlayerPicture& picture);

    OccupancyGrid terrain_;
    OccupancyGrid ground_;
    /// What is drawn.
    std::shared_ptr<const ViewProjection> view_;
    SharedList<BuildingSnapshot> own_;
};

}  // namespace Ordovan::Core
