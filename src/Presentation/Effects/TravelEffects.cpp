#include "Presentation/Effects/TravelEffects.h"

#include "Engine/Scene/Scene.h"
#include "Presentation/Effects/Kit/EffectKit.h"
#include "Presentation/Effects/Kit/EffectPictures.h"
#include "Presentation/Quality/GraphicsQuality.h"
#include "Presentation/Units/EntityView.h"
#include "Presentation/Units/EntityVisual.h"
#include "Presentation/World/Ground/GroundLevels.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// Nobody drives that far in one frame.
constexpr float LongestStep = 12;
constexpr float SlowestDust = 4;
constexpr float UnitsBetweenDust = 1.7f;
/// Long enough for six cleats.
constexpr float TrackLength = 1.8f;
constexpr double SecondsBetweenSteps = 0.1;
constexpr double SecondsBetweenExhaust = 0.22;
constexpr double SecondsBetweenWash = 0.14;
constexpr float SlowestTrail = 18;

/// A place on the unit, from shares of its size: x right, y up and z back of its middle.
Vector3 On(const EntityVisual& unit, float x, float y, float z) {
    const Bounds& size = unit.Size();
    const Vector3 at(x * size.Max.x, y * size.Max.y, z > 0 ? z * size.Max.z : -z * size.Min.z);
    return unit.Place() + Rotation({0, unit.Heading(), 0}) * at;
}

Vector3 Ahead(const EntityVisual& unit) {
    return Rotation({0, unit.Heading(), 0}) * Vector3(0, 0, -1);
}

}  // namespace

TravelEffects::TravelEffects(Node& node, const EntityView& entities, EffectKit& kit)
    : Component(node),
      entities_(entities),
      kit_(kit),
      rotors_(node.AddChild("Rotors").Add<QuadRenderer>(Handle<Material>())) {
    Surface veil(MaterialRole::Particle);
    veil.BaseMap = RotorPicture();
    veil.BaseColor = Color::Hex(0x3A3E42);
    rotors_.Surface = assets_.Keep("Rotor", veil);
}

void TravelEffects::Update() {
    ++frame_;
    rotors_.Clear();
    const double time = GetScene().Time().Now;
    const bool isStep = Trample && time >= nextStep_;
    nextStep_ = isStep ? time + SecondsBetweenSteps : nextStep_;
    entities_.Visit([this, isStep](const Match::ViewEntity& now, const EntityVisual& unit) {
        if (!unit.Unit() || unit.Unit()->Category != UnitCategory::Vehicle || !now.IsAlive) {
            return;
        }
        if (isStep && !unit.Unit()->IsAir) {
            Trample(unit.Place(), Ahead(unit));
        }
        // Aircraft keep their trails while they stand.
        if (unit.Speed() == 0 && !unit.Unit()->IsAir) {
            return;
        }
        const auto [known, isNew] = traces_.try_emplace(now.Key);
        Trace& trace = known->second;
        trace.Seen = frame_;
        const Vector3 way = unit.Place() - trace.Place;
        trace.Place = unit.Place();
        const float travel = glm::length(Vector2(way.x, way.z));
        if (unit.Unit()->Hovers) {
            Hover(unit, trace);
        } else if (isNew || travel > LongestStep) {
            trace.HasTrack = false;
        } else if (unit.Unit()->IsAir) {
            FlyJet(unit, trace, travel);
        } else if (travel > 0) {
            Drive(unit, trace, travel);
        }
    });
    std::erase_if(traces_, [this](const auto& entry) { return entry.second.Seen != frame_; });
}

void TravelEffects::Drive(const EntityVisual& unit, Trace& trace, float travel) {
    trace.ToTrack -= travel;
    if (trace.ToTrack <= 0) {
        trace.ToTrack = TrackLength;
        Press(unit, trace);
    }
    if (unit.Speed() < SlowestDust || !kit_.SeesDetail(unit.Place())) {
        return;
    }
    const float width = unit.Size().Size().x;
    trace.ToDust -= travel;
    if (trace.ToDust <= 0) {
        trace.ToDust = UnitsBetweenDust;
        const float pace = std::min(unit.Speed() / 16, 1.3f);
        for (const float side : {-0.7f, 0.7f}) {
            kit_.Smoke.Burst(Puff::Dust, On(unit, side, 0.25f, 0.85f), 1, 0.3f * width * (0.6f + 0.4f * pace));
        }
    }
    const double now = GetScene().Time().Now;
    if (now >= trace.NextExhaust) {
        trace.NextExhaust = now + SecondsBetweenExhaust;
        kit_.Smoke.Burst(Puff::Exhaust, On(unit, 0.4f, 0.62f, 0.92f), 1, 0.3f * width);
    }
}

void TravelEffects::Press(const EntityVisual& unit, Trace& trace) {
    const auto lie = [&](float side) {
        Vector3 at = On(unit, side, 0, 0.45f);
        at.y = GroundLevels::Decals;
        return at;
    };
    const GroundMarks::Axle before{trace.TrackLeft, trace.TrackRight};
    const GroundMarks::Axle now{lie(1), lie(-1)};
    trace.TrackLeft = now.Left;
    trace.TrackRight = now.Right;
    if (trace.HasTrack && glm::distance(before.Left, now.Left) < 3 * TrackLength) {
        kit_.Marks.Track(before, now);
    }
    trace.HasTrack = true;
}

void TravelEffects::FlyJet(const EntityVisual& unit, Trace& trace, float travel) {
    if (!trace.Trails[0] && CurrentTier(GetScene()) != RenderQuality::Low) {
        for (int i = 0; i < 2; ++i) {
            Node& tip = unit.Root().AddChild("Wing tip");
            tip.SetLocalPosition({(i == 0 ? 0.98f : -0.98f) * unit.Size().Max.x, 0, 0.5f * unit.Size().Max.z});
            trace.Trails[i] = tip.Add<TrailRenderer>(
                TrailSettings{.Time = 1.1f,
                              .Width = 0.14f,
                              .EndWidth = 3,
                              .Tint = {{{0, {1, 1, 1, 0.3f}}, {0.4f, {1, 1, 1, 0.1f}}, {1, {1, 1, 1, 0}}}}});
        }
    }
    for (const auto& trail : trace.Trails) {
        if (trail) {
            trail->Emitting = unit.Speed() > SlowestTrail;
        }
    }
    if (travel > 0 && kit_.SeesDetail(unit.Place())) {
        for (const float side : {-0.13f, 0.13f}) {
            kit_.Guns.Trace(On(unit, side, 0, 0.95f), Ahead(unit), Gunfire::Burner);
        }
    }
}

void TravelEffects::BlurRotor(const EntityVisual& unit) {
    const float radius = unit.Size().Max.x;
    const Quaternion turn =
        unit.Root().Rotation() * Rotation({0, static_cast<float>(std::fmod(GetScene().Time().Now * 700, 360)), 0});
    rotors_.Add(Quad::Around(unit.Root().FindChild("Rotor")->Position(), turn * Vector3(radius, 0, 0),
                             turn * Vector3(0, 0, radius)));
}

void TravelEffects::Hover(const EntityVisual& unit, Trace& trace) {
    BlurRotor(unit);
    const double now = GetScene().Time().Now;
    if (now >= trace.NextExhaust && kit_.SeesDetail(unit.Place())) {
        trace.NextExhaust = now + SecondsBetweenWash;
        kit_.Smoke.Burst(Puff::Gust, {unit.Place().x, 0.5f, unit.Place().z}, 2, 1.3f);
    }
}

}  // namespace Ordovan::Presentation
