#include "Presentation/Effects/ImpactEffects.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Content/Model.h"
#include "Definitions/UnitDefinitions.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Units/EntityView.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Core::CombatReadoutKind;
using Core::EntityKind;
using Core::ProjectedReadoutDto;
using Core::ViewProjection;

namespace {

constexpr std::size_t MaxFlights = 96;
/// More in one picture than anybody could tell apart.
constexpr std::size_t MaxReadouts = 64;
/// Where a body is hit when it isn't drawn.
constexpr float BodyHeight = 1.6f;

std::optional<Vector3> PointOf(const std::optional<Core::WorldPosition>& place) {
    if (!place || !place->IsFinite()) {
        return std::nullopt;
    }
    return Vector3(place->X, std::max(place->Y, 0.0) + BodyHeight, place->Z);
}

/// Width and length of what is drawn in flight.
Vector2 SizeOf(Missile missile) {
    switch (missile) {
        case Missile::Bullet:
            return {0.12f, 3.5f};
        case Missile::Shell:
            return {0.3f, 3};
        case Missile::Rocket:
            return {0.4f, 1.8f};
        case Missile::Grenade:
            return {0.4f, 0.5f};
        default:
            return {0.9f, 2.6f};
    }
}

Color ColorOf(Missile missile) {
    switch (missile) {
        case Missile::Bullet:
            return {1.8f, 1.5f, 0.8f};
        case Missile::Shell:
            return {2, 1.4f, 0.6f};
        case Missile::Rocket:
            return Color::Hex(0xD8D2C4);
        default:
            return Color::Hex(0x3C4034);
    }
}

}  // namespace

ImpactEffects::ImpactEffects(Node& node, EntityView& entities)
    : Component(node), entities_(entities), puffs_(node), tracer_("Tracer", MaterialRole::Unlit) {}

void ImpactEffects::Present(const ViewProjection& view) {
    const std::size_t count = std::min(view.Readouts->size(), MaxReadouts);
    for (std::size_t i = 0; i < count; ++i) {
        const ProjectedReadoutDto& event = (*view.Readouts)[i];
        if (event.Kind == CombatReadoutKind::Shot) {
            ShowShot(event, view.ServerTime);
        } else if (event.Kind == CombatReadoutKind::Destroyed) {
            ShowLoss(event);
        }
    }
}

void ImpactEffects::ShowShot(const ProjectedReadoutDto& shot, double matchTime) {
    const WeaponLook& look = LookOfWeapon(shot.Weapon);
    auto from = shot.Attacker ? entities_.TryGetAnchor(*shot.Attacker, Anchor::Muzzle) : std::nullopt;
    from = from ? from : PointOf(shot.Origin);
    // A bomb falls where its target was.
    const bool follows = shot.Target && look.Flies != Missile::Bomb;
    auto to = follows ? entities_.TryGetAnchor(*shot.Target) : std::nullopt;
    to = to ? to : PointOf(shot.Position);
    if (shot.Attacker) {
        entities_.NotifyShot(*shot.Attacker);
    }
    if (!from || !to || glm::distance(*from, *to) < 0.5f) {
        if (to) {
            Burst(*to, look.Impact);
        }
        return;
    }
    const Vector3 way = *to - *from;
    if (look.Flash > 0) {
        puffs_.Burst(Puff::Flash, *from, 3, look.Flash, way);
    }
    if (look.Flash > 1) {
        puffs_.Burst(Puff::Smoke, *from, 3, 0.5f, way);
    }
    if (shot.Weapon == "Flame") {
        puffs_.Burst(Puff::Flame, *from, 26, 1, way);
    }
    const double seconds = shot.ImpactAt ? *shot.ImpactAt - matchTime : glm::length(way) / look.Speed;
    Launch(look, *from, *to, look.Flies == Missile::None ? 0 : seconds);
}

void ImpactEffects::ShowLoss(const ProjectedReadoutDto& loss) {
    const auto shown = loss.Target ? entities_.TryGetAnchor(*loss.Target) : std::nullopt;
    const auto at = shown ? shown : PointOf(loss.Position);
    if (!at) {
        return;
    }
    const auto victim = loss.Target ? entities_.LastSeen(*loss.Target) : nullptr;
    const UnitDefinition* unit = victim ? UnitDefinitions::TryGet(victim->DefinitionId) : nullptr;
    if (unit && unit->Category == UnitCategory::Infantry) {
        puffs_.Burst(Puff::Dust, *at, 6);
        return;
    }
    if (loss.Target && loss.Target->Kind == EntityKind::Building) {
        Collapse(*at, std::max(entities_.RadiusOf(*loss.Target), 4.0f));
        return;
    }
    Burst(*at, 2.6f);
    puffs_.Burst(Puff::Debris, *at, 16);
    puffs_.Burst(Puff::Smoke, *at, 8, 1.6f);
}

void ImpactEffects::Collapse(const Vector3& middle, float radius) {
    // All over its ground, so that the dust settles where it stood.
    constexpr int Blasts = 6;
    Burst(middle, radius * 0.5f);
    puffs_.Burst(Puff::Debris, middle, 40, 2);
    for (int i = 0; i < Blasts; ++i) {
        const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / Blasts;
        const Vector3 at = middle + Vector3(std::cos(angle), -0.3f, std::sin(angle)) * (radius * 0.6f);
        puffs_.Burst(Puff::Fire, at, 5, radius * 0.3f);
        puffs_.Burst(Puff::Smoke, at, 6, radius * 0.35f);
        puffs_.Burst(Puff::Dust, at, 8, radius * 0.5f);
    }
}

void ImpactEffects::Burst(const Vector3& at, float size) {
    if (size <= 0) {
        return;
    }
    puffs_.Burst(Puff::Sparks, at, size > 1 ? 8 : 3, std::min(size, 1.5f));
    if (size > 1) {
        puffs_.Burst(Puff::Fire, at, 7, size * 0.6f);
        puffs_.Burst(Puff::Smoke, at, 4, size * 0.5f);
    } else {
        puffs_.Burst(Puff::Dust, at, 1, size);
    }
}

ImpactEffects::Flight& ImpactEffects::FreeFlight() {
    const auto free = std::ranges::find(flights_, false, &Flight::Flies);
    if (free != flights_.end()) {
        return *free;
    }
    if (flights_.size() < MaxFlights) {
        auto& body = GetNode().AddChild("Missile").Add<MeshRenderer>(Mesh::Cube(), tracer_);
        body.Shadows = ShadowCasting::Off;
        return flights_.emplace_back(Flight{.Body = &body});
    }
    // The one that would land next is missed least.
    return *std::ranges::min_element(flights_, {}, &Flight::End);
}

void ImpactEffects::Launch(const WeaponLook& look, const Vector3& from, const Vector3& to, double seconds) {
    if (seconds <= 0) {
        Burst(to, look.Impact);
        return;
    }
    const double now = GetScene().Time().Now;
    Flight& flight = FreeFlight();
    flight = {flight.Body, look, from, to, now, now + seconds, true};
    const Vector2 size = SizeOf(look.Flies);
    Node& node = flight.Body->GetNode();
    node.SetLocalScale({size.x, size.x, size.y});
    node.SetLocalPosition(from);
    flight.Body->SetTint(ColorOf(look.Flies));
    flight.Body->SetEnabled(true);
}

void ImpactEffects::Fly(Flight& flight, double now) {
    if (now >= flight.End) {
        flight.Flies = false;
        flight.Body->SetEnabled(false);
        Burst(flight.To, flight.Look.Impact);
        return;
    }
    const auto share = static_cast<float>((now - flight.Start) / (flight.End - flight.Start));
    const float height = flight.Look.Arc * glm::distance(flight.From, flight.To);
    const Vector3 before = flight.Body->GetNode().LocalPosition();
    const Vector3 at = glm::mix(flight.From, flight.To, share) + Vector3(0, 4 * height * share * (1 - share), 0);
    const Vector3 way = share > 0 ? at - before : flight.To - flight.From;
    if (glm::length(way) > 1e-4f) {
        const Vector3 up = std::abs(way.y) > 0.99f * glm::length(way) ? Vector3(0, 0, 1) : Vector3(0, 1, 0);
        flight.Body->GetNode().SetLocalPose(at, glm::quatLookAtLH(glm::normalize(way), up));
    }
    if (flight.Look.Flies == Missile::Rocket) {
        puffs_.Burst(Puff::Smoke, at, 1, 0.4f);
    }
}

void ImpactEffects::Update() {
    const double now = GetScene().Time().Now;
    for (Flight& flight : flights_) {
        if (flight.Flies) {
            Fly(flight, now);
        }
    }
}

int ImpactEffects::FlyingCount() const {
    return static_cast<int>(std::ranges::count(flights_, true, &Flight::Flies));
}

void ImpactEffects::ResetMatchLifecycle() {
    for (Flight& flight : flights_) {
        flight.Flies = false;
        flight.Body->SetEnabled(false);
    }
    puffs_.Clear();
}

}  // namespace Ordovan::Presentation
