#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "Engine/Render/RenderFrame.h"

namespace Ordovan::Engine {

/// Which lamps reach which square of the ground. The card looks there, so that a pixel reckons only with the few
/// lamps near it, however many burn.
class LampGrid {
public:
    static constexpr int Side = 64;
    /// The strongest ones of each cell count. With fewer, one sees where the next cell begins.
    static constexpr int LampsPerCell = 12;
    static constexpr float CellSize = 10;

    /// `center` is what the picture is about.
    void Fill(const std::vector<LampFacts>& lamps, const Vector3& center);

    /// World x and z of the first cell's corner.
    const Vector2& Origin() const { return origin_; }
    /// For each cell, row by row: places in the list of lamps plus 1, then zeros.
    const std::vector<std::array<std::uint8_t, LampsPerCell>>& Cells() const { return cells_; }

private:
    Vector2 origin_{0};
    std::vector<std::array<std::uint8_t, LampsPerCell>> cells_;
    std::vector<std::array<float, LampsPerCell>> strengths_;
};

}  // namespace Ordovan::Engine
