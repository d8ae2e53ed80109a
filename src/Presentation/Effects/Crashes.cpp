#include "Presentation/Effects/Crashes.h"

#include <numbers>
#include <utility>

#include "Engine/Geometry.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Effects/Kit/EffectKit.h"
#include "Presentation/Quality/GraphicsQuality.h"
#include "Presentation/Units/Angles.h"
#include "Presentation/Units/Charred.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr std::size_t MostFalling = 6;
constexpr float Turns = 1.5f;
constexpr float Drift = 22;
constexpr float SpiralRadius = 3.5f;
constexpr float NoseDown = -36;
constexpr float Roll = 65;
/// Of the middle of an aircraft that hits the ground.
constexpr float GroundHeight = 0.4f;
constexpr double SecondsBetweenPuffs = 0.03;
/// Of what breaks off as it hits the ground.
constexpr float Skid = 15;

constexpr std::size_t MostLying = 12;
constexpr float LieSeconds = 25;
constexpr float SinkSeconds = 3;
constexpr float SinkDepth = 2.5f;

}  // namespace

void Crashes::Fall(const Node& aircraft, std::int64_t seed) {
    const Vector3 at = aircraft.Position();
    kit_.Explode(Blast::Vehicle, at, 0.6f);
    Wreck wreck{.Body = aircraft.Clone(GetNode()),
                .From = at,
                .Turn = aircraft.Rotation(),
                .Spin = seed % 2 == 0 ? 1.0f : -1.0f,
                .Start = GetScene().Time().Now};
    if (falling_.size() < MostFalling && CurrentTier(GetScene()) != RenderQuality::Low) {
        falling_.push_back(wreck);
    } else {
        wreck.Body->SetPosition({at.x, GroundHeight, at.z});
        Land(wreck);
    }
}

Vector3 Crashes::AheadOf(const Wreck& wreck) {
    // Its nose is at -z.
    Vector3 ahead = wreck.Turn * Vector3(0, 0, -1);
    ahead.y = 0;
    return glm::length(ahead) > 0.01f ? glm::normalize(ahead) : Vector3(0, 0, 1);
}

void Crashes::Move(Wreck& wreck, float share) {
    const float spun = (0.4f * share + 0.6f * share * share) * wreck.Spin * Turns * FullTurn;
    const Vector3 ahead = AheadOf(wreck);
    const Vector3 aside(ahead.z, 0, -ahead.x);
    const float swing = std::sin(std::numbers::pi_v<float> * share) * SpiralRadius;
    Vector3 at = wreck.From + ahead * (Drift * share) + aside * (swing * std::sin(glm::radians(spun)));
    at.y = glm::mix(wreck.From.y, GroundHeight, share * share);
    const float tilt = std::min(1.25f * share, 1.0f);
    wreck.Body->SetPose(at,
                        Rotation({0, spun, 0}) * wreck.Turn * Rotation({NoseDown * tilt, 0, Roll * tilt * wreck.Spin}));
}

void Crashes::Update() {
    const double now = GetScene().Time().Now;
    for (Wreck& wreck : falling_) {
        const float share = std::min(static_cast<float>(now - wreck.Start) / FallSeconds, 1.0f);
        Move(wreck, share);
        const Vector3 at = wreck.Body->Position();
        for (; wreck.NextPuff <= now; wreck.NextPuff = std::max(wreck.NextPuff, now - 0.1) + SecondsBetweenPuffs) {
            kit_.Smoke.Burst(Puff::Smoke, at, 1, 0.9f);
            kit_.Smoke.Burst(Puff::Fire, at, 1, 0.6f);
        }
        if (share >= 1) {
            Land(wreck);
        }
    }
    std::erase_if(falling_, [](const Wreck& wreck) { return !wreck.Body; });
    Sink();
}

void Crashes::Land(Wreck& wreck) {
    if (lying_.size() == MostLying) {
        lying_.front().Body->Destroy();
        lying_.erase(lying_.begin());
    }
    const Vector3 at = wreck.Body->Position();
    // All to one side: burning pieces that fly to all sides look like the legs of a spider.
    kit_.Explode(Blast::Fuel, at, 0.6f, AheadOf(wreck) * Skid);
    kit_.Ignite(at, 0.6f, 0.6f * LieSeconds);
    Char(*wreck.Body);
    const Vector3 nose = wreck.Body->Rotation() * Vector3(0, 0, -1);
    wreck.Body->SetPose({at.x, 0.5f, at.z}, Rotation({-7, HeadingAlong(nose.x, nose.z), 16 * wreck.Spin}));
    lying_.push_back({std::exchange(wreck.Body, {}), GetScene().Time().Now});
}

void Crashes::Sink() {
    for (const Remains& remains : lying_) {
        const double age = GetScene().Time().Now - remains.Start;
        const auto sunk = static_cast<float>((age - LieSeconds) / SinkSeconds);
        if (sunk >= 1) {
            remains.Body->Destroy();
        } else if (sunk > 0) {
            const Vector3 at = remains.Body->Position();
            remains.Body->SetPosition({at.x, 0.5f - SinkDepth * sunk, at.z});
        }
    }
    std::erase_if(lying_, [](const Remains& remains) { return !remains.Body; });
}

}  // namespace Ordovan::Presentation
