#pragma once

#include <optional>
#include <vector>

#include "Engine/Render/Components/MeshRenderer.h"
#include "Engine/Render/Resources/AssetSet.h"

namespace Ordovan::Presentation {

enum class Flight : std::uint8_t {
    /// Drawn out along their way, as drops are.
    Straight,
    Tumbling,
    /// Wide veils over the ground, which they never cut.
    Flat
};

/// One sort of drops, flakes or grains.
struct DropLook {
    /// How they fly, in units a second as a camera 40 units above the ground sees them.
    Engine::Vector3 Way{0, -40, 0};
    Engine::Vector2 Size{0.06f, 2.4f};
    Engine::Color Tint{};
    Flight Flies = Flight::Straight;
    /// How many fall in a square of the sky.
    int Count = 60;
    Engine::Handle<Engine::Texture> Picture{};
};

/// Rain and whatever else is in the air before the camera, at any zoom. Each sort is one mesh that flies and repeats,
/// and so costs next to nothing; while it is dry there is none. Low quality shows only the first sort.
///
///     Precipitation snow(node, {{.Way = {2, -5, 1}, .Size = {0.3f, 0.3f}, .Flies = Flight::Tumbling}});
///     snow.Fall(eye, strength, brightness, seconds);             // each frame
class Precipitation {
public:
    Precipitation(Engine::Node& node, std::vector<DropLook> sorts);

    /// `strength` goes from 0, when it is dry, to 1; `light` is how bright the day is.
    void Fall(const Engine::Node& eye, float strength, float light, float seconds);

private:
    struct Sheet {
        Engine::MeshRenderer& Renderer;
        DropLook Look;
        /// How far it has moved since it last repeated.
        Engine::Vector3 Moved{0};
    };

    void Begin();

    Engine::Node& node_;
    std::vector<DropLook> sorts_;
    Engine::AssetSet assets_;
    std::vector<Sheet> sheets_;
    Engine::Vector3 center_{0};
};

}  // namespace Ordovan::Presentation
