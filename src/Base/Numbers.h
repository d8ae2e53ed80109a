#pragma once

// One helper for each way in which the rules round, compare and narrow numbers.

#include <cmath>
#include <cstdint>
#include <limits>

namespace Ordovan {

/// The largest integer that a double holds exactly; ids, revisions and counters stop here.
inline constexpr std::int64_t MaxExactInteger = 9007199254740991;

/// Adds one, but never beyond what a double holds exactly.
constexpr std::int64_t NextCounter(std::int64_t counter) {
    return counter < MaxExactInteger ? counter + 1 : MaxExactInteger;
}

/// 2.5 becomes 2, 3.5 becomes 4.
inline double RoundHalfToEven(double value) {
    return std::nearbyint(value);
}

/// 2.5 becomes 3, -2.5 becomes -3.
inline double RoundHalfAwayFromZero(double value) {
    return std::round(value);
}

/// Unlike std::max, answers NaN when either side is NaN.
inline double Max(double a, double b) {
    if (std::isnan(a) || std::isnan(b)) {
        return std::numeric_limits<double>::quiet_NaN();
    }
    return a < b ? b : a;
}

/// Unlike std::min, answers NaN when either side is NaN.
inline double Min(double a, double b) {
    if (std::isnan(a) || std::isnan(b)) {
        return std::numeric_limits<double>::quiet_NaN();
    }
    return b < a ? b : a;
}

/// Keeps NaN; the lower bound wins when the bounds cross.
inline double Clamp(double value, double low, double high) {
    return Max(low, Min(value, high));
}

/// Cuts the fraction off; what does not fit becomes the nearest int, NaN becomes 0.
inline int ToIntSaturated(double value) {
    if (std::isnan(value)) {
        return 0;
    }
    if (value <= std::numeric_limits<int>::min()) {
        return std::numeric_limits<int>::min();
    }
    if (value >= std::numeric_limits<int>::max()) {
        return std::numeric_limits<int>::max();
    }
    return static_cast<int>(value);
}

}  // namespace Ordovan
