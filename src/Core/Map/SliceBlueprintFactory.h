#pragma once

#include <cstdint>

#include "Core/Map/MapBlueprint.h"

namespace Ordovan::Core::SliceBlueprintFactory {

/// A small temperate battlefield of always the same plan, for tests and measurements: two bases on a diagonal, mirrored
/// rocks, crystal beside each base and in the middle. The seed varies the rocks and the edges of the crystal. It stays
/// as it is when MapGenerator learns something new. Throws ArgumentRangeError for a negative seed.
MapBlueprint CreateTemperate(std::int32_t seed);

}  // namespace Ordovan::Core::SliceBlueprintFactory
