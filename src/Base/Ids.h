#pragma once

// Fresh ids of 128 bits, written as 32 lowercase hexadecimal digits. They prove who somebody is, so they come from
// the system's secure random source; a caller may put in a source of its own to repeat a whole match exactly.

#include <compare>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace Ordovan {

/// 128 bits; the order is that of the text form. The default value means "none".
struct Uid {
    std::uint64_t High = 0;
    std::uint64_t Low = 0;

    bool IsNone() const { return High == 0 && Low == 0; }
    std::string ToString() const;
    /// Exactly 32 digits, lowercase.
    static std::optional<Uid> Parse(std::string_view text);

    auto operator<=>(const Uid&) const = default;
};

using IdSource = std::function<Uid()>;

/// A new id from the system's secure random source; never the empty one.
Uid FreshUid();

/// The same ids for the same seed: for repeatable matches and tests only.
IdSource SeededIds(std::uint32_t seed);

}  // namespace Ordovan

template <>
struct std::hash<Ordovan::Uid> {
    std::size_t operator()(const Ordovan::Uid& uid) const noexcept {
        return uid.High ^ (uid.Low * 0x9E3779B97F4A7C15u);
    }
};
