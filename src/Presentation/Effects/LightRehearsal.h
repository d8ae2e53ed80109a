#pragma once

#include "Engine/Render/Components/LightPools.h"
#include "Engine/Scene/Component.h"

namespace Ordovan::Presentation {

/// Shaders for land and models in the light of lamps are made when the first lamp burns, which would be felt at dusk or
/// at the first shot. So one burns while the match still loads, too weak to be seen.
class LightRehearsal : public Engine::Component {
public:
    explicit LightRehearsal(Engine::Node& node);

    void Update() override;

private:
    Engine::Node& torch_;
    Engine::LightPools& pool_;
    int pictures_ = 0;
};

}  // namespace Ordovan::Presentation
