#include "Presentation/Field/Casualties.h"

#include <algorithm>
#include <array>

#include "Base/Enums.h"
#include "Definitions/UnitDefinitions.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Quality/GraphicsQuality.h"
#include "Presentation/Units/EntityView.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Match::DamageCause;
using Match::ViewEntity;

namespace {

constexpr EnumTable<RenderQuality, std::size_t> MostBodies{{8, 24, 40}};
constexpr double FallSeconds = 0.55;
constexpr double FlightSeconds = 0.9;
constexpr double RestSeconds = 9;
constexpr double SinkSeconds = 2.5;
constexpr float SinkDepth = 1.1f;
/// A body is as thick as this, to both sides of its middle.
constexpr float HalfThickness = 0.4f;

bool Throws(DamageCause cause) {
    using enum DamageCause;
    constexpr std::array Blasts{Cannon, Rockets, Grenade, Bomb, Nuke, IonStrike, SupplyBlast};
    return std::ranges::find(Blasts, cause) != Blasts.end();
}

/// Legs go limp: the knees of who lies on their back stay up.
void Slacken(Node& body, std::int64_t seed, bool isOnBack) {
    constexpr std::array Joints{"LeftLeg", "RightLeg", "LeftLeg/LeftShin", "RightLeg/RightShin", "Torso"};
    constexpr float OnBack[][Joints.size()] = {{34, 8, -58, -12, 6}, {4, 46, -10, -72, 2}, {10, 4, -14, -6, 9}};
    constexpr float OnFace[][Joints.size()] = {{2, -5, -4, -12, -3}, {-6, 12, -16, -22, 0}, {18, -3, -40, -2, -4}};
    const auto& bends = (isOnBack ? OnBack : OnFace)[seed % 3];
    for (std::size_t i = 0; i < Joints.size(); ++i) {
        if (Node* joint = body.FindChild(Joints[i])) {
            const float aside = i == 0 ? -11.0f : i == 1 ? 11.0f : 0;
            joint->SetLocalRotation(Rotation({bends[i], 0, aside}));
        }
    }
}

}  // namespace

void Casualties::Present(const Match::ViewProjection& view) {
    for (const Match::ProjectedReadout& event : *view.Readouts) {
        if (event.Kind != Match::CombatReadoutKind::Destroyed || !event.Target) {
            continue;
        }
        const auto victim = entities_.LastSeen(*event.Target);
        const UnitDefinition* unit = victim ? UnitDefinitions::TryGet(victim->DefinitionId) : nullptr;
        if (unit && unit->Category == UnitCategory::Infantry && !victim->IsGarrisoned) {
            Fall(*victim, Throws(event.Cause));
            if (event.Cause == DamageCause::Crush) {
                // Pressed into the ground.
                bodies_.back().Shown->SetLocalScale({1.1f, 1, 0.3f});
            }
        }
    }
}

void Casualties::Fall(const ViewEntity& victim, bool isThrown) {
    const double now = GetScene().Time().Now;
    // Those who have lain there longest make room.
    for (std::size_t i = 0; i + MostBodies[CurrentTier(GetScene())] <= bodies_.size(); ++i) {
        bodies_[i].SinksAt = std::min(bodies_[i].SinksAt, std::max(now, bodies_[i].Start + FlightSeconds));
    }
    const Node& model = *entities_.VisualRoot(victim.Key);
    const std::int64_t seed = victim.Key.Id;
    const float tilt = seed % 2 == 0 ? 86.0f : -86.0f;
    Node& body = model.Clone(GetNode());
    Slacken(body, seed / 2, tilt > 0);
    const Vector3 from = model.Position();
    const Quaternion turn = model.Rotation();
    // Who falls on their back flies backwards.
    const Vector3 way = turn * Vector3(0, 0, tilt > 0 ? 1 : -1);
    bodies_.push_back({.Shown = body,
                       .Weapon = body.FindChild("Torso/Weapon"),
                       .From = from,
                       .To = from + way * (isThrown ? 2.6f : 0.3f),
                       .Turn = turn,
                       .Tilt = tilt,
                       .Flight = isThrown ? 1.8f : 0,
                       .Start = now,
                       .SinksAt = now + FlightSeconds + RestSeconds});
}

void Casualties::Update() {
    const double now = GetScene().Time().Now;
    for (Body& body : bodies_) {
        const double age = now - body.Start;
        const double seconds = body.Flight > 0 ? FlightSeconds : FallSeconds;
        const auto share = static_cast<float>(std::min(age / seconds, 1.0));
        const double sinks = std::clamp((now - body.SinksAt) / SinkSeconds, 0.0, 1.0);
        if (sinks >= 1) {
            body.Shown->Destroy();
            continue;
        }
        Vector3 at = glm::mix(body.From, body.To, share);
        at.y += 4 * body.Flight * share * (1 - share) + HalfThickness * share - SinkDepth * static_cast<float>(sinks);
        // Slowly at first; thrown, they turn all the way.
        const float fallen = body.Flight > 0 ? share : share * share;
        body.Shown->SetLocalPose(at, body.Turn * Rotation({body.Tilt * fallen, 0, 0}));
        if (body.Weapon) {
            // It stays level, and ends up on the ground beside them.
            body.Weapon->SetLocalRotation(Rotation({-body.Tilt * fallen, 0, 0}));
        }
    }
    std::erase_if(bodies_, [](const Body& body) { return !body.Shown; });
}

}  // namespace Ordovan::Presentation
