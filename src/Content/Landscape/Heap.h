/*
 * Gathers boxes, drums, bars and banks into one mesh and gives it out faceted. The seed fixes a
 * random stream, and Between is what draws from it, so the order of those calls decides the
 * result: one more draw early on changes the later ones. The shape methods append to the same mesh
 * at once, and Take ends the work.
 */
#pragma once

#include "Base/RandomStream.h"
#include "Content/Shaping.h"

namespace Ordovan::Content {

/// Puts shapes together by chance, always the same way for the same seed.
///
///     Heap heap(seed);
///     heap.Box({1, heap.Between(1, 2), 1}, {0, 0.5f, 0}, Timber);
///     return heap.Take();
class Heap {
public:
    explicit Heap(std::uint32_t seed) : chance_(seed * 7919 + 17) {}

    float Between(float low, float high) { return low + (high - low) * static_cast<float>(chance_.Fraction()); }

    void Box(const Engine::Vector3& size, const Engine::Vector3& at, const Engine::Color& color,
             const Engine::Vector3& angles = Engine::Vector3(0)) {
        // The thinnest side sets the bevel, so it fits flat boxes too: {1, 2, 0.4} gets 0.06.
        const float bevel = std::min({size.x, size.y, size.z}) * 0.15f;
        mesh_.Append(Content::Box(size, bevel), Engine::Pose(at, Engine::Rotation(angles)), color);
    }
    /// A box whose edges nobody sees.
    void Plate(const Engine::Vector3& size, const Engine::Vector3& at, const Engine::Color& color) {
        mesh_.Append(Engine::MeshData::Cube(), Engine::Pose(at, Engine::Rotation({}), size), color);
    }
    void Drum(const Engine::Vector3& size, const Engine::Vector3& at, const Engine::Color& color,
              const Engine::Vector3& angles = Engine::Vector3(0)) {
        // Only the height is halved: a size of {2, 3, 2} scales the cylinder by {2, 1.5, 2}.
        mesh_.Append(Engine::MeshData::Cylinder(8),
                     Engine::Pose(at, Engine::Rotation(angles), size * Engine::Vector3(1, 0.5f, 1)), color);
    }
    /// A plain one from one point to another.
    void Bar(const Engine::Vector3& from, const Engine::Vector3& to, float width, const Engine::Color& color) {
        const Engine::Vector3 way = to - from;
        // Divides below, so the two ends must differ.
        const float length = glm::length(way);
        const float yaw = glm::degrees(std::atan2(way.x, way.z));
        // Tilt away from upright: 0 for a bar going straight up, 90 for a level one. The clamp
        // keeps rounding from pushing the ratio out of the range of acos.
        const float lean = glm::degrees(std::acos(std::clamp(way.y / length, -1.0f, 1.0f)));
        mesh_.Append(Engine::MeshData::Cube(),
                     Engine::Pose((from + to) * 0.5f, Engine::Rotation({lean, yaw, 0}), {width, length, width}), color);
    }
    void Bank(const Engine::Vector3& size, const Engine::Vector3& at, std::uint32_t seed, const Engine::Color& top) {
        Engine::MeshData bank = Shaded(Engine::MeshData::Sphere(6, 4), Mix(top, Engine::Color{0, 0, 0}, 0.25f), top);
        Roughen(bank, seed, 0.3f);
        mesh_.Append(bank, Engine::Pose(at, Engine::Rotation({}), size));
    }

    // Moves the mesh out, so call it once, after the last shape.
    Engine::MeshData Take() {
        mesh_.Facet();
        return std::move(mesh_);
    }

private:
    RandomStream chance_;
    Engine::MeshData mesh_;
};

}  // namespace Ordovan::Content
