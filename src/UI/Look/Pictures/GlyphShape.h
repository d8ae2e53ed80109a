#pragma once

#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

#include "Engine/Math.h"

namespace Ordovan::UI {

/// A sign as words and numbers, in a square of 100 x 100 with y up:
///
///     line x y x y             a stroke with round ends
///     ring x y radius          arc x y radius from to (degrees against the clock)
///     dot x y radius           star x y radius inner-radius
///     area x y x y x y ...     filled
///     loop x y x y x y ...     its edge only
///     cut ...                  takes the next shape out of what is there
class GlyphShape {
public:
    /// Throws FormatError for a word that is none of these.
    explicit GlyphShape(std::string_view drawing);

    /// How much of each pixel it covers, 0 to 255, in rows from the bottom up.
    std::vector<std::uint8_t> Cover(int size) const;

private:
    /// How far a point is from the edge; negative inside.
    using Distance = std::function<float(Engine::Vector2)>;
    struct Part {
        Distance To;
        bool IsCut;
    };

    static Distance Read(std::string_view word, const std::vector<float>& numbers);

    std::vector<Part> parts_;
};

}  // namespace Ordovan::UI
