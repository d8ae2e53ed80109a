#include "Presentation/Units/VehicleLamps.h"

#include <algorithm>

namespace Ordovan::Presentation {

using namespace Engine;

VehicleLamps VehicleLamps::Of(const Content::Model& vehicle) {
    // Guns and tools are nearer to the middle than the sides of the hull.
    constexpr float Side = 0.8f;
    constexpr float Pane = 0.4f;
    const Vector3& most = vehicle.LocalBounds().Max;
    const std::vector<MeshVertex>& corners = vehicle.Shape().Data().Vertices;
    Bounds side;
    const MeshVertex* foremost = nullptr;
    for (const MeshVertex& corner : corners) {
        if (corner.Position.x > Side * most.x) {
            side.Grow(corner.Position);
        }
        const bool isLamp = corner.Finish == ModelFinish::Glow && corner.Normal.z < -0.9f && corner.Position.x > 0;
        if (isLamp && (!foremost || corner.Position.z < foremost->Position.z)) {
            foremost = &corner;
        }
    }
    VehicleLamps lamps{.Front = {0.6f * most.x, std::clamp(0.35f * most.y, 0.4f, 1.8f), side.Min.z},
                       .Tip = {most.x, side.Center().y, side.Center().z},
                       .Fin = std::ranges::max_element(corners, {}, [](const MeshVertex& corner) {
                                  return corner.Position.y;
                              })->Position};
    if (foremost) {
        Bounds pane;
        for (const MeshVertex& corner : corners) {
            if (corner.Finish == ModelFinish::Glow && glm::distance(corner.Position, foremost->Position) < Pane) {
                pane.Grow(corner.Position);
            }
        }
        lamps.Front = {pane.Center().x, pane.Center().y, pane.Min.z};
    }
    lamps.Back = {Side * most.x, lamps.Front.y, side.Max.z};
    return lamps;
}

}  // namespace Ordovan::Presentation
