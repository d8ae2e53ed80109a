/*
 * Keeps the landscapes in a small list that is built at the first call and never freed, so
 * pointers and references to its rows stay valid. TryGet searches that list from the front, and
 * Get turns its null result into an exception.
 */
#include "Definitions/BiomeDefinitions.h"

#include <string>

#include "Base/Errors.h"

namespace Ordovan::BiomeDefinitions {

const std::vector<BiomeDefinition>& All() {
    // Desert leaves out WaterColor, so its optional stays empty. A code splits into bytes:
    // 0x446E3A gives R 0x44, G 0x6E and B 0x3A.
    static const auto& rows = *new std::vector<BiomeDefinition>{
        {.Id = "temperate",
         .GroundColor = Rgb24(0x446E3A),
         .CliffColor = Rgb24(0x5C5F62),
         .WaterColor = Rgb24(0x2A6080)},
        {.Id = "desert", .GroundColor = Rgb24(0xD0AC7A), .CliffColor = Rgb24(0xAF6644)},
        {.Id = "arctic", .GroundColor = Rgb24(0xEBF0F8), .CliffColor = Rgb24(0x78808A), .WaterColor = Rgb24(0x3C6E91)},
        {.Id = "river",
         .GroundColor = Rgb24(0x3E6936),
         .CliffColor = Rgb24(0x585C60),
         .WaterColor = Rgb24(0x265C7E),
         .HasRiver = true},
        {.Id = "wasteland",
         .GroundColor = Rgb24(0x2C2C30),
         .CliffColor = Rgb24(0x232326),
         .WaterColor = Rgb24(0x1E7832)},
    };
    return rows;
}

const BiomeDefinition* TryGet(std::string_view id) {
    for (const BiomeDefinition& biome : All()) {
        if (biome.Id == id) {
            return &biome;
        }
    }
    return nullptr;
}

const BiomeDefinition& Get(std::string_view id) {
    if (const BiomeDefinition* biome = TryGet(id)) {
        return *biome;
    }
    throw KeyNotFoundError("unknown biome id: " + std::string(id));
}

}  // namespace Ordovan::BiomeDefinitions
