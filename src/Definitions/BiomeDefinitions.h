#pragma once

// The landscapes in which maps are made.

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "Base/Name.h"

namespace Ordovan {

struct Rgb24 {
    std::uint8_t R = 0;
    std::uint8_t G = 0;
    std::uint8_t B = 0;

    constexpr Rgb24() = default;
    /// Rgb24(0x446E3A), as colours are written everywhere.
    explicit constexpr Rgb24(std::uint32_t code)
        : R(static_cast<std::uint8_t>(code >> 16)),
          G(static_cast<std::uint8_t>(code >> 8)),
          B(static_cast<std::uint8_t>(code)) {}

    bool operator==(const Rgb24&) const = default;
};

struct BiomeDefinition {
    Name Id{};
    Rgb24 GroundColor{};
    Rgb24 CliffColor{};
    /// None where there is no water.
    std::optional<Rgb24> WaterColor{};
    /// A river with bridges crosses the map.
    bool HasRiver = false;

    bool operator==(const BiomeDefinition&) const = default;
};

namespace BiomeDefinitions {

/// Side of the clear ground around each base, in world units.
inline constexpr double BaseApronSize = 36;

const BiomeDefinition* TryGet(std::string_view id);
const BiomeDefinition& Get(std::string_view id);
/// In the order in which players are offered them.
const std::vector<BiomeDefinition>& All();

}  // namespace BiomeDefinitions

}  // namespace Ordovan
