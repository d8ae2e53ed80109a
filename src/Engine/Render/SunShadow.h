#pragma once

#include "Engine/Math.h"
#include "Engine/Render/RenderFrame.h"

namespace Ordovan::Engine {

/// Lays the shadow map over what the camera sees of the ground and of what stands on it, so that none of its texels
/// are wasted. Fills in the sun's ToShadowMap and sizes; the strength becomes 0 when no ground is in sight.
void FitShadowMap(SunFacts& sun, const ViewFacts& view, float distance, int texels);

}  // namespace Ordovan::Engine
