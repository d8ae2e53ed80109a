#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "Base/Enums.h"

namespace Ordovan {

enum class Faction : std::uint8_t { Vanguard, Syndicate };
constexpr Faction LastOf(Faction) {
    return Faction::Syndicate;
}

/// The faction's name in online messages. Read it back with TryParseFaction, which takes nothing else.
constexpr std::string_view ToWire(Faction faction) {
    return faction == Faction::Syndicate ? "syndicate" : "vanguard";
}

constexpr std::optional<Faction> TryParseFaction(std::string_view text) {
    for (const Faction faction : AllOf<Faction>()) {
        if (text == ToWire(faction)) {
            return faction;
        }
    }
    return std::nullopt;
}

}  // namespace Ordovan
