#include "Base/RandomStream.h"

#include "Base/Errors.h"
#include "Base/Text.h"

namespace Ordovan {

RandomStream::RandomStream(std::uint32_t seed) : seed_(seed), state_(seed) {
    if (seed == 0) {
        throw ArgumentError("Seed must be non-zero for xorshift32-v1.", "seed");
    }
}

std::uint32_t RandomStream::Next() {
    state_ ^= state_ << 13;
    state_ ^= state_ >> 17;
    state_ ^= state_ << 5;
    ++draws_;
    return state_;
}

double RandomStream::Fraction() {
    return (static_cast<double>(Next()) - 1.0) / 4294967295.0;
}

int RandomStream::Inclusive(int low, int high) {
    if (high < low) {
        throw ArgumentError(FormatText("Invalid range: lo ({0}) > hi ({1})", {ToText(low), ToText(high)}));
    }
    // One less than the raw numbers there are: 0 is never drawn.
    constexpr std::int64_t domain = 4294967295;
    const std::int64_t span = std::int64_t{high} - low + 1;
    if (span > domain) {
        throw ArgumentRangeError("Range exceeds the raw sampling domain.", "hi");
    }
    // What lies above the largest multiple of the span would favour the low numbers.
    const std::int64_t limit = domain - domain % span;
    constexpr int mostDraws = 1024;
    for (int draw = 0; draw < mostDraws; ++draw) {
        const std::int64_t value = std::int64_t{Next()} - 1;
        if (value < limit) {
            return static_cast<int>(low + value % span);
        }
    }
    throw InvalidOperationError(
        FormatText("Exceeded rejection limit of {0} candidates without finding valid sample.", {ToText(mostDraws)}));
}

}  // namespace Ordovan
