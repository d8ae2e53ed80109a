#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace Ordovan {

enum class Faction : std::uint8_t { Vanguard, Syndicate };

constexpr bool IsDefined(Faction faction) {
    return faction == Faction::Vanguard || faction == Faction::Syndicate;
}

constexpr Faction Opposite(Faction faction) {
    return faction == Faction::Syndicate ? Faction::Vanguard : Faction::Syndicate;
}

/// The faction's name in online messages. Read it back with TryParseFaction, which takes nothing else.
constexpr std::string_view ToWire(Faction faction) {
    return faction == Faction::Syndicate ? "syndicate" : "vanguard";
}

constexpr std::optional<Faction> TryParseFaction(std::string_view text) {
    for (const Faction faction : {Faction::Vanguard, Faction::Syndicate}) {
        if (text == ToWire(faction)) {
            return faction;
        }
    }
    return std::nullopt;
}

}  // namespace Ordovan
