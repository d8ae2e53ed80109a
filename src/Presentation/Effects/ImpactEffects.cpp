/*
 * Turns the readouts of a picture into effects. Present sends each shot through ShowShot, which
 * finds both ends, shows the muzzle and launches a flight, while hits and losses are shown at once
 * where they happened. Update moves the flights on the scene's clock until Fly lands them and
 * their blast goes off. Flights and their bodies are kept in flights_ and used again, so a record
 * is only valid to read as a missile while Flies is set.
 */
#include "Presentation/Effects/ImpactEffects.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "Base/Enums.h"
#include "Content/Model.h"
#include "Definitions/UnitDefinitions.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Effects/Crashes.h"
#include "Presentation/Effects/Kit/EffectKit.h"
#include "Presentation/Effects/Rubble.h"
#include "Presentation/Units/EntityView.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Match::CombatReadoutKind;
using Match::DamageCause;
using Match::EntityKind;
using Match::ProjectedReadout;
using Match::ViewProjection;

namespace {

// Also the most bodies that are ever added to the scene, as each stays with its flight.
constexpr std::size_t MaxFlights = 96;
/// More shots in one picture than anybody could tell apart.
constexpr std::size_t MaxShots = 64;
/// Where a body is hit when it isn't drawn.
constexpr float BodyHeight = 1.6f;
constexpr int FlameGushes = 12;
constexpr float UnitsBetweenPuffs = 1.3f;
// Nothing comes back for a place that is unset or not finite, so callers must be ready to show
// nothing. Heights below the ground count as 0: a Y of -2 gives 1.6.
std::optional<Vector3> PointOf(const std::optional<Match::WorldPosition>& place) {
    if (!place || !place->IsFinite()) {
        return std::nullopt;
    }
    return Vector3(place->X, std::max(place->Y, 0.0) + BodyHeight, place->Z);
}

/// How a missile looks: bullets and shells only glow.
struct MissileLook {
    /// Width and length of its body; 0 has none.
    Vector2 Size{0};
    Color Tint{};
    const Gunfire::Tracer* Glow = nullptr;
};

// Rows stand in the order of Missile's values, so a new missile needs its row at the same place. A
// row without Glow leaves no tracer.
const MissileLook& LookOf(Missile missile) {
    static const EnumTable<Missile, MissileLook> Looks{{{},
                                                        {.Glow = &Gunfire::Bullet},
                                                        {.Glow = &Gunfire::Shell},
                                                        {{0.4f, 1.8f}, Color::Hex(0xD8D2C4), &Gunfire::Rocket},
                                                        {{0.4f, 0.5f}, Color::Hex(0x3C4034)},
                                                        {{0.9f, 2.6f}, Color::Hex(0x3C4034)}}};
    return Looks[missile];
}

}  // namespace

// All bodies share hull_ and differ only in the tint that Launch sets.
ImpactEffects::ImpactEffects(Node& node, EntityView& entities, EffectKit& kit)
    : Component(node),
      entities_(entities),
      kit_(kit),
      rubble_(node.AddChild("Rubble").Add<Rubble>(kit)),
      crashes_(node.AddChild("Crashes").Add<Crashes>(kit)),
      hull_("Missile", MaterialRole::Lit) {}

void ImpactEffects::Present(const ViewProjection& view) {
    // The distance comes first in the pair, because the choice below compares pairs by it.
    std::vector<std::pair<float, const ProjectedReadout*>> shots;
    for (const ProjectedReadout& event : *view.Readouts) {
        if (event.Kind == CombatReadoutKind::Shot) {
            const auto at = PointOf(event.Origin ? event.Origin : event.Position);
            // A shot without a usable place counts as nearest and is kept, since ShowShot may
            // still find its ends from the units.
            shots.emplace_back(at ? kit_.DistanceFromView(*at) : 0, &event);
        }
    }
    if (shots.size() > MaxShots) {
        // Brings the 64 nearest to the front without sorting them, which is enough for the cut
        // that follows.
        std::ranges::nth_element(shots, shots.begin() + MaxShots);
        shots.resize(MaxShots);
    }
    for (const auto& [distance, shot] : shots) {
        ShowShot(*shot, view.ServerTime);
    }
    // Hits and losses have no such limit: leaving out a loss would let a unit vanish without a
    // sign.
    for (const ProjectedReadout& event : *view.Readouts) {
        if (event.Kind == CombatReadoutKind::Hit) {
            ShowHazard(event);
        } else if (event.Kind == CombatReadoutKind::Destroyed) {
            ShowLoss(event);
        }
    }
}

// Each end takes the best place there is. The start is the shooter's muzzle, or else the origin;
// the end is the target as it is drawn now, then the end of the shot, then its position.
void ImpactEffects::ShowShot(const ProjectedReadout& shot, double matchTime) {
    const auto shooter = shot.Attacker ? entities_.LastSeen(*shot.Attacker) : nullptr;
    WeaponLook look = LookOfShot(shot.Cause, shooter.get());
    auto from = shot.Attacker ? entities_.TryGetAnchor(*shot.Attacker, Anchor::Muzzle) : std::nullopt;
    from = from ? from : PointOf(shot.Origin);
    // A bomb falls where its target was.
    const bool follows = shot.Target && look.Flies != Missile::Bomb;
    auto to = follows ? entities_.TryGetAnchor(*shot.Target) : std::nullopt;
    const std::optional<Match::WorldPosition> end = EndOf(shot);
    to = to ? to : PointOf(end ? end : shot.Position);
    if (shot.Attacker) {
        entities_.NotifyShot(*shot.Attacker);
    }
    // Without two ends, or with both nearly in one place, there is no way to show. The blast at
    // the end still goes off if that end is known.
    if (!from || !to || glm::distance(*from, *to) < 0.5f) {
        if (to) {
            Land(look, *to);
        }
        return;
    }
    // The position only gives the direction here. From 10 to 14 along an axis becomes 10 to 30,
    // and size 0 keeps Land from showing a blast out there.
    if (!end && shot.Position) {
        constexpr float OutOfSight = 5;
        to = *from + OutOfSight * (*to - *from);
        look.Size = 0;
    }
    const Vector3 way = *to - *from;
    ShowMuzzle(shot, look, *from, way);
    // Only the time left is passed on, so the clocks of match and scene needn't agree. An impact
    // already past gives 0 or less, and Launch then lands it at once.
    const double seconds = shot.ImpactAt ? *shot.ImpactAt - matchTime : glm::length(way) / look.Speed;
    Launch(look, *from, *to, look.Flies == Missile::None ? 0 : seconds);
}

void ImpactEffects::ShowMuzzle(const ProjectedReadout& shot, const WeaponLook& look, const Vector3& at,
                               const Vector3& way) {
    if (shot.Cause == DamageCause::Flame) {
        // One stream that goes on for a while.
        for (int gush = 0; gush < FlameGushes; ++gush) {
            // The values are copied, as the references are gone by the time the kit runs this. The
            // last gush starts after 0.44 seconds, just before the light below has faded.
            kit_.After(0.04 * gush, [this, at, way] { kit_.Smoke.Burst(Puff::Flame, at, 6, 1, way); });
        }
        kit_.Lights.Flash(at + 0.4f * way, {.Range = 16, .Intensity = 40, .Seconds = 0.5f});
    }
    // From inside the shooter the flash would fill the view. The stream of flame above is shown
    // even then.
    if (look.Flash <= 0 || (shot.Attacker && entities_.IsSeenFromWithin(*shot.Attacker))) {
        return;
    }
    kit_.Guns.Flash(at, way, look.Flash);
    if (look.Flash > 1) {
        // Smoke leaves the barrel, and dust the ground below it.
        kit_.Smoke.Burst(Puff::Smoke, at, 3, 0.45f, way);
        kit_.Smoke.Burst(Puff::Gust, {at.x, 0.5f, at.z}, 5, 0.7f);
    }
    if (kit_.SeesDetail(at)) {
        kit_.Lights.Flash(at, {.Range = 9 + 5 * look.Flash, .Intensity = 26 * look.Flash, .Seconds = 0.09f});
    }
}

void ImpactEffects::ShowHazard(const ProjectedReadout& hit) {
    const auto at = PointOf(hit.Position);
    if (!at) {
        return;
    }
    // Takes off the height that PointOf has added and keeps half a unit above the ground.
    const Vector3 ground(at->x, at->y - BodyHeight + 0.5f, at->z);
    // A hit from this cause that carries damage shows nothing here; the same goes for the supply
    // blast below, but not for lightning.
    if (hit.Cause == DamageCause::BlueBlast && hit.Damage <= 0) {
        kit_.Explode(Blast::Crystal, ground);
    } else if (hit.Cause == DamageCause::Lightning) {
        kit_.Explode(Blast::Crystal, ground, 0.6f);
    } else if (hit.Cause == DamageCause::SupplyBlast && hit.Damage <= 0) {
        kit_.Explode(Blast::Fuel, ground, 1.1f);
        kit_.Ignite(ground, 1.2f, 14);
    }
}

// Prefers the place where the target is drawn to the one in the readout. Popped decoys and crushed
// bodies are dealt with first, so they neither burst nor fall like other units.
void ImpactEffects::ShowLoss(const ProjectedReadout& loss) {
    const auto shown = loss.Target ? entities_.TryGetAnchor(*loss.Target) : std::nullopt;
    const auto at = shown ? shown : PointOf(loss.Position);
    if (!at) {
        return;
    }
    const auto victim = loss.Target ? entities_.LastSeen(*loss.Target) : nullptr;
    if (loss.Cause == DamageCause::DecoyPop) {
        kit_.Smoke.Burst(Puff::Dust, *at, 14, 1.6f);
        kit_.Smoke.Burst(Puff::Debris, *at, 12, 0.8f);
    } else if (loss.Cause == DamageCause::Crush) {
        kit_.Smoke.Burst(Puff::Dust, *at, 9, 0.7f);
        kit_.Marks.Scorch({at->x, 0, at->z}, 1.3f);
    } else if (victim) {
        ShowLoss(*victim, *at);
    } else {
        // Nothing is known of what was lost, so it bursts like a vehicle of common size.
        kit_.Explode(Blast::Vehicle, *at);
    }
}

// Chooses the end by what the victim was. Whatever has no unit definition and is no building ends
// in the last branch.
void ImpactEffects::ShowLoss(const Match::ViewEntity& victim, const Vector3& at) {
    const Node& model = *entities_.VisualRoot(victim.Key);
    const float radius = entities_.RadiusOf(victim.Key);
    const UnitDefinition* unit = UnitDefinitions::TryGet(victim.DefinitionId);
    if (victim.Key.Kind == EntityKind::Building) {
        rubble_.Collapse(model, std::max(radius, 3.0f), static_cast<std::uint32_t>(victim.Key.Id));
    } else if (unit && unit->Category == UnitCategory::Infantry) {
        kit_.Smoke.Burst(Puff::Dust, at, 5, 0.6f);
    } else if (unit && unit->IsAir) {
        crashes_.Fall(model, victim.Key.Id);
    } else {
        // Radius 4.5 gives size 1. A radius of 2 is raised to 0.7 and one of 9 is held at 1.3.
        kit_.Explode(Blast::Vehicle, at, std::clamp(radius / 4.5f, 0.7f, 1.3f));
    }
}

void ImpactEffects::Land(const WeaponLook& look, const Vector3& at) {
    if (look.Size > 0) {
        kit_.Explode(look.Impact, at, look.Size);
    }
}

// Takes an idle flight first, then adds one, and when all 96 are flying takes the one with the
// earliest End. That one's blast is lost, since Launch overwrites it. Adding may move the vector,
// so use the reference before the next call.
ImpactEffects::Flight& ImpactEffects::FreeFlight() {
    const auto free = std::ranges::find(flights_, false, &Flight::Flies);
    if (free != flights_.end()) {
        return *free;
    }
    if (flights_.size() < MaxFlights) {
        auto& body = GetNode().AddChild("Missile").Add<MeshRenderer>(Mesh::Sphere(), hull_);
        body.Shadows = ShadowCasting::Off;
        return flights_.emplace_back(Flight{.Body = &body});
    }
    // The one that would land next is missed least.
    return *std::ranges::min_element(flights_, {}, &Flight::End);
}

void ImpactEffects::Launch(const WeaponLook& look, const Vector3& from, const Vector3& to, double seconds) {
    if (seconds <= 0) {
        Land(look, to);
        return;
    }
    const double now = GetScene().Time().Now;
    Flight& flight = FreeFlight();
    // Replaces everything but the body, so nothing of the last flight stays behind. The trail
    // begins at the muzzle.
    flight = {flight.Body, look, from, to, now, now + seconds, from, true};
    // Must come before FitBody, which reads the place, and before the first Fly, which measures
    // its way from here.
    flight.Body->GetNode().SetLocalPosition(from);
    const MissileLook& shown = LookOf(look.Flies);
    flight.Body->SetTint(shown.Tint);
    flight.Body->SetEnabled(shown.Size.x > 0);
    FitBody(flight);
}

void ImpactEffects::FitBody(Flight& flight) {
    Node& body = flight.Body->GetNode();
    const Vector2 size = LookOf(flight.Look.Flies).Size;
    const float width = size.x * kit_.Guns.ThinnessAt(body.LocalPosition());
    body.SetLocalScale({width, width, size.y});
}

void ImpactEffects::Fly(Flight& flight, double now) {
    // Launch only starts flights with time left, so End lies after Start and the division below is
    // sound.
    if (now >= flight.End) {
        flight.Flies = false;
        flight.Body->SetEnabled(false);
        Land(flight.Look, flight.To);
        return;
    }
    const auto share = static_cast<float>((now - flight.Start) / (flight.End - flight.Start));
    // The curve is 0 at both ends and highest halfway. With Arc 0.25 over 40 units it rises to 10,
    // and a quarter of the way along it is at 7.5.
    const float height = flight.Look.Arc * glm::distance(flight.From, flight.To);
    const Vector3 before = flight.Body->GetNode().LocalPosition();
    const Vector3 at = glm::mix(flight.From, flight.To, share) + Vector3(0, 4 * height * share * (1 - share), 0);
    // The step since the last frame, so that the nose follows the arc. The straight line stands in
    // when there was no step.
    const Vector3 way = share > 0 && at != before ? at - before : flight.To - flight.From;
    if (glm::length(way) > 1e-4f) {
        // An upright way would run along the usual up vector and leave the rotation undefined.
        const Vector3 up = std::abs(way.y) > 0.99f * glm::length(way) ? Vector3(0, 0, 1) : Vector3(0, 1, 0);
        flight.Body->GetNode().SetLocalPose(at, glm::quatLookAtLH(glm::normalize(way), up));
    }
    FitBody(flight);
    if (const Gunfire::Tracer* glow = LookOf(flight.Look.Flies).Glow) {
        kit_.Guns.Trace(at, way, *glow);
    }
    if (flight.Look.Flies == Missile::Rocket) {
        // Puffs lie at even distances whatever the frame rate. After 3 units there are puffs at
        // 1.3 and 2.6, and the last 0.4 counts towards the next frame, because Trail stops at the
        // last puff.
        const float come = glm::distance(flight.Trail, at);
        const Vector3 step = come > 0 ? (at - flight.Trail) * (UnitsBetweenPuffs / come) : Vector3(0);
        for (float left = come; left >= UnitsBetweenPuffs; left -= UnitsBetweenPuffs) {
            flight.Trail += step;
            kit_.Smoke.Burst(Puff::Exhaust, flight.Trail, 1, 1.1f);
        }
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

}  // namespace Ordovan::Presentation
