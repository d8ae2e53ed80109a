#pragma once

// Values that differ from particle to particle, and colours that change along a life or a trail.

#include <vector>

#include "Engine/Math.h"

namespace Ordovan::Engine {

/// One value, or any between two.
template <typename Value>
struct Between {
    Between() = default;
    Between(const Value& value) : Min(value), Max(value) {}
    Between(const Value& min, const Value& max) : Min(min), Max(max) {}
    Value Min{};
    Value Max{};
};

struct ColorKey {
    /// 0 is the start, 1 the end.
    float At = 0;
    Color Tint{};
};

/// Keys by rising time, mixed in between; white without keys.
struct Gradient {
    std::vector<ColorKey> Keys;
    Color At(float time) const;
};

}  // namespace Ordovan::Engine
