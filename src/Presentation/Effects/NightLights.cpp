#include "Presentation/Effects/NightLights.h"

#include <algorithm>

#include "Engine/Render/Components/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Effects/Kit/EffectPictures.h"
#include "Presentation/Units/EntityView.h"
#include "Presentation/Units/EntityVisual.h"
#include "Presentation/World/Sky/Daylight.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr Color Headlight = Color::Hex(0xFFF4E2);
constexpr Color Taillight = Color::Hex(0xFF2A1A);
constexpr Color Torch = Color::Hex(0xD8E8FF);
/// Of the viewer's own: warm, against the blue of the night.
constexpr Color Lantern = Color::Hex(0xFFE9CC);
constexpr Color SkyBeam = Color::Hex(0xC8DCFF, 0.2f);
constexpr Color EyeShine = Color::Hex(0xFFC860);
constexpr Color PortLight = Color::Hex(0xFF2820);
constexpr Color StarboardLight = Color::Hex(0x30FF50);

/// Slower than this, an aircraft hovers or stands.
constexpr float SlowestFlight = 0.5f;

Vector3 On(const EntityVisual& unit, const Vector3& at) {
    return unit.Place() + Rotation({0, unit.Heading(), 0}) * at;
}

}  // namespace

NightLights::NightLights(Node& node, const EntityView& entities)
    : Component(node),
      entities_(entities),
      glows_(node.AddChild("Glows").Add<QuadRenderer>(Handle<Material>())),
      beams_(node.AddChild("Beams").Add<QuadRenderer>(Handle<Material>())),
      pools_(node.Add<LightPools>()) {
    Surface glow(MaterialRole::Particle);
    glow.SetBlend(BlendMode::Additive);
    glow.BaseMap = GlowPicture();
    glow.BaseColor = {1.6f, 1.6f, 1.6f};
    glow.Queue = RenderQueue::Transparent + 5;
    glows_.Surface = assets_.Keep("Glow", glow);
    glow.BaseMap = BeamPicture();
    glow.BaseColor = {0.9f, 0.9f, 0.9f};
    beams_.Surface = assets_.Keep("Beam", glow);
}

void NightLights::LateUpdate() {
    share_ = Nightfall::Lamplight(GetScene().Shared<Nightfall>().Darkness);
    glows_.Clear();
    beams_.Clear();
    pools_.Pools.clear();
    const Camera* camera = Camera::Main(GetScene());
    if (!camera) {
        return;
    }
    right_ = camera->GetNode().Right();
    up_ = camera->GetNode().Up();
    entities_.Visit([&](const Match::ViewEntity& now, const EntityVisual& unit) {
        if (!now.IsAlive || now.IsGarrisoned) {
            return;
        }
        if (unit.Unit() && unit.Unit()->IsAir) {
            LightAircraft(unit);
        } else if (share_ == 0) {
            return;
        } else if (!unit.Unit()) {
            if (now.IsBuilt && now.DefinitionId == "ConstructionYard") {
                LightSky(unit);
            }
        } else {
            if (unit.Unit()->Category == UnitCategory::Vehicle) {
                LightVehicle(unit);
            } else {
                LightSoldier(unit);
            }
            if (now.Team == entities_.ViewerTeam()) {
                LightAround(unit);
            }
        }
    });
}

void NightLights::LightVehicle(const EntityVisual& unit) {
    const Bounds& size = unit.Size();
    const float x = 0.6f * size.Max.x;
    const float y = std::clamp(0.35f * size.Max.y, 0.4f, 1.8f);
    // Barrels reach beyond the lamps.
    const float front = -std::min(-size.Min.z, 1.1f * size.Max.z);
    const float reach = 14 + 2 * unit.Radius();
    if (!unit.IsHidden()) {
        for (const float side : {-x, x}) {
            AddHalo(On(unit, {side, y, front}), 1.1f, Headlight.WithAlpha(share_));
            AddHalo(On(unit, {side, y, size.Max.z}), 0.7f, Taillight.WithAlpha(share_));
        }
    }
    AddPool(On(unit, {0, 2, front - 1}), On(unit, {0, 0, front - reach}), 0.34f * reach, Headlight, 1);
}

void NightLights::LightAircraft(const EntityVisual& unit) {
    const float share = unit.Speed() > SlowestFlight ? 1 : share_;
    if (share == 0) {
        return;
    }
    const Bounds& size = unit.Size();
    // A rotor reaches beyond the wings.
    const float wing = (unit.Unit()->Hovers ? 0.62f : 1) * size.Max.x;
    AddHalo(unit.Root().ToWorld({wing, 0, 0.3f}), 1.6f, PortLight.WithAlpha(share));
    AddHalo(unit.Root().ToWorld({-wing, 0, 0.3f}), 1.6f, StarboardLight.WithAlpha(share));
    if (std::fmod(GetScene().Time().Now * 1.2, 1) < 0.12) {
        AddHalo(unit.Root().ToWorld({0, size.Max.y, 0.8f * size.Max.z}), 1.8f, Color{}.WithAlpha(share));
    }
}

void NightLights::LightSky(const EntityVisual& headquarters) {
    constexpr float Length = 62;
    constexpr float Width = 4.5f;
    const Vector3 foot = headquarters.Top();
    const auto now = static_cast<float>(GetScene().Time().Now);
    for (const float side : {-1.0f, 1.0f}) {
        const Vector3 way =
            Rotation({12 * std::sin(0.31f * now + side), 0, side * (9 + 7 * std::sin(0.23f * now))}) * Vector3(0, 1, 0);
        const Vector3 half = way * (Length / 2);
        const Vector3 across = glm::normalize(glm::cross(way, glm::cross(right_, up_))) * Width;
        beams_.Add(Quad::Around(foot + half, across, half, SkyBeam.WithAlpha(SkyBeam.A * share_)));
    }
    AddHalo(foot, 3, SkyBeam.WithAlpha(0.5f * share_));
}

void NightLights::LightSoldier(const EntityVisual& unit) {
    if (unit.Unit()->WeaponType == WeaponType::Claws) {
        // A dog sees enough; only its eyes shine.
        for (const float side : {-0.2f, 0.2f}) {
            AddHalo(On(unit, {side, 0.8f * unit.Height(), unit.Size().Min.z}), 0.3f, EyeShine.WithAlpha(share_));
        }
        return;
    }
    if (!unit.IsHidden()) {
        AddHalo(On(unit, {0, 0.85f * unit.Height(), -0.4f}), 0.45f, Torch.WithAlpha(share_));
    }
    AddPool(On(unit, {0, 2, -1.5f}), On(unit, {0, 0, -7}), 2.8f, Torch, 0.5f);
}

void NightLights::LightAround(const EntityVisual& unit) {
    // Whoever stands beside them needs no help to find them.
    const float strength = 0.6f * GetScene().Shared<Nightfall>().Overview;
    const Vector3 at = On(unit, {0, unit.Height() + 1, 0});
    AddPool(at, at, 2.2f * unit.Radius() + 4, Lantern, strength);
}

void NightLights::AddHalo(const Vector3& at, float size, const Color& tint) {
    glows_.Add(Quad::Around(at, right_ * (size / 2), up_ * (size / 2), tint));
}

void NightLights::AddPool(const Vector3& from, const Vector3& to, float radius, const Color& tint, float strength) {
    pools_.Pools.push_back(
        {.From = from, .To = to, .Radius = radius, .Radiance = ToLinear(tint) * (strength * share_)});
}

}  // namespace Ordovan::Presentation
