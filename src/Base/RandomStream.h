#pragma once

// The one source of chance in a match: xorshift32 with shifts 13, 17, 5. Draw into named variables, one a line: the
// order of draws is part of every rule that uses it.

#include <cstdint>

namespace Ordovan {

class RandomStream {
public:
    /// Refuses 0, from which the stream would never leave.
    explicit RandomStream(std::uint32_t seed);

    std::uint32_t Next();

    /// A number in [0, 1): one draw.
    double Fraction();

    /// Evenly in [low, high]: one draw, seldom more.
    int Inclusive(int low, int high);

    std::uint32_t Seed() const { return seed_; }
    std::uint32_t State() const { return state_; }
    /// How many numbers have been drawn.
    std::int64_t Draws() const { return draws_; }

private:
    std::uint32_t seed_;
    std::uint32_t state_;
    std::int64_t draws_ = 0;
};

}  // namespace Ordovan
