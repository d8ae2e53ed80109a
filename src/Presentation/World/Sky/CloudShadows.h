#pragma once

#include "Engine/Render/Components/Light.h"

namespace Ordovan::Presentation {

/// Shadows of clouds that drift over the land. Low quality does without.
///
///     clouds.Drift(seconds);                                     // each frame
class CloudShadows {
public:
    explicit CloudShadows(Engine::Light& sun) : sun_(sun) {}

    void Drift(float seconds);

private:
    Engine::Light& sun_;
};

}  // namespace Ordovan::Presentation
