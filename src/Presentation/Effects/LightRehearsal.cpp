/*
 * Lights the scene faintly from the camera's place for two updates, first with a spot light and a
 * pool together, then with the pool alone, and then removes itself.
 */
#include "Presentation/Effects/LightRehearsal.h"

#include "Engine/Render/Components/Camera.h"
#include "Engine/Render/Components/Light.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr float Imperceptible = 1e-5f;

}  // namespace

LightRehearsal::LightRehearsal(Node& node)
    : Component(node), torch_(node.AddChild("Torch")), pool_(node.Add<LightPools>()) {
    auto& torch = torch_.Add<Light>(LightKind::Spot);
    torch.Range = 1000;
    torch.Intensity = Imperceptible;
}

void LightRehearsal::Update() {
    // There are shaders for both kinds of light, and others for pools alone.
    const Camera* camera = Camera::Main(GetScene());
    // Without a camera it ends at once. The whole node goes, along with the torch, so nothing else
    // should live on it.
    if (pictures_ > 1 || !camera) {
        GetNode().Destroy();
        return;
    }
    const Vector3 eye = camera->GetNode().Position();
    torch_.SetPosition(eye);
    torch_.SetActive(pictures_ == 0);
    pool_.Pools = {{.From = eye, .To = eye, .Radius = 1000, .Radiance = Vector3(Imperceptible)}};
    ++pictures_;
}

}  // namespace Ordovan::Presentation
