#pragma once

#include <vector>

#include "Engine/Render/Components/Light.h"

namespace Ordovan::Presentation {

/// Lights that flare up and are gone: muzzles, blasts, strikes. A few lamps serve the whole battlefield; when all of
/// them burn, the one that is nearly out is taken.
///
///     lights.Flash(muzzle, {.Range = 14, .Intensity = 20, .Seconds = 0.08f});
class FlashLights {
public:
    struct Flare {
        Engine::Color Tint = Engine::Color::Hex(0xFFB066);
        float Range = 14;
        float Intensity = 20;
        float Seconds = 0.1f;
    };

    explicit FlashLights(Engine::Node& node) : node_(node) {}

    void Flash(const Engine::Vector3& at, const Flare& flare);
    /// Once a frame.
    void Fade();

private:
    struct Lamp {
        Engine::Light* Bulb = nullptr;
        Flare Of{};
        double LitAt = 0;
        bool Burns = false;

        double OutAt() const { return LitAt + Of.Seconds; }
    };

    Lamp& FreeLamp();

    Engine::Node& node_;
    std::vector<Lamp> lamps_;
};

}  // namespace Ordovan::Presentation
