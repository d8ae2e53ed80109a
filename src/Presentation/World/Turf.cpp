#include "Presentation/World/Turf.h"

#include "Content/ModelLibrary.h"
#include "Presentation/World/Ground/GroundNoise.h"

namespace Ordovan::Presentation {

using namespace Engine;
using GroundNoise::Hash;
using GroundNoise::Smooth;
using GroundNoise::Value;

namespace {

constexpr float Reach = 24;
constexpr float Apart = 0.8f;
/// How far the eye goes before it all moves on.
constexpr float Step = 2;

/// The lowest that grows here.
const Content::Model& GrassOf(const BiomeLook& look) {
    const auto grass = std::ranges::find_if(
        look.Decor, [](const DecorLayer& layer) { return layer.Grows == DecorLayer::Place::Meadow && !layer.Shadows; });
    return *Content::FindModel(grass->Models.front());
}

InstancedRenderer& Strew(Node& root, const Content::Model& model) {
    auto& blades = root.AddChild("Turf").Add<InstancedRenderer>(model.Shape(), model.Cover());
    blades.Shadows = ShadowCasting::Off;
    return blades;
}

}  // namespace

Turf::Turf(Node& root, const BiomeLook& look, ClearGround ground, std::uint32_t seed)
    : ground_(std::move(ground)), share_(look.Turf), seed_(seed), blades_(Strew(root, GrassOf(look))) {}

void Turf::Follow(const std::optional<Vector2>& eye, const std::vector<Lot>& lots) {
    if (eye ? middle_ && glm::distance(*eye, *middle_) < Step : !middle_) {
        return;
    }
    middle_ = eye;
    std::vector<Matrix4> poses;
    Bounds box;
    const auto isBuiltOn = [&](const Vector2& at) {
        return std::ranges::any_of(lots, [&](const Lot& lot) {
            const Vector2 off = glm::abs(at - lot.Center) - lot.Half;
            return std::max(off.x, off.y) < Step;
        });
    };
    const Vector2 first = eye ? glm::floor((*eye - Reach) / Apart) : Vector2(0);
    const int count = eye ? static_cast<int>(2 * Reach / Apart) : 0;
    for (int row = 0; row < count; ++row) {
        for (int column = 0; column < count; ++column) {
            const int x = static_cast<int>(first.x) + column;
            const int z = static_cast<int>(first.y) + row;
            const auto draw = [&](std::uint32_t own) { return Hash(x, z, seed_ + own); };
            const Vector2 at = (Vector2(x, z) + Vector2(draw(1), draw(2))) * Apart;
            // It grows in patches, and begins softly far out.
            const float patch = Smooth(0.3f, 0.62f, Value(at.x / 7, at.y / 7, seed_ + 3));
            const float size = 0.65f * Smooth(Reach, 0.6f * Reach, glm::distance(at, *eye)) * (0.5f + 0.5f * patch);
            if (size < 0.1f || draw(4) > share_ * (0.25f + patch) || !ground_.IsClear(at, 1) || isBuiltOn(at)) {
                continue;
            }
            const Vector3 place(at.x, -0.05f, at.y);
            poses.push_back(Pose(place, Rotation({0, 360 * draw(5), 0}), Vector3(size * (0.5f + 0.8f * draw(6)))));
            box.Grow(Bounds{place - 1.0f, place + 1.0f});
        }
    }
    blades_.SetPoses(poses, box);
}

}  // namespace Ordovan::Presentation
