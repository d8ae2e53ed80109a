#pragma once

// An enumeration says right below itself which value is the last. Whoever adds one changes that line, and nothing else
// needs to know. One that doesn't begin at 0 has a FirstOf, too.
//
//     enum class CrateKind : std::int32_t { Credits, Repair };
//     constexpr CrateKind LastOf(CrateKind) {
//         return CrateKind::Repair;
//     }
//
//     constexpr EnumTable<CrateKind, std::string_view> Signs{{"$", "+"}};
//     for (const CrateKind kind : AllOf<CrateKind>()) Show(Signs[kind]);

#include <algorithm>
#include <array>
#include <cstddef>
#include <optional>

namespace Ordovan {

template <typename Enum>
consteval Enum FirstValue() {
    if constexpr (requires { FirstOf(Enum{}); }) {
        return FirstOf(Enum{});
    } else {
        return Enum{};
    }
}
template <typename Enum>
consteval Enum LastValue() {
    return LastOf(Enum{});
}

/// For a value that comes from outside.
template <typename Enum>
constexpr bool IsDefined(Enum value) {
    return value >= FirstValue<Enum>() && value <= LastValue<Enum>();
}

/// Places in an array that is indexed by the values.
template <typename Enum>
inline constexpr std::size_t CountOf = static_cast<std::size_t>(LastValue<Enum>()) + 1;

template <typename Enum>
constexpr auto AllOf() {
    constexpr auto first = static_cast<std::size_t>(FirstValue<Enum>());
    std::array<Enum, CountOf<Enum> - first> values{};
    for (std::size_t i = 0; i < values.size(); ++i) {
        values[i] = static_cast<Enum>(first + i);
    }
    return values;
}

/// A row for each value, in their order. With one missing, it doesn't compile.
template <typename Enum, typename Row>
class EnumTable {
public:
    template <std::size_t Count>
    constexpr EnumTable(const Row (&rows)[Count]) : rows_(std::to_array(rows)) {
        static_assert(Count == CountOf<Enum>, "each value has one row");
    }

    constexpr const Row& operator[](Enum value) const { return rows_.at(static_cast<std::size_t>(value)); }
    /// The value that has this row.
    constexpr std::optional<Enum> Find(const Row& row) const {
        const auto found = std::ranges::find(rows_, row);
        return found == rows_.end() ? std::nullopt : std::optional(static_cast<Enum>(found - rows_.begin()));
    }

private:
    std::array<Row, CountOf<Enum>> rows_;
};

}  // namespace Ordovan
