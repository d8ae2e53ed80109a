#pragma once

#include <algorithm>

#include "Engine/Scene/Node.h"

namespace Ordovan::Presentation {

/// As far as matters, in units.
inline constexpr float OpenView = 300;

/// How far away a camera looks at the ground. One that looks at the sky sees as far as matters.
inline float FocusDistance(const Engine::Node& eye) {
    const float fall = -eye.Forward().y;
    return fall > 0.05f ? std::clamp(eye.Position().y / fall, 1.0f, OpenView) : OpenView;
}

}  // namespace Ordovan::Presentation
