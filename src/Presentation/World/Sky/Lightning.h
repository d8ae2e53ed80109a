#pragma once

#include "Base/RandomStream.h"
#include "Engine/Render/Components/Light.h"
#include "Engine/Render/Components/LineRenderer.h"

namespace Ordovan::Presentation {

/// The lightning of a storm: bolts that strike the ground, and others behind the clouds that only light them up.
///
///     lightning.Strike(victim);
///     sun.Intensity += lightning.Advance(seconds, Lightning::Often); // each frame
class Lightning {
public:
    /// How often the sky flickers.
    enum Frequency { Never, Seldom, Often };

    explicit Lightning(Engine::Node& node);

    void Strike(const Engine::Vector3& at);
    /// How much brighter the sky is now.
    float Advance(float seconds, Frequency flickers);

private:
    void Flash();

    RandomStream random_{0x51F15EED};
    Engine::Material glow_;
    /// There is one at a time; the next comes seconds later.
    Engine::LineRenderer& bolt_;
    /// Lights up what stands around.
    Engine::Light& glare_;
    /// Time since the last flash began.
    float seconds_;
    float untilNext_ = 0;
};

}  // namespace Ordovan::Presentation
