/*
 * Takes six planes from the rows of a camera's matrix and tests how far a box reaches into each.
 */
#include "Engine/Render/Frustum.h"

namespace Ordovan::Engine {

Frustum::Frustum(const Matrix4& viewProjection, float swell) {
    const Matrix4 rows = glm::transpose(viewProjection);
    for (int i = 0; i < 6; ++i) {
        // Inside means -w <= x <= w, so i = 0 gives w + x and i = 5 gives w - z.
        const Vector4 plane = i % 2 == 0 ? rows[3] + rows[i / 2] : rows[3] - rows[i / 2];
        x_[i] = plane.x;
        y_[i] = plane.y;
        z_[i] = plane.z;
        distance_[i] = plane.w + std::abs(plane.y) * swell;
    }
}

bool Frustum::Intersects(const Bounds& box) const {
    const Vector3 center = box.Center();
    const Vector3 half = box.Size() * 0.5f;
    int hits = 0;
    for (int i = 0; i < Planes; ++i) {
        // The corner farthest inside decides. The two spare planes are all zero and reach exactly
        // 0, hence >=.
        const float reach = x_[i] * center.x + y_[i] * center.y + z_[i] * center.z + distance_[i] +
                            std::abs(x_[i]) * half.x + std::abs(y_[i]) * half.y + std::abs(z_[i]) * half.z;
        hits += reach >= 0 ? 1 : 0;
    }
    return hits == Planes;
}

}  // namespace Ordovan::Engine
