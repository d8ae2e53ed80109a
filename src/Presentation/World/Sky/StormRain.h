#pragma once

#include "Engine/Render/Components/MeshRenderer.h"

namespace Ordovan::Presentation {

/// The charged rain of an ion storm, wherever the player looks. It is one mesh that falls and repeats, and so costs
/// next to nothing.
///
///     rain.Fall(focus, strength, seconds);                       // each frame
class StormRain {
public:
    explicit StormRain(Engine::Node& node);

    /// Round `focus`; `strength` goes from 0, when it is dry, to 1.
    void Fall(const Engine::Vector3& focus, float strength, float seconds);

private:
    Engine::Mesh drops_;
    Engine::Material water_;
    Engine::MeshRenderer& renderer_;
    /// How far it has fallen since it last repeated, from 0 to 1.
    float fallen_ = 0;
};

}  // namespace Ordovan::Presentation
