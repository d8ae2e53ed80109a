#pragma once

// Makes a battlefield for two out of a biome and a seed: bases, river and bridges, rocks, crystal, lakes, ruins and
// hills. The same biome and seed give the same map on every machine.

#include <cstdint>
#include <string_view>

#include "Base/RandomStream.h"
#include "Match/Map/MapBlueprint.h"

namespace Ordovan::Rules::MapGenerator {

using namespace Match;

/// The seed for a number that a person typed. Small numbers differ in few bits: taken as seeds, they would put all
/// bases in the same places.
std::uint32_t SeedFromNumber(std::uint32_t number);

/// Throws when the biome is unknown, the seed is 0 or, very seldom, the crystal finds no room: see OnNewMap.
MapBlueprint Generate(std::string_view biome, std::uint32_t seed);

/// Goes on drawing from a stream that has been used before.
MapBlueprint Generate(std::string_view biome, RandomStream& stream);

}  // namespace Ordovan::Rules::MapGenerator
