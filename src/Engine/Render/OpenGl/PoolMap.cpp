#include "Engine/Render/OpenGl/PoolMap.h"

#include <algorithm>
#include <cmath>

namespace Ordovan::Engine {

namespace {

/// Where a beam begins, of its width at the end.
constexpr float Narrow = 0.4f;
/// What is left of its light there.
constexpr float Tired = 0.1f;

std::uint8_t ToByte(float share) {
    return static_cast<std::uint8_t>(255 * std::min(share, 1.0f) + 0.5f);
}

/// Many pools together don't dazzle.
std::array<std::uint8_t, 4> Encode(const Vector4& sum) {
    const float peak = std::max({sum.r, sum.g, sum.b});
    if (peak <= 0) {
        return {};
    }
    const float scale = 1 / ((1 + 0.4f * peak) * PoolMap::Brightest);
    return {ToByte(std::sqrt(sum.r * scale)), ToByte(std::sqrt(sum.g * scale)), ToByte(std::sqrt(sum.b * scale)),
            ToByte(sum.a / (peak * PoolMap::Highest))};
}

}  // namespace

void PoolMap::Fill(const std::vector<LightPool>& pools, const Vector3& center, float texel) {
    // By whole texels, so that nothing swims as the camera moves.
    origin_ = (glm::floor(Vector2(center.x, center.z) / texel) - Side / 2.0f) * texel;
    sums_.assign(Side * Side, Vector4(0));
    for (const LightPool& pool : pools) {
        Add(pool, texel);
    }
    texels_.resize(sums_.size());
    std::ranges::transform(sums_, texels_.begin(), Encode);
}

void PoolMap::Add(const LightPool& pool, float texel) {
    const Vector2 from = (Vector2(pool.From.x, pool.From.z) - origin_) / texel - 0.5f;
    const Vector2 way = Vector2(pool.To.x - pool.From.x, pool.To.z - pool.From.z) / texel;
    const float length2 = glm::dot(way, way);
    // Finer than the texels, it would flicker as it moves.
    const float radius = std::max(pool.Radius / texel, 1.5f);
    const float start = length2 > 0 ? Narrow : 1;
    const Vector4 light(pool.Radiance, pool.From.y * std::max({pool.Radiance.r, pool.Radiance.g, pool.Radiance.b}));
    // The last row and column stay dark: what lies beyond has their light.
    const auto clamp = [](const Vector2& corner) { return glm::clamp(glm::ivec2(corner), 1, Side - 2); };
    const glm::ivec2 first = clamp(glm::ceil(glm::min(from, from + way) - radius));
    const glm::ivec2 last = clamp(glm::floor(glm::max(from, from + way) + radius));
    for (int z = first.y; z <= last.y; ++z) {
        for (int x = first.x; x <= last.x; ++x) {
            const Vector2 at = Vector2(x, z) - from;
            const float along = length2 > 0 ? std::clamp(glm::dot(at, way) / length2, 0.0f, 1.0f) : 0;
            const float width = radius * (start + (1 - start) * along);
            const Vector2 off = at - way * along;
            const float inside = 1 - glm::dot(off, off) / (width * width);
            if (inside > 0) {
                sums_[z * Side + x] += light * (inside * inside * (1 - (1 - Tired) * along));
            }
        }
    }
}

}  // namespace Ordovan::Engine
