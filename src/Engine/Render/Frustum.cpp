#include "Engine/Render/Frustum.h"

namespace Ordovan::Engine {

Frustum::Frustum(const Matrix4& viewProjection) {
    const Matrix4 rows = glm::transpose(viewProjection);
    for (int axis = 0; axis < 3; ++axis) {
        planes_[axis * 2] = rows[3] + rows[axis];
        planes_[axis * 2 + 1] = rows[3] - rows[axis];
    }
}

bool Frustum::Intersects(const Bounds& box) const {
    const Vector3 center = box.Center();
    const Vector3 half = box.Size() * 0.5f;
    return std::ranges::all_of(planes_, [&](const Vector4& plane) {
        const Vector3 normal(plane);
        return glm::dot(normal, center) + plane.w + glm::dot(glm::abs(normal), half) >= 0;
    });
}

}  // namespace Ordovan::Engine
