#pragma once

#include <string>

#include "Engine/Input/InputDevices.h"
#include "Engine/Render/RenderSettings.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Gallery {

/// What the keys of the gallery have set; every page follows it.
struct Weather {
    /// 0 is noon, 1 is deep night.
    float Night = 0;
};

/// One room of the gallery. Only the shown one is active.
class Page {
public:
    Page(Engine::Scene& scene, std::string title) : Root(scene.Root().AddChild(title)), Title(std::move(title)) {
        Root.SetActive(false);
    }
    virtual ~Page() = default;

    virtual void Update([[maybe_unused]] double now, [[maybe_unused]] const Weather& weather) {}

    Engine::Node& Root;
    const std::string Title;
    /// Where the camera starts: what it looks at, and from how far.
    Engine::Vector3 Focus{0, 0, 0};
    float Distance = 42;
};

}  // namespace Ordovan::Gallery
