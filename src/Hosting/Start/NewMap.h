#pragma once

#include <cstdint>
#include <exception>
#include <memory>
#include <string>
#include <string_view>

#include "Base/Errors.h"
#include "Base/Log.h"
#include "Definitions/ContentRevision.h"
#include "Rules/Maps/MapGenerator.h"

namespace Ordovan::Hosting {

/// Makes a match on a new map. A number whose map has no room for all bases gives way to the next, three times, which
/// is logged. Throws InvalidOperationError when that is to no avail.
///
///     auto host = OnNewMap("temperate", 7, [&](std::shared_ptr<const Match::MapBlueprint> map) {
///         return std::make_unique<MultiplayerMatchHost>(std::move(map), roster);
///     });
template <typename Make>
auto OnNewMap(std::string_view biome, std::uint32_t number, Make&& make) {
    constexpr std::uint32_t MaxAttempts = 4;
    // No other map helps against an impossible table.
    ContentRevision();
    for (std::uint32_t attempt = 0; attempt < MaxAttempts; ++attempt) {
        try {
            return make(std::make_shared<const Match::MapBlueprint>(
                Rules::MapGenerator::Generate(biome, Rules::MapGenerator::SeedFromNumber(number + attempt))));
        } catch (const std::exception& error) {
            Log::Warning("OV Match", "Match start refused (" + std::string(biome) + "): " + error.what());
        }
    }
    throw InvalidOperationError("No battlefield could be made for this match.");
}

}  // namespace Ordovan::Hosting
