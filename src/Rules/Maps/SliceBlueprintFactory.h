#pragma once

#include <cstdint>

#include "Match/Map/MapBlueprint.h"

namespace Ordovan::Rules::SliceBlueprintFactory {

using namespace Match;

/// A small temperate battlefield of always the same plan, for tests and measurements: two bases on a diagonal, mirrored
/// rocks, crystal beside each base and in the middle. The seed varies the rocks and the edges of the crystal. It stays
/// as it is when MapGenerator learns something new. Throws ArgumentRangeError for a negative seed.
MapBlueprint CreateTemperate(std::int32_t seed);

}  // namespace Ordovan::Rules::SliceBlueprintFactory
