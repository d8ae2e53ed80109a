#pragma once

#include <vector>

#include "Match/Map/MapBlueprint.h"

namespace Ordovan::Match {

/// The cells of a map whose crystal is blue: worth twice as much, but explosive. Two small fields, as far from all
/// bases as they can be. By Z, then X.
std::vector<CellCoordinate> SelectBlueCrystal(const MapBlueprint& blueprint);

}  // namespace Ordovan::Match
