#pragma once

#include <algorithm>
#include <iterator>
#include <string>

#include "Base/RandomStream.h"
#include "Content/ModelLibrary.h"

namespace Ordovan::Presentation {

/// What scenery is strewn with: the same places for the same map.
class Chance {
public:
    explicit Chance(std::uint32_t seed) : stream_(seed | 1) {}

    float Between(float low, float high) { return low + (high - low) * static_cast<float>(stream_.Fraction()); }
    int Below(int count) { return std::min(static_cast<int>(stream_.Fraction() * count), count - 1); }
    bool Happens(float share) { return Between(0, 1) < share; }
    template <typename List>
    const auto& OneOf(const List& list) {
        return list[static_cast<std::size_t>(Below(static_cast<int>(std::size(list))))];
    }
    /// One of `count` models of that name.
    const Content::Model& Some(const std::string& name, int count) {
        return *Content::FindModel(name + "_" + std::to_string(Below(count)));
    }

private:
    RandomStream stream_;
};

}  // namespace Ordovan::Presentation
