#include "Presentation/Effects/NightLights.h"

#include <algorithm>

#include "Engine/Render/Components/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Effects/Kit/EffectPictures.h"
#include "Presentation/Quality/GraphicsQuality.h"
#include "Presentation/Units/EntityView.h"
#include "Presentation/Units/EntityVisual.h"
#include "Presentation/World/Ground/GroundLevels.h"
#include "Presentation/World/Sky/Daylight.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// Real lights, by quality; everybody else only glows.
constexpr std::size_t MostLamps[] = {0, 10, 24};

constexpr Color Headlight = Color::Hex(0xFFF0D0);
constexpr Color Taillight = Color::Hex(0xFF2A1A);
constexpr Color Torch = Color::Hex(0xD8E8FF);
/// Of the viewer's own: warm, against the blue of the night.
constexpr Color Lantern = Color::Hex(0xFFE9CC);
constexpr Color SkyBeam = Color::Hex(0xC8DCFF, 0.2f);
constexpr Color EyeShine = Color::Hex(0xFFC860);
constexpr Color PortLight = Color::Hex(0xFF2820);
constexpr Color StarboardLight = Color::Hex(0x30FF50);

Vector3 On(const EntityVisual& unit, const Vector3& at) {
    return unit.Place() + Rotation({0, unit.Heading(), 0}) * at;
}

}  // namespace

NightLights::NightLights(Node& node, const EntityView& entities)
    : Component(node),
      entities_(entities),
      glows_(node.AddChild("Glows").Add<QuadRenderer>(Handle<Material>())),
      beams_(node.AddChild("Headlights").Add<QuadRenderer>(Handle<Material>())) {
    Surface glow(MaterialRole::Particle);
    glow.SetBlend(BlendMode::Additive);
    glow.BaseMap = GlowPicture();
    glow.BaseColor = {1.6f, 1.6f, 1.6f};
    glow.Queue = RenderQueue::Transparent + 5;
    glows_.Surface = assets_.Keep("Glow", glow);
    glow.BaseMap = HeadlightPicture();
    glow.BaseColor = {0.9f, 0.9f, 0.9f};
    beams_.Surface = assets_.Keep("Headlight", glow);
}

void NightLights::LateUpdate() {
    share_ = Nightfall::Lamplight(GetScene().Shared<Nightfall>().Darkness);
    const Camera* camera = Camera::Main(GetScene());
    if (share_ == 0 || !camera) {
        if (!glows_.Quads().empty() || !lamps_.empty()) {
            glows_.Clear();
            beams_.Clear();
            std::ranges::for_each(lamps_, [](Light* lamp) { lamp->GetNode().Destroy(); });
            lamps_.clear();
        }
        return;
    }
    glows_.Clear();
    beams_.Clear();
    candidates_.clear();
    const Node& eye = camera->GetNode();
    right_ = eye.Right();
    up_ = eye.Up();
    const Vector3 focus = eye.Position() + eye.Forward() * (eye.Position().y / std::max(-eye.Forward().y, 0.1f));
    entities_.Visit([&](const Match::ViewEntity& now, const EntityVisual& unit) {
        if (!now.IsAlive || now.IsGarrisoned) {
            return;
        }
        if (!unit.Unit()) {
            if (now.IsBuilt && now.DefinitionId == "ConstructionYard") {
                LightSky(unit);
            }
            return;
        }
        if (unit.Unit()->IsAir) {
            LightAircraft(unit);
        } else if (unit.Unit()->Category == UnitCategory::Vehicle) {
            LightVehicle(unit);
        } else {
            LightSoldier(unit);
        }
        if (now.Team == entities_.ViewerTeam() && !unit.Unit()->IsAir) {
            const float size = 2.2f * unit.Radius() + 2;
            AddPool(glows_, On(unit, {0, 0, size}), On(unit, {0, 0, -size}), size, Lantern.WithAlpha(0.16f));
            candidates_.push_back({glm::distance(unit.Place(), focus), unit.Place() + Vector3(0, unit.Height() + 3, 0),
                                   8 + 1.6f * unit.Radius()});
        }
    });
    PlaceLamps();
}

void NightLights::LightVehicle(const EntityVisual& unit) {
    const Bounds& size = unit.Size();
    const float x = 0.6f * size.Max.x;
    const float y = std::clamp(0.35f * size.Max.y, 0.4f, 1.8f);
    // Barrels reach beyond the lamps.
    const float front = -std::min(-size.Min.z, 1.1f * size.Max.z);
    const float reach = 10 + 1.6f * unit.Radius();
    for (const float side : {-x, x}) {
        AddHalo(On(unit, {side, y, front}), 1.1f, Headlight);
        AddHalo(On(unit, {side, y, size.Max.z}), 0.7f, Taillight);
    }
    AddPool(beams_, On(unit, {0, 0, front}), On(unit, {0, 0, front - 1.4f * reach}), 0.45f * reach,
            Headlight.WithAlpha(0.17f));
}

void NightLights::LightAircraft(const EntityVisual& unit) {
    const Bounds& size = unit.Size();
    // A rotor reaches beyond the wings.
    const float wing = (unit.Unit()->Hovers ? 0.62f : 1) * size.Max.x;
    AddHalo(unit.Root().ToWorld({wing, 0, 0.3f}), 1.6f, PortLight);
    AddHalo(unit.Root().ToWorld({-wing, 0, 0.3f}), 1.6f, StarboardLight);
    if (std::fmod(GetScene().Time().Now * 1.2, 1) < 0.12) {
        AddHalo(unit.Root().ToWorld({0, size.Max.y, 0.8f * size.Max.z}), 1.8f, {1, 1, 1});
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
    AddHalo(foot, 3, SkyBeam.WithAlpha(0.5f));
}

void NightLights::LightSoldier(const EntityVisual& unit) {
    if (unit.Unit()->WeaponType == WeaponType::Claws) {
        // A dog sees enough; only its eyes shine.
        for (const float side : {-0.2f, 0.2f}) {
            AddHalo(On(unit, {side, 0.8f * unit.Height(), unit.Size().Min.z}), 0.3f, EyeShine);
        }
        return;
    }
    AddHalo(On(unit, {0, 0.85f * unit.Height(), -0.4f}), 0.45f, Torch);
    // A soft spot on the ground: from above, a beam as narrow as theirs is a white smear.
    AddPool(glows_, On(unit, {0, 0, -0.6f}), On(unit, {0, 0, -7.4f}), 2.8f, Headlight.WithAlpha(0.15f));
}

void NightLights::AddHalo(const Vector3& at, float size, const Color& tint) {
    glows_.Add(Quad::Around(at, right_ * (size / 2), up_ * (size / 2), tint.WithAlpha(tint.A * share_)));
}

void NightLights::AddPool(QuadRenderer& on, const Vector3& from, const Vector3& to, float width, const Color& tint) {
    const Vector3 half = (to - from) * 0.5f;
    const Vector3 side = glm::normalize(glm::cross(half, Vector3(0, 1, 0))) * width;
    Vector3 middle = (from + to) * 0.5f;
    middle.y += GroundLevels::Markers;
    on.Add(Quad::Around(middle, side, half, tint.WithAlpha(tint.A * share_)));
}

void NightLights::PlaceLamps() {
    const std::size_t most = std::min(MostLamps[static_cast<std::size_t>(CurrentTier(GetScene()))], candidates_.size());
    std::ranges::partial_sort(candidates_, candidates_.begin() + static_cast<std::ptrdiff_t>(most), {},
                              &Candidate::Distance);
    while (lamps_.size() < most) {
        lamps_.push_back(&GetNode().AddChild("Lamp").Add<Light>(LightKind::Point));
        lamps_.back()->Tint = Lantern;
    }
    for (std::size_t i = 0; i < lamps_.size(); ++i) {
        lamps_[i]->SetEnabled(i < most);
        if (i < most) {
            lamps_[i]->GetNode().SetLocalPosition(candidates_[i].At);
            lamps_[i]->Range = candidates_[i].Range;
            lamps_[i]->Intensity = 9 * share_;
        }
    }
}

}  // namespace Ordovan::Presentation
