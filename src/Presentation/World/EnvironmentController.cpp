/*
 * Sets sun, ambient light, fog and background from the look of a biome, and moves the fog with the
 * camera. SetBiome writes what stays until the next biome; LateUpdate rewrites only the start and
 * end of the fog at each call. Both write to the RenderSettings given to the constructor, which
 * must outlive the component.
 */
#include "Presentation/World/EnvironmentController.h"

#include "Engine/Render/Camera.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// Below a look that a tier of quality forces.
constexpr int BiomeLookPriority = 10;
constexpr float SunIntensity = 1.15f;
/// Degrees; it stands still.
constexpr Vector3 SunAngles(45, -35, 0);

/// Along the view to the ground; a camera that looks at the sky sees this far.
constexpr float OpenFocus = 300;

float FocusDistance(const Node& eye) {
    const float fall = -eye.Forward().y;
    // A view that is level or rises would divide by zero or give a distance behind the eye.
    return fall > 0.05f ? std::clamp(eye.Position().y / fall, 1.0f, OpenFocus) : OpenFocus;
}

}  // namespace

EnvironmentController::EnvironmentController(Node& node, RenderSettings& settings)
    : Component(node), settings_(settings), sun_(node.AddChild("SunLight").Add<Light>(LightKind::Sun)) {
    sun_.GetNode().SetLocalRotation(Rotation(SunAngles));
    sun_.Intensity = SunIntensity;
    SetBiome("temperate");
}

void EnvironmentController::SetBiome(std::string_view biome) {
    const BiomeLook& look = LookOf(biome);
    sun_.Tint = look.Sun;
    settings_.Ambient = {.Sky = Mix(look.Ambient, look.Fog, 0.45f),
                         .Equator = look.Ambient,
                         .Ground = Mix(look.Ambient, {0, 0, 0}, 0.45f)};
    settings_.Fog.Enabled = true;
    settings_.Fog.Tint = look.Fog;
    settings_.Background = look.Fog;
    settings_.Looks[BiomeLookPriority] = look.Picture;
}

void EnvironmentController::LateUpdate() {
    if (const Camera* camera = Camera::Main(GetScene())) {
        const float focus = FocusDistance(camera->GetNode());
        // A focus of 100 gives a haze from 125 to 625.
        settings_.Fog.Start = std::clamp(1.25f * focus, 110.0f, 640.0f);
        settings_.Fog.End = settings_.Fog.Start + std::max(5 * focus, 260.0f);
    }
}

}  // namespace Ordovan::Presentation
