#pragma once

#include <vector>

#include "Engine/Render/RenderFrame.h"
#include "Engine/Scene/Node.h"

namespace Ordovan::Engine {

/// Small lights by the hundred, such as lanterns and headlights. Each brightens the land and what stands there, and a
/// pixel takes no longer for many of them than for one: a Light is for what is large or rare.
///
///     auto& pools = node.Add<LightPools>();
///     pools.Pools.clear();                                   // each frame, or only when they change
///     pools.Pools.push_back({.From = lantern, .To = lantern, .Radius = 6});
class LightPools : public Component {
public:
    using Component::Component;

    std::vector<LightPool> Pools;

    void Enabled() override;
    void Disabled() override;
};

}  // namespace Ordovan::Engine
