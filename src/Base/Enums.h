#pragma once

// An enumeration whose values count up from 0 says right below which one is the last. Whoever adds a value changes
// that line, and nothing else needs to know.
//
//     enum class CrateKind : std::int32_t { Credits, Repair };
//     constexpr CrateKind LastOf(CrateKind) {
//         return CrateKind::Repair;
//     }
//
//     for (const CrateKind kind : AllOf<CrateKind>()) { ... }

#include <array>
#include <cstddef>

namespace Ordovan {

template <typename Enum>
inline constexpr std::size_t CountOf = static_cast<std::size_t>(LastOf(Enum{})) + 1;

template <typename Enum>
constexpr std::array<Enum, CountOf<Enum>> AllOf() {
    std::array<Enum, CountOf<Enum>> values{};
    for (std::size_t i = 0; i < values.size(); ++i) {
        values[i] = static_cast<Enum>(i);
    }
    return values;
}

}  // namespace Ordovan
