#pragma once

#include <cstdint>
#include <exception>
#include <memory>
#include <string>
#include <string_view>

#include "Base/Log.h"
#include "Rules/Maps/MapGenerator.h"

namespace Ordovan::Hosting {

/// Makes a match on a new map. A number that leads to an error gives way to the next, three times, which is logged.
/// Throws the last error when that is to no avail.
///
///     auto host = OnNewMap("temperate", 7, [&](std::shared_ptr<const Match::MapBlueprint> map) {
///         return std::make_unique<MultiplayerMatchHost>(std::move(map), roster);
///     });
template <typename Make>
auto OnNewMap(std::string_view biome, std::uint32_t number, Make&& make) {
    constexpr std::uint32_t MaxAttempts = 4;
    for (std::uint32_t attempt = 1;; ++attempt, ++number) {
        try {
            return make(std::make_shared<const Match::MapBlueprint>(
                Rules::MapGenerator::Generate(biome, Rules::MapGenerator::SeedFromNumber(number))));
        } catch (const std::exception& error) {
            if (attempt == MaxAttempts) {
                throw;
            }
            Log::Warning("OV Match", "Match start refused (" + std::string(biome) + "): " + error.what());
        }
    }
}

}  // namespace Ordovan::Hosting
