#pragma once

#include "Engine/Render/Components/MeshRenderer.h"
#include "Engine/Scene/Node.h"

namespace Ordovan::Presentation {

/// Black with soot, as a wreck is.
inline void Char(Engine::Node& model) {
    for (Engine::MeshRenderer* part : model.FindAll<Engine::MeshRenderer>()) {
        part->SetTint(Engine::Color{0.3f, 0.27f, 0.24f});
    }
}

}  // namespace Ordovan::Presentation
