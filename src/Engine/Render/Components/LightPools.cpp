/*
 * Lists itself in the scene's RenderWorld while enabled, so its pools are found there without
 * being copied.
 */
#include "Engine/Render/Components/LightPools.h"

#include "Engine/Render/RenderWorld.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Engine {

void LightPools::Enabled() {
    GetScene().Shared<RenderWorld>().Pools.push_back(this);
}

void LightPools::Disabled() {
    std::erase(GetScene().Shared<RenderWorld>().Pools, this);
}

}  // namespace Ordovan::Engine
