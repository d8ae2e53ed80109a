#include "Base/Trigonometry.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstdint>
#include <limits>
#include <numbers>

#include "Base/Numbers.h"

namespace Ordovan {

namespace {

/// A number in [0, 2^32) with 224 bits after the point; the first limb is the whole part. No double up to 1e9 comes
/// nearer than 2^-70 to a multiple of π/2, nor its sine or cosine nearer than that to the middle of two doubles, so
/// what is cut off here never decides a rounding.
using Fixed = std::array<std::uint32_t, 8>;

constexpr Fixed One{1};
constexpr Fixed HalfPi{0x00000001, 0x921FB544, 0x42D18469, 0x898CC517, 0x01B839A2, 0x52049C11, 0x14CF98E8, 0x04177D4C};

Fixed ToFixed(double value) {
    Fixed fixed;
    for (std::uint32_t& limb : fixed) {
        limb = static_cast<std::uint32_t>(value);
        value = (value - limb) * 0x1p32;
    }
    return fixed;
}

/// Rounds once, to the nearest.
double ToDouble(const Fixed& fixed) {
    const auto first = static_cast<std::size_t>(
        std::find_if(fixed.begin(), fixed.end(), [](std::uint32_t limb) { return limb != 0; }) - fixed.begin());
    const auto limb = [&](std::size_t i) { return i < fixed.size() ? std::uint64_t{fixed[i]} : 0; };
    // The first 64 bits are more than a double holds. The last of them says "and a bit more", which breaks every tie.
    const int shift = std::countl_zero(static_cast<std::uint32_t>(limb(first)));
    const std::uint64_t bits = (limb(first) << 32 | limb(first + 1)) << shift | limb(first + 2) >> (32 - shift) | 1;
    return std::ldexp(static_cast<double>(bits), -32 * static_cast<int>(first + 1) - shift);
}

/// Needs a >= b.
Fixed Subtract(const Fixed& a, const Fixed& b) {
    Fixed difference;
    std::int64_t carry = 0;
    for (std::size_t i = a.size(); i-- > 0;) {
        carry += std::int64_t{a[i]} - b[i];
        difference[i] = static_cast<std::uint32_t>(carry);
        carry >>= 32;
    }
    return difference;
}

Fixed Multiply(const Fixed& a, std::uint32_t factor) {
    Fixed product;
    std::uint64_t carry = 0;
    for (std::size_t i = a.size(); i-- > 0;) {
        carry += std::uint64_t{a[i]} * factor;
        product[i] = static_cast<std::uint32_t>(carry);
        carry >>= 32;
    }
    return product;
}

Fixed Multiply(const Fixed& a, const Fixed& b) {
    std::array<std::uint32_t, 16> product{};
    for (std::size_t i = a.size(); i-- > 0;) {
        std::uint64_t carry = 0;
        for (std::size_t k = b.size(); k-- > 0;) {
            carry += std::uint64_t{a[i]} * b[k] + product[i + k + 1];
            product[i + k + 1] = static_cast<std::uint32_t>(carry);
            carry >>= 32;
        }
        product[i] = static_cast<std::uint32_t>(carry);
    }
    Fixed result;
    std::copy_n(product.begin() + 1, result.size(), result.begin());
    return result;
}

Fixed Divide(const Fixed& a, std::uint32_t divisor) {
    Fixed quotient;
    std::uint64_t rest = 0;
    for (std::size_t i = 0; i < a.size(); ++i) {
        rest = rest << 32 | a[i];
        quotient[i] = static_cast<std::uint32_t>(rest / divisor);
        rest %= divisor;
    }
    return quotient;
}

/// 1 - s/(n(n+1)) (1 - s/((n+2)(n+3)) (1 - ...)): the cosine of √s for n = 1, its sine divided by √s for n = 2.
Fixed Series(const Fixed& s, int n) {
    constexpr int terms = 26;
    Fixed sum = One;
    for (int k = n + 2 * terms; k > 0; k -= 2) {
        sum = Subtract(One, Divide(Multiply(sum, s), k * (k + 1)));
    }
    return sum;
}

/// The sine of `radians` and `quarters` right angles; `radians` is not negative.
double SinAfter(double radians, std::uint32_t quarters) {
    const auto nearest = static_cast<std::uint32_t>(std::nearbyint(radians * 0.6366197723675814));
    const Fixed angle = ToFixed(radians);
    const Fixed whole = Multiply(HalfPi, nearest);
    const bool below = angle < whole;
    const Fixed rest = below ? Subtract(whole, angle) : Subtract(angle, whole);

    const Fixed square = Multiply(rest, rest);
    const std::uint32_t quadrant = (nearest + quarters) % 4;
    const bool turned = quadrant >= 2;
    if (quadrant % 2 == 1) {
        const double cosine = ToDouble(Series(square, 1));
        return turned ? -cosine : cosine;
    }
    const double sine = ToDouble(Multiply(rest, Series(square, 2)));
    return turned != below ? -sine : sine;
}

bool IsInReach(double radians) {
    return std::fabs(radians) <= 1e9;
}

/// terms[0] + s (terms[1] + s (terms[2] + ...))
template <std::size_t Count>
double Polynomial(double s, const std::array<double, Count>& terms) {
    double sum = 0;
    for (std::size_t i = Count; i-- > 0;) {
        sum = sum * s + terms[i];
    }
    return sum;
}

/// As far as QuickSinAfter reaches.
constexpr double LongestTurn = 1e5;

double QuickSinAfter(double radians, int quarters) {
    // π/2 in three parts. The first two have 33 bits, so that their products with `nearest` are exact.
    const double nearest = std::nearbyint(radians * (2 / std::numbers::pi));
    const double most = radians - nearest * 0x1.921fb544p+0;
    const double correction = nearest * 0x1.0b4611a6p-34;
    const double rest = most - correction;
    const double tail = most - rest - correction - nearest * 0x1.3198a2e037073p-69;

    const double square = rest * rest;
    const int quadrant = (static_cast<int>(nearest) + quarters) & 3;
    double value;
    if (quadrant % 2 == 0) {
        constexpr std::array terms{-1 / 6.0,        1 / 120.0,        -1 / 5040.0,          1 / 362880.0,
                                   -1 / 39916800.0, 1 / 6227020800.0, -1 / 1307674368000.0, 1 / 355687428096000.0};
        value = rest + (rest * square * Polynomial(square, terms) + tail * (1 - square / 2));
    } else {
        constexpr std::array terms{1 / 24.0,        -1 / 720.0,         1 / 40320.0,          -1 / 3628800.0,
                                   1 / 479001600.0, -1 / 87178291200.0, 1 / 20922789888000.0, -1 / 6402373705728000.0};
        const double near = 1 - square / 2;
        value = near + ((1 - near - square / 2) + (square * square * Polynomial(square, terms) - rest * tail));
    }
    return quadrant >= 2 ? -value : value;
}

}  // namespace

double Sin(double radians) {
    return std::fabs(radians) <= LongestTurn ? QuickSinAfter(radians, 0) : ExactSin(radians);
}

double Cos(double radians) {
    return std::fabs(radians) <= LongestTurn ? QuickSinAfter(radians, 1) : ExactCos(radians);
}

double Atan2(double y, double x) {
    const double large = Max(std::fabs(x), std::fabs(y));
    const double small = std::min(std::fabs(x), std::fabs(y));
    if (!std::isfinite(large)) {
        return std::numeric_limits<double>::quiet_NaN();
    }
    double angle = 0;
    if (large != 0) {
        // From the nearest of five known angles on, the series is short.
        constexpr std::array known{0.0, 0.24497866312686414, 0.4636476090008061, 0.6435011087932844,
                                   std::numbers::pi / 4};
        const double quarters = std::nearbyint(4 * (small / large));
        const double tangent = (4 * small - quarters * large) / (4 * large + quarters * small);
        const double square = tangent * tangent;
        constexpr std::array terms{-1 / 3.0, 1 / 5.0, -1 / 7.0, 1 / 9.0, -1 / 11.0, 1 / 13.0, -1 / 15.0, 1 / 17.0};
        angle = known[static_cast<std::size_t>(quarters)] + (tangent + tangent * square * Polynomial(square, terms));
    }
    if (std::fabs(y) > std::fabs(x)) {
        angle = std::numbers::pi / 2 - angle;
    }
    return std::copysign(std::signbit(x) ? std::numbers::pi - angle : angle, y);
}

double ExactSin(double radians) {
    // So near to 0 the sine rounds to the angle itself, and 0 keeps its sign.
    if (std::fabs(radians) < 0x1p-26) {
        return radians;
    }
    if (!IsInReach(radians)) {
        return std::sin(radians);
    }
    return radians < 0 ? -SinAfter(-radians, 0) : SinAfter(radians, 0);
}

double ExactCos(double radians) {
    return IsInReach(radians) ? SinAfter(std::fabs(radians), 1) : std::cos(radians);
}

}  // namespace Ordovan
