#include "Presentation/Units/Gait.h"

#include <algorithm>
#include <numbers>
#include <string_view>
#include <utility>

#include "Engine/Geometry.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr float SlowestWalk = 0.35f;

// Running, in degrees; positive is forward.
constexpr float ThighSwing = 44;
constexpr float ThighAhead = 10;
constexpr float KneeBend = 78;
constexpr float RunLean = -13;
constexpr float ShoulderTwist = 9;
constexpr float RunBob = 0.16f;
/// Ground covered by one left and one right step, for each unit that a hip is high.
constexpr float StrideLength = 3.9f;

// Kneeling: the left foot in front, the right knee on the ground.
constexpr float FrontThigh = 76;
constexpr float BackThigh = -8;
constexpr float BackShin = -103;
/// How far the hip goes down, as a share of its height.
constexpr float KneeDrop = 0.36f;
/// Who aims on their feet stands with one in front.
constexpr float Straddle = 19;

/// Aside for a moment, now to the left, now to the right; 0 most of the time.
float Glance(double now, std::int64_t seed) {
    constexpr double Pause = 13;
    constexpr double Look = 2.6;
    const double time = now + 3.7 * static_cast<double>(seed % 97);
    const double moment = std::fmod(time, Pause);
    if (moment > Look) {
        return 0;
    }
    const float aside = std::min(1.6f * static_cast<float>(std::sin(moment / Look * std::numbers::pi)), 1.0f);
    return static_cast<std::int64_t>(time / Pause + static_cast<double>(seed)) % 2 == 0 ? aside : -aside;
}

}  // namespace

Gait::Gait(std::int64_t seed) : seed_(seed), phase_(static_cast<float>(seed % 7) * 0.7f) {}

bool Gait::Take(const Joint& part) {
    const std::string_view name = part.Node->Name();
    if (name == "Torso") {
        torso_ = part;
    } else if (name.starts_with("LeftLeg") || name.starts_with("RightLeg")) {
        legs_.push_back({part, name.starts_with("Left")});
    } else if (name == "LeftShin" || name == "RightShin") {
        shins_.push_back(part);
    } else {
        return false;
    }
    return true;
}

void Gait::Move(const Activity& activity, const std::optional<float>& aimPitch, float kick) {
    const auto approach = [&](float& value, float target, float pace) {
        value += (target - value) * std::min(pace * activity.Seconds, 1.0f);
        if (std::abs(target - value) < 0.002f) {
            value = target;
        }
    };
    const bool isOnTheWay = activity.Speed > SlowestWalk;
    const bool kneels = seed_ % 2 == 0 && !shins_.empty();
    approach(runs_, isOnTheWay ? 1.0f : 0.0f, 10);
    approach(aims_, aimPitch ? 1.0f : 0.0f, 9);
    approach(kneels_, aimPitch && !isOnTheWay && kneels ? 1.0f : 0.0f, isOnTheWay ? 12.0f : 7.0f);
    const float formerPitch = std::exchange(pitch_, aimPitch.value_or(pitch_));
    const float glance = (1 - runs_) * (1 - aims_) * Glance(activity.Now, seed_);
    const auto isSettled = [](float share) { return share == 0 || share == 1; };
    const bool isStill =
        runs_ == 0 && isSettled(aims_) && isSettled(kneels_) && pitch_ == formerPitch && kick == 0 && glance == 0;
    if (std::exchange(isStill_, isStill) && isStill) {
        return;
    }
    const float stride = StrideLength * legs_[0].Thigh.Position.y;
    phase_ = std::fmod(phase_ + activity.Travel / stride * FullTurn, FullTurn);
    for (const Leg& leg : legs_) {
        Step(leg);
    }
    if (torso_) {
        Hold(glance, kick);
    }
}

void Gait::Step(const Leg& leg) const {
    const auto& [hip, isLeft] = leg;
    const float phase = isLeft ? phase_ : phase_ + FullTurn / 2;
    const float swing = std::sin(phase);
    if (shins_.empty()) {
        hip.TurnAboutX(ThighSwing * swing * runs_);
        return;
    }
    const float stands = (isLeft ? Straddle : -Straddle) * aims_ * (1 - runs_);
    float thigh = runs_ * (ThighSwing * swing + ThighAhead) + stands;
    // A foot is drawn up while it comes forward.
    float shin = -runs_ * (8 + KneeBend * std::max(std::cos(phase), 0.0f)) - (isLeft ? 0.6f * stands : 0);
    thigh = glm::mix(thigh, isLeft ? FrontThigh : BackThigh, kneels_);
    shin = glm::mix(shin, isLeft ? -FrontThigh : BackShin, kneels_);
    hip.TurnAboutX(thigh);
    hip.Lift(-KneeDrop * hip.Position.y * kneels_);
    shins_[isLeft ? 0 : 1].TurnAboutX(shin);
}

void Gait::Hold(float glance, float kick) const {
    const float swing = std::sin(phase_) * runs_;
    const float hip = legs_[0].Thigh.Position.y;
    const bool hasArms = !shins_.empty();
    const float pitch = hasArms ? RunLean * runs_ * (1 - 0.7f * aims_) + pitch_ * aims_ + 5 * kick : 0;
    const float yaw = hasArms ? ShoulderTwist * swing + 38 * glance : 0;
    torso_.Node->SetLocalRotation(torso_.Rotation * Rotation({pitch, yaw, 0}));
    torso_.Lift(RunBob * std::abs(swing) - KneeDrop * hip * kneels_);
}

}  // namespace Ordovan::Presentation
