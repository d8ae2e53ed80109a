#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "Base/RandomStream.h"
#include "Engine/Render/Components/MeshRenderer.h"

namespace Ordovan::Presentation {

/// A model that falls apart into the solids that it was built from: walls topple outward, roofs come down, thick blocks
/// go under, and a heap of broken stone is left on the foundation. All of it is one mesh.
///
///     Solids solids(node, model, seed);        // as the model looks and stands now
///     while (solids.Fall(seconds)) ...
class Solids {
public:
    Solids(Engine::Node& parent, const Engine::Node& model, std::uint32_t seed);
    ~Solids();
    Solids(const Solids&) = delete;
    Solids& operator=(const Solids&) = delete;

    /// As they lie so long after the first broke loose. False once all have come to rest.
    bool Fall(float seconds);
    /// Into the ground, to be cleared away.
    void Sink(float depth);

private:
    struct Solid {
        /// Its corners, from First to Last.
        std::uint32_t First = 0;
        std::uint32_t Last = 0;
        Engine::Vector3 Middle{0};
        Engine::Vector3 Half{0};
        /// When it breaks loose.
        float Start = 0;
        /// Where its middle comes to rest, and how it lies there.
        Engine::Vector3 Rest{0};
        Engine::Vector3 Axis{1, 0, 0};
        float Angle = 0;
    };

    void Take(const Engine::MeshRenderer& part);
    void Separate();
    void Loosen();
    /// Broken stone: each piece comes out of a wall, in its colour, when that has broken loose.
    void AddStones();
    float Chance(float low, float high);

    Engine::MeshData whole_;
    std::vector<Solid> solids_;
    /// From here on they are stones.
    std::size_t firstStone_ = 0;
    RandomStream chance_;
    Engine::Bounds size_;
    Engine::Handle<Engine::Node> node_;
    std::unique_ptr<Engine::Mesh> mesh_;
};

}  // namespace Ordovan::Presentation
