#pragma once

#include <algorithm>

#include "Base/RandomStream.h"

namespace Ordovan::Presentation {

/// What scenery is strewn with: the same places for the same map.
class Chance {
public:
    explicit Chance(std::uint32_t seed) : stream_(seed | 1) {}

    float Between(float low, float high) { return low + (high - low) * static_cast<float>(stream_.Fraction()); }
    int Below(int count) { return std::min(static_cast<int>(stream_.Fraction() * count), count - 1); }
    bool Happens(float share) { return Between(0, 1) < share; }

private:
    RandomStream stream_;
};

}  // namespace Ordovan::Presentation
