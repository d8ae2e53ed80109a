#pragma once

#include <string>

#include "Engine/Render/Resources/AssetSet.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Gallery {

/// One room of the gallery, and all that it owns. Only the shown one is active.
class Page {
public:
    Page(Engine::Scene& scene, const std::string& title) : Title(title), Root(scene.Root().AddChild(title)) {
        Root.SetActive(false);
    }
    virtual ~Page() = default;

    /// `night` runs from 0 at noon to 1.
    virtual void Update([[maybe_unused]] double now, [[maybe_unused]] float night) {}

    const std::string Title;
    Engine::Node& Root;
    /// How far off the camera starts.
    float Distance = 42;

protected:
    Engine::AssetSet Assets;
};

}  // namespace Ordovan::Gallery
