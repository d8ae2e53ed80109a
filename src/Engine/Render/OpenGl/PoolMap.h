#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "Engine/Render/RenderFrame.h"

namespace Ordovan::Engine {

/// All pools of light in one picture of the land from above. The card looks there once a pixel, however many shine.
class PoolMap {
public:
    static constexpr int Side = 256;
    /// What a full channel stands for: light, and the height up to which it shines.
    static constexpr float Brightest = 4;
    static constexpr float Highest = 16;

    /// `center` is what the picture is about, and `texel` how much land one of them covers.
    void Fill(const std::vector<LightPool>& pools, const Vector3& center, float texel);

    /// World x and z of the first texel's corner.
    const Vector2& Origin() const { return origin_; }
    /// Roots of the light, which keeps its steps fine where it is dark, and the height, each from 0 to 255.
    const std::vector<std::array<std::uint8_t, 4>>& Texels() const { return texels_; }

private:
    void Add(const LightPool& pool, float texel);

    Vector2 origin_{0};
    /// Light, and light times height.
    std::vector<Vector4> sums_;
    std::vector<std::array<std::uint8_t, 4>> texels_;
};

}  // namespace Ordovan::Engine
