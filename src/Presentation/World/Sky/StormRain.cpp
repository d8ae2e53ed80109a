#include "Presentation/World/Sky/StormRain.h"

#include <cmath>

#include "Base/RandomStream.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// The drops of one square of this side repeat over the whole sky.
constexpr float Side = 60;
constexpr int SquaresEachWay = 2;
constexpr int DropsInSquare = 40;
/// How a drop falls until the rain repeats, and in how many seconds.
constexpr Vector3 Way(6, -30, -3);
constexpr float FallSeconds = 0.5f;

constexpr Vector3 DropSize(0.08f, 3, 1);
constexpr Color DropTint{0.72f, 0.78f, 1};
constexpr float DropAlpha = 0.4f;

MeshData Square() {
    RandomStream random(0x0DD5EA5);
    const auto draw = [&](float most) { return most * static_cast<float>(random.Fraction()); };
    const Vector3 along = -glm::normalize(Way);
    const Quaternion lean(Vector3(0, 1, 0), along);
    MeshData drops;
    for (int i = 0; i < DropsInSquare; ++i) {
        const float x = draw(Side);
        const float z = draw(Side);
        const float fallen = draw(1);
        // Each shows its flat side to another direction, so that some are seen from everywhere.
        const Quaternion turn = glm::angleAxis(draw(6.28f), Vector3(0, 1, 0));
        drops.Append(MeshData::Quad(), Pose(Vector3(x, 0, z) - Way * fallen, lean * turn, DropSize));
    }
    return drops;
}

MeshData Sky() {
    const MeshData square = Square();
    MeshData sky;
    for (int x = -SquaresEachWay; x <= SquaresEachWay; ++x) {
        for (int z = -SquaresEachWay; z <= SquaresEachWay; ++z) {
            const Vector3 corner(static_cast<float>(x) * Side, 0, static_cast<float>(z) * Side);
            sky.Append(square, Pose(corner));
            // What follows when these have fallen.
            sky.Append(square, Pose(corner - Way));
        }
    }
    return sky;
}

}  // namespace

StormRain::StormRain(Node& node)
    : drops_("Rain", Sky()),
      water_("Rain", MaterialRole::Unlit),
      renderer_(node.AddChild("Rain").Add<MeshRenderer>(drops_, water_)) {
    water_.SetBlend(BlendMode::Alpha);
    water_.TwoSided = true;
    water_.Queue = RenderQueue::Transparent + 40;
    renderer_.Shadows = ShadowCasting::Off;
    renderer_.SetEnabled(false);
}

void StormRain::Fall(const Vector3& focus, float strength, float seconds) {
    renderer_.SetEnabled(strength > 0);
    if (strength > 0) {
        fallen_ = std::fmod(fallen_ + seconds / FallSeconds, 1.0f);
        // It follows the view by whole squares, which nobody sees.
        const Vector3 corner(std::floor(focus.x / Side) * Side, 0, std::floor(focus.z / Side) * Side);
        renderer_.GetNode().SetLocalPosition(corner + Way * fallen_);
        renderer_.SetTint(DropTint.WithAlpha(DropAlpha * strength));
    }
}

}  // namespace Ordovan::Presentation
