#pragma once

#include <memory>

#include "Match/Economy/PlacementChecks.h"
#include "Match/Picture/KnownGround.h"

namespace Ordovan::Match {

/// Whether the player may build somewhere, as far as they can know. The match goes by the same checks and has the last
/// word: what hides in the fog, or can't make room, only it knows.
///
///     PlacementPreview preview(match.Map());
///     if (preview.Check(*match.Picture(), "Barracks", cell) == SafeRefusal::None) ...
class PlacementPreview {
public:
    explicit PlacementPreview(std::shared_ptr<const MapBlueprint> map) : ground_(std::move(map)) {}

    /// Cheap for the same picture, however many cells are asked about.
    SafeRefusal Check(const PlayerPicture& picture, std::string_view buildingType, CellCoordinate cell);

private:
    KnownGround ground_;
};

}  // namespace Ordovan::Match
