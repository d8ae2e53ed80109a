#pragma once

#include "Engine/Render/Components/MeshRenderer.h"
#include "Engine/Scene/Node.h"

namespace Ordovan::Presentation {

/// Covered with soot, as a wreck is. Black would hide its shape.
inline void Char(Engine::Node& model) {
    for (Engine::MeshRenderer* part : model.FindAll<Engine::MeshRenderer>()) {
        part->SetTint(Engine::Color{0.66f, 0.57f, 0.5f});
        part->SetPaint(Engine::Color{0.55f, 0.55f, 0.55f});
    }
}

}  // namespace Ordovan::Presentation
