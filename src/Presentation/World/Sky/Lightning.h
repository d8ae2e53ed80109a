#pragma once

#include "Base/RandomStream.h"
#include "Engine/Render/Components/Light.h"
#include "Engine/Render/Components/LineRenderer.h"

namespace Ordovan::Presentation {

/// The lightning of a storm: bolts that strike the ground, and others behind the clouds that only light them up.
///
///     lightning.Strike(victim);
///     sun.Intensity += lightning.Advance(seconds, isStormyNight);     // each frame
class Lightning {
public:
    explicit Lightning(Engine::Node& node);

    void Strike(const Engine::Vector3& at);
    /// How much brighter the sky is now. It only flickers where there is lightning behind the clouds.
    float Advance(float seconds, bool flickers);

private:
    RandomStream random_{0x51F15EED};
    Engine::Material glow_;
    /// There is one at a time; the next comes seconds later.
    Engine::LineRenderer& bolt_;
    /// Lights up what stands around.
    Engine::Light& glare_;
    /// Seconds since the last bolt, and since the sky has last flickered.
    float sinceBolt_ = 0;
    float sinceFlicker_;
    float untilFlicker_ = 0;
};

}  // namespace Ordovan::Presentation
