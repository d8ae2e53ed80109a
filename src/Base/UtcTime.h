#pragma once

// Moments as servers write them: "2026-12-25T14:05:09Z". Inside they are whole seconds since 1970.

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Ordovan {

/// By the device's own clock, which may be wrong.
std::int64_t UtcNow();

std::string WriteUtcTime(std::int64_t seconds);
/// Fractions of a second are passed over; an offset other than zero is refused.
std::optional<std::int64_t> ReadUtcTime(std::string_view text);

}  // namespace Ordovan
