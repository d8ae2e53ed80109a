#include "Presentation/World/Turf.h"

#include "Content/ModelLibrary.h"
#include "Presentation/World/Ground/GroundNoise.h"

namespace Ordovan::Presentation {

using namespace Engine;
using GroundNoise::Hash;
using GroundNoise::Smooth;
using GroundNoise::Value;

namespace {

constexpr float Apart = 0.8f;
/// How far the eye goes before it all moves on.
constexpr float Step = 2;
/// The oldest are overgrown.
constexpr std::size_t MostBurnt = 16;

/// The lowest that grows here.
const Content::Model& GrassOf(const BiomeLook& look) {
    const auto grass = std::ranges::find_if(
        look.Decor, [](const DecorLayer& layer) { return layer.Grows == DecorLayer::Place::Meadow && !layer.Shadows; });
    return *Content::FindModel(grass->Models.front());
}

/// Where the wind has laid the soil bare, stones are left.
float Stoniness(const BiomeLook& look) {
    return std::max(0.6f * look.Ground.Wear - 0.22f, 0.0f);
}

}  // namespace

Turf::Turf(Node& root, const BiomeLook& look, ClearGround ground, std::uint32_t seed)
    : ground_(std::move(ground)),
      share_(look.Turf),
      stony_(Stoniness(look)),
      seed_(seed),
      blades_(GrassOf(look).Strew(root)),
      pebbles_(Content::FindModel(look.Pebble)->Strew(root)) {
    blades_.Shadows = pebbles_.Shadows = ShadowCasting::Off;
}

void Turf::Burn(const Vector2& center, float radius) {
    if (burnt_.size() == MostBurnt) {
        burnt_.erase(burnt_.begin());
    }
    burnt_.push_back({center, radius});
    if (middle_) {
        // Far from any eye, so that it is sown anew.
        middle_ = Vector2(1e9f);
    }
}

void Turf::Follow(const std::optional<Vector2>& eye, float reach, const std::vector<Lot>& lots) {
    if (eye ? middle_ && glm::distance(*eye, *middle_) < Step : !middle_) {
        return;
    }
    middle_ = eye;
    std::vector<Matrix4> blades;
    std::vector<Matrix4> pebbles;
    Bounds box;
    const auto isBuiltOn = [&](const Vector2& at) {
        return std::ranges::any_of(lots, [&](const Lot& lot) {
            const Vector2 off = glm::abs(at - lot.Center) - lot.Half;
            return std::max(off.x, off.y) < Step;
        });
    };
    const auto isBurnt = [&](const Vector2& at) {
        return std::ranges::any_of(burnt_,
                                   [&](const Burnt& burnt) { return glm::distance(at, burnt.Center) < burnt.Radius; });
    };
    const Vector2 first = eye ? glm::floor((*eye - reach) / Apart) : Vector2(0);
    const int count = eye ? static_cast<int>(2 * reach / Apart) : 0;
    for (int row = 0; row < count; ++row) {
        for (int column = 0; column < count; ++column) {
            const int x = static_cast<int>(first.x) + column;
            const int z = static_cast<int>(first.y) + row;
            const auto draw = [&](std::uint32_t own) { return Hash(x, z, seed_ + own); };
            const Vector2 at = (Vector2(x, z) + Vector2(draw(1), draw(2))) * Apart;
            // It grows in patches, and begins softly far out. Stones lie between them.
            const float patch = Smooth(0.3f, 0.62f, Value(at.x / 7, at.y / 7, seed_ + 3));
            const float lot = draw(4);
            const bool isGrass = lot < share_ * (0.25f + patch);
            const bool isStone = !isGrass && lot > 1 - stony_ * (1.1f - patch);
            const float near = Smooth(reach, 0.6f * reach, glm::distance(at, *eye));
            const float size = near * (isGrass ? 0.325f * (1 + patch) * (0.5f + 0.8f * draw(6))
                                               : 0.1f + 0.34f * std::pow(draw(6), 4.0f));
            if (!(isGrass || isStone) || size < 0.05f || !ground_.IsClear(at, 1) || isBuiltOn(at) ||
                (isGrass && isBurnt(at))) {
                continue;
            }
            const Vector3 place(at.x, isGrass ? -0.05f : -0.4f * size, at.y);
            (isGrass ? blades : pebbles).push_back(Pose(place, Rotation({0, 360 * draw(5), 0}), Vector3(size)));
            box.Grow(Bounds{place - 1.0f, place + 1.0f});
        }
    }
    blades_.SetPoses(blades, box);
    pebbles_.SetPoses(pebbles, box);
}

}  // namespace Ordovan::Presentation
