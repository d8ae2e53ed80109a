#include "Presentation/Units/BuildingLamps.h"

#include <algorithm>

#include "Content/Model.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr Color Warm = Color::Hex(0xFFB050);
constexpr Color WindowGlow = Color::Hex(0xFFC060);
/// Wide yards need stronger lamps.
constexpr float Brightness = 3;
/// They are lit before it is quite dark.
constexpr float FirstLamp = 0.15f;
constexpr float FullLight = 0.6f;

}  // namespace

BuildingLamps::BuildingLamps(Node& building, const Bounds& size)
    : lamp_(building.AddChild("Flood light").Add<Light>(LightKind::Point)) {
    const float width = std::max(size.Size().x, size.Size().z);
    // Above the front, which looks along -z: it lights the walls, the roof and the yard.
    lamp_.GetNode().SetLocalPosition({0, 0.7f * size.Max.y + 3, size.Min.z - 1.5f});
    lamp_.Tint = Warm;
    lamp_.Range = 14 + 1.2f * width;
    lamp_.SetEnabled(false);
    for (MeshRenderer* part : building.FindAll<MeshRenderer>()) {
        if (part->Materials[0].Get() == &Content::MaterialOf(Content::ModelFinish::Glass)) {
            windows_.push_back(part);
        }
    }
}

void BuildingLamps::Shine(float darkness) {
    const float share = std::clamp((darkness - FirstLamp) / (FullLight - FirstLamp), 0.0f, 1.0f);
    if (share == share_) {
        return;
    }
    share_ = share;
    lamp_.Intensity = Brightness * lamp_.Range * share * share;
    lamp_.SetEnabled(share > 0);
    for (MeshRenderer* window : windows_) {
        window->SetGlow(Mix({0, 0, 0}, WindowGlow, share));
    }
}

}  // namespace Ordovan::Presentation
