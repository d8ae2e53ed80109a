/*
 * Reads the ground's height at a place by blending the four nearest texels of the relief.
 */
#include "Engine/Render/GroundSwell.h"

#include <algorithm>

namespace Ordovan::Engine {

float GroundSwell::HeightAt(float x, float z) const {
    if (Reach() <= 0) {
        return 0;
    }
    // As the shaders do in swellAt.
    const Vector2 texels(Relief->Width(), Relief->Height());
    // With 5 texels over a Size of 100, x = 50 falls on texel 2; places outside are held at the
    // edge.
    const Vector2 at = glm::clamp(Vector2(x, z) / Size * (texels - 1.0f), Vector2(0), texels - 1.0f);
    const int left = static_cast<int>(at.x);
    const int near = static_cast<int>(at.y);
    // The last texel is its own neighbour, so nothing past the edge is read.
    const int right = std::min(left + 1, Relief->Width() - 1);
    const int far = std::min(near + 1, Relief->Height() - 1);
    const auto texel = [pixels = Relief->Pixels(), width = Relief->Width()](int column, int row) {
        return static_cast<float>(pixels[static_cast<std::size_t>(row) * width + column]);
    };
    const Vector2 part = at - Vector2(left, near);
    const float value = glm::mix(glm::mix(texel(left, near), texel(right, near), part.x),
                                 glm::mix(texel(left, far), texel(right, far), part.x), part.y);
    // 128 gives 0 and 255 gives Reach.
    return (value - 128) / 127 * Reach();
}

}  // namespace Ordovan::Engine
