/*
 * Lists lights in the scene's RenderWorld in the order in which they are enabled.
 */
#include "Engine/Render/Components/Light.h"

#include "Engine/Render/RenderWorld.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Engine {

void Light::Enabled() {
    GetScene().Shared<RenderWorld>().Lights.push_back(this);
}

void Light::Disabled() {
    std::erase(GetScene().Shared<RenderWorld>().Lights, this);
}

void Light::CloneTo(Node& copy, const CloneMap&) const {
    // Kind is const and goes through the constructor; the assignment copies only the LightSettings
    // part.
    static_cast<LightSettings&>(copy.Add<Light>(Kind)) = *this;
}

}  // namespace Ordovan::Engine
