/*
 * Rebuilds the lights of units and buildings each frame from nothing: halos and sky beams as
 * additive quads, pools of light on the ground as entries in a list. LateUpdate first works out
 * how strong lamps are, empties the three outputs, gathers the walls of buildings and takes the
 * camera's axes; then it visits the entities and hands them to the Light methods. Those end in
 * AddHalo, AddBeam and AddPool, which rely on the share, walls and axes of the same frame, so that
 * order must stay. Beams are cut short at walls through RoomFor.
 */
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
/// Mines are lower, and throw no shadow.
constexpr float LampHeight = 2;

// Turns by the heading alone, unlike Root().ToWorld, so beams and pools keep level with the ground
// whatever pose the root has.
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
    // The same surface goes on as the beam's, so blend and queue set above hold for both; only
    // picture and brightness change.
    glow.BaseMap = BeamPicture();
    glow.BaseColor = {0.9f, 0.9f, 0.9f};
    beams_.Surface = assets_.Keep("Beam", glow);
}

void NightLights::LateUpdate() {
    share_ = Nightfall::Lamplight(GetScene().Shared<Nightfall>().Darkness);
    // Emptied before the camera is looked for, so that without one nothing of the last frame stays
    // lit.
    glows_.Clear();
    beams_.Clear();
    pools_.Pools.clear();
    const Camera* camera = Camera::Main(GetScene());
    if (!camera) {
        return;
    }
    // A pass of its own, since a beam may meet a building that is visited after the unit. With no
    // lamplight no beam is drawn, and the list stays empty.
    walls_.clear();
    if (share_ > 0) {
        entities_.Visit([&](const Match::ViewEntity& now, const EntityVisual& building) {
            // What has no Unit() is a building here. Those no higher than the lamps let beams pass
            // over them.
            if (!building.Unit() && now.IsAlive && building.Height() > LampHeight) {
                // Yards are wider than what stands on them.
                const Vector3 half = 0.4f * building.Size().Size();
                // Half the size would be 0.5: a yard 10 wide counts as 8, from 4 on one side of
                // its middle to 4 on the other.
                walls_.emplace_back(Vector2(building.Place().x, building.Place().z), Vector2(half.x, half.z));
            }
        });
    }
    eye_ = camera->GetNode().Position();
    right_ = camera->GetNode().Right();
    up_ = camera->GetNode().Up();
    entities_.Visit([&](const Match::ViewEntity& now, const EntityVisual& unit) {
        if (!now.IsAlive || now.IsGarrisoned) {
            return;
        }
        // Asked before the share, because aircraft in flight are lit by day as well; the rest ends
        // at a share of zero.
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
            // Reached by vehicles and soldiers alone: buildings and aircraft stand in no pool of
            // their own.
            if (now.Team == entities_.ViewerTeam()) {
                LightAround(unit);
            }
        }
    });
}

// A hidden vehicle loses its halos but keeps its beam on the ground. With a radius of 2 the beam
// reaches 14 + 4 = 18.
void NightLights::LightVehicle(const EntityVisual& unit) {
    const VehicleLamps& lamps = unit.Lamps();
    const float reach = 14 + 2 * unit.Radius();
    if (!unit.IsHidden()) {
        // The first factor mirrors the lamp across the middle, the second leaves it as it is, so
        // one stored place serves left and right.
        for (const Vector3& side : {Vector3(-1, 1, 1), Vector3(1)}) {
            AddHalo(unit.Root().ToWorld(side * lamps.Front), 1.1f, Headlight.WithAlpha(share_));
            AddHalo(unit.Root().ToWorld(side * lamps.Back), 0.7f, Taillight.WithAlpha(share_));
        }
    }
    // From above, many in a row would lay stripes over the land: there, they are wide and soft.
    const float above = GetScene().Shared<Nightfall>().Overview;
    // Forward is -Z, so the beam starts one unit ahead of the lamps. Seen from the ground it has
    // width 0.34 and full strength, in full overview 0.58 and 0.6.
    AddBeam(unit, lamps.Front.z - 1, reach, 0.34f + 0.24f * above, Headlight, 1 - 0.4f * above);
}

void NightLights::LightAircraft(const EntityVisual& unit) {
    // In flight the lights are at full strength at any hour; on the ground or hovering they follow
    // the lamplight and go out with it.
    const float share = unit.Speed() > SlowestFlight ? 1 : share_;
    if (share == 0) {
        return;
    }
    // A rotor reaches beyond the wings.
    const Vector3 wing = unit.Unit()->Hovers ? Vector3(0.62f * unit.Size().Max.x, 0, 0.3f) : unit.Lamps().Tip;
    // From high above, a dark aircraft over a dark base would be overlooked: there they are larger. By day they are
    // sparks, and so they are for whoever follows it.
    const float far = glm::smoothstep(20.0f, 70.0f, glm::distance(eye_, unit.Place()));
    // Uses share_, not share, so it is zero by day even in flight. At night in full overview, 45
    // away, smoothstep gives 0.5 and the halo grows from 1.6 to 2.8.
    const float above = GetScene().Shared<Nightfall>().Overview * share_ * far;
    const float halo = 1.6f + 2.4f * above;
    AddHalo(unit.Root().ToWorld(wing), halo, PortLight.WithAlpha(share));
    AddHalo(unit.Root().ToWorld({-wing.x, wing.y, wing.z}), halo, StarboardLight.WithAlpha(share));
    // 1.2 flashes a second, each lit for 0.12 of its turn, which is a tenth of a second. The
    // scene's clock drives it, so aircraft flash together.
    if (std::fmod(GetScene().Time().Now * 1.2, 1) < 0.12) {
        AddHalo(unit.Root().ToWorld(unit.Lamps().Fin), 1.8f + 5 * above, Color{}.WithAlpha(share));
    }
}

void NightLights::LightSky(const EntityVisual& headquarters) {
    constexpr float Length = 62;
    constexpr float Width = 4.5f;
    const Vector3 foot = headquarters.Root().FindChild("Body/Searchlight")->Position();
    const auto now = static_cast<float>(GetScene().Time().Now);
    for (const float side : {-1.0f, 1.0f}) {
        // Each beam leans 2 to 16 degrees to its own side and swings up to 12 fore and aft. Adding
        // the side to the phase keeps the two from swinging in step.
        const Vector3 way =
            Rotation({12 * std::sin(0.31f * now + side), 0, side * (9 + 7 * std::sin(0.23f * now))}) * Vector3(0, 1, 0);
        const Vector3 half = way * (Length / 2);
        // Square to both the beam and the line of sight, so the flat quad turns about its own
        // length to face the camera. This is half the width: the beam is 9 across.
        const Vector3 across = glm::normalize(glm::cross(way, glm::cross(right_, up_))) * Width;
        beams_.Add(Quad::Around(foot + half, across, half, SkyBeam.WithAlpha(SkyBeam.A * share_)));
    }
    AddHalo(foot, 3, SkyBeam.WithAlpha(0.5f * share_));
}

// A hidden soldier still throws a beam, but gets no halo, since the brow is then not looked up. A
// model without a brow is treated the same way.
void NightLights::LightSoldier(const EntityVisual& unit) {
    // Dogs see enough; only their eyes shine.
    const bool isDog = unit.Unit()->WeaponType == WeaponType::Claws;
    if (!isDog) {
        AddBeam(unit, -1.5f, 5.5f, 0.5f, Torch, 0.5f);
    }
    const Node* brow = unit.IsHidden() ? nullptr : unit.Root().FindChild("Torso/Brow");
    if (!brow) {
        return;
    }
    if (isDog) {
        for (const float side : {-0.18f, 0.18f}) {
            AddHalo(brow->ToWorld({side, 0, 0}), 0.3f, EyeShine.WithAlpha(share_));
        }
    } else {
        AddHalo(brow->Position(), 0.45f, Torch.WithAlpha(share_));
    }
}

void NightLights::LightAround(const EntityVisual& unit) {
    // Whoever stands beside them needs no help to find them.
    const float strength = 0.6f * GetScene().Shared<Nightfall>().Overview;
    // Both ends of the pool are this one point, which makes it round.
    const Vector3 at = On(unit, {0, unit.Height() + 1, 0});
    AddPool(at, at, 2.2f * unit.Radius() + 4, Lantern, strength);
}

// Cuts the way with each box, seen from above. From (0, 0) along (0, -1), a box around (0, -10)
// with half size (2, 2) is entered at 8 and left at 12, so a reach of 18 becomes 8. The way must
// be level and of length one, or the result is no distance on the ground.
float NightLights::RoomFor(const Vector3& from, const Vector3& way, float reach) const {
    const Vector2 start(from.x, from.z);
    const Vector2 step(way.x, way.z);
    for (const auto& [middle, half] : walls_) {
        const Vector2 off = middle - start;
        // Too far off to be touched, whatever the direction.
        if (glm::length(off) > reach + glm::length(half)) {
            continue;
        }
        // Where it passes the nearer and the farther of two opposite walls.
        const Vector2 safe = glm::mix(step, Vector2(1e-5f), glm::lessThan(glm::abs(step), Vector2(1e-5f)));
        const Vector2 a = (off - half) / safe;
        const Vector2 b = (off + half) / safe;
        const float enters = std::max(std::min(a.x, b.x), std::min(a.y, b.y));
        const float leaves = std::min(std::max(a.x, b.x), std::max(a.y, b.y));
        // A negative entry means the box lies behind or the start is within it; neither shortens
        // the beam, so a unit beside its own wall keeps its light.
        if (enters > 0 && enters < leaves) {
            reach = std::min(reach, enters);
        }
    }
    return reach;
}

// The pool widens with its length, so a wall shortens and narrows it together. Reach 18 and width
// 0.34 ask for 24.12 of room; with a wall at 8, length is 5.97 and radius 2.03, which end at 8.
void NightLights::AddBeam(const EntityVisual& unit, float front, float reach, float width, const Color& tint,
                          float strength) {
    const Vector3 from = On(unit, {0, LampHeight, front});
    const Vector3 way = Rotation({0, unit.Heading(), 0}) * Vector3(0, 0, -1);
    // Its end is round, and reaches on by its width.
    const float length = RoomFor(from, way, reach * (1 + width)) / (1 + width);
    AddPool(from, from + way * length, width * length, tint, strength);
}

// The tint's alpha must already hold the share of light, unlike in AddPool. The shift toward the
// eye is a quarter of the size, 0.275 for a headlight of 1.1.
void NightLights::AddHalo(const Vector3& at, float size, const Color& tint) {
    // A little nearer to the eye than what it sits on, which would cut it.
    const Vector3 before = at + glm::cross(up_, right_) * (size / 4);
    glows_.Add(Quad::Around(before, right_ * (size / 2), up_ * (size / 2), tint));
}

// The share of lamplight is multiplied in here, so callers pass a strength without it. The tint is
// made linear first, as radiance is.
void NightLights::AddPool(const Vector3& from, const Vector3& to, float radius, const Color& tint, float strength) {
    pools_.Pools.push_back(
        {.From = from, .To = to, .Radius = radius, .Radiance = ToLinear(tint) * (strength * share_)});
}

}  // namespace Ordovan::Presentation
