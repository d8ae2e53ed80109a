#include "Presentation/Units/MovingParts.h"

#include <numbers>
#include <string_view>

#include "Content/Army/Vehicles.h"
#include "Presentation/Units/Angles.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr float FullTurn = 2 * std::numbers::pi_v<float>;

// Aiming
constexpr float TurretRate = 240;
constexpr float BarrelRate = 120;
constexpr float SteepestAim = 70;
/// How long a gun still points where it last fired.
constexpr double AimMemory = 3;
constexpr double RecoilSeconds = 0.25;
constexpr float RecoilDistance = 0.5f;

// Walking
constexpr float LegSwing = 36;
constexpr float WalkBob = 0.1f;
/// Ground covered by one left and one right step.
constexpr float StrideLength = 3.4f;
constexpr float SlowestWalk = 0.35f;

float Wave(double now, double speed, std::int64_t seed = 0) {
    return static_cast<float>(std::sin(now * speed + static_cast<double>(seed % 1000)));
}

float Spun(double now, float speed) {
    return static_cast<float>(std::fmod(now * speed, 360));
}

}  // namespace

void MovingParts::Part::TurnAboutX(float degrees) const {
    const float half = glm::radians(degrees) / 2;
    Node->SetLocalRotation(Rotation * Quaternion(std::cos(half), std::sin(half), 0, 0));
}

void MovingParts::Part::TurnAboutY(float degrees) const {
    const float half = glm::radians(degrees) / 2;
    Node->SetLocalRotation(Rotation * Quaternion(std::cos(half), 0, std::sin(half), 0));
}

void MovingParts::Part::Shift(const Vector3& by) const {
    Node->SetLocalPosition(Position + Node->LocalRotation() * by);
}

MovingParts::MovingParts(Node& model, std::int64_t seed) : model_(model), seed_(seed) {
    Take(model);
    gait_ = static_cast<float>(seed % 7) * 0.7f;
}

void MovingParts::Take(Node& node) {
    for (const auto& child : node.Children()) {
        all_.push_back({child.get(), child->LocalPosition(), child->LocalRotation()});
        // Other finishes of a part are called after it, and hang on it.
        if (!child->Name().ends_with("Trim")) {
            Learn(all_.back());
        }
        Take(*child);
    }
}

void MovingParts::Learn(const Part& part) {
    const std::string_view name = part.Node->Name();
    if (name == "Turret") {
        turret_ = part;
    } else if (name == "Barrel") {
        barrel_ = part;
    } else if (name == "Muzzle") {
        muzzle_ = part.Node;
    } else if (name == "Torso") {
        torso_ = part;
    } else if (name.starts_with("LeftLeg") || name.starts_with("RightLeg")) {
        legs_.push_back(part);
    } else if (name.starts_with("Wheel")) {
        wheels_.push_back(part);
    } else if (name == "LeftTread" || name == "RightTread") {
        treads_.push_back(part);
    } else if (name == "Rotor") {
        spinners_.push_back({part, 0, 1375});
    } else if (name == "TailRotor") {
        spinners_.push_back({part, 2060, 0});
    } else if (name == "Dish") {
        spinners_.push_back({part, 0, 40});
    } else if (name == "Crane") {
        crane_ = part;
    } else if (name == "PumpArm") {
        pumpArm_ = part;
    } else if (name == "Drill") {
        drill_ = part;
    } else if (name == "HarvestedCrystals") {
        cargo_ = part.Node;
    }
}

void MovingParts::Animate(const Activity& activity) {
    if (turret_.Node) {
        Aim(activity);
    }
    if (!legs_.empty()) {
        Walk(activity);
    }
    if (!wheels_.empty() || !treads_.empty()) {
        Roll(activity);
    }
    for (const Spinner& spinner : spinners_) {
        if (spinner.Pitch != 0) {
            spinner.Of.TurnAboutX(Spun(activity.Now, spinner.Pitch));
        } else {
            spinner.Of.TurnAboutY(Spun(activity.Now, spinner.Yaw));
        }
    }
    if (drill_.Node && activity.Harvests) {
        drill_.TurnAboutX(-Spun(activity.Now, 520));
    }
    if (crane_.Node) {
        crane_.TurnAboutY(55 * Wave(activity.Now, 0.25, seed_));
    }
    if (pumpArm_.Node) {
        pumpArm_.TurnAboutX(10 * Wave(activity.Now, 2.5, seed_));
    }
}

void MovingParts::Aim(const Activity& activity) {
    float yaw = turretYaw_;
    float pitch = barrelPitch_;
    if (activity.Aim) {
        const Vector3 way = glm::conjugate(model_.Rotation()) * (*activity.Aim - model_.Position()) - turret_.Position;
        const float distance = glm::length(Vector2(way.x, way.z));
        yaw = HeadingAlong(way.x, way.z);
        pitch = std::clamp(glm::degrees(std::atan2(way.y, distance)), 0.0f, SteepestAim);
    } else if (activity.Now - shotAt_ > AimMemory) {
        const bool standsGuard = wheels_.empty() && treads_.empty();
        yaw = standsGuard ? 30 * Wave(activity.Now, 0.5, seed_) : 0;
        pitch = 0;
    }
    const float before = turretYaw_;
    turretYaw_ = TurnToward(turretYaw_, yaw, TurretRate, activity.Seconds);
    if (turretYaw_ != before) {
        turret_.TurnAboutY(turretYaw_);
    }
    if (!barrel_.Node) {
        return;
    }
    // Howitzers and launchers rest at an angle, and never sink below it.
    const float rest = glm::degrees(2 * std::atan2(barrel_.Rotation.x, barrel_.Rotation.w));
    barrelPitch_ = TurnToward(barrelPitch_, pitch, BarrelRate, activity.Seconds);
    barrel_.TurnAboutX(std::max(barrelPitch_ - rest, 0.0f));
    const double fired = activity.Now - shotAt_;
    const double kick = fired < RecoilSeconds ? std::sin(fired / RecoilSeconds * std::numbers::pi) : 0;
    barrel_.Shift({0, 0, RecoilDistance * static_cast<float>(kick)});
}

void MovingParts::Walk(const Activity& activity) {
    const float walks = activity.Speed > SlowestWalk ? 1.0f : 0.0f;
    stride_ += (walks - stride_) * std::min(10 * activity.Seconds, 1.0f);
    gait_ = std::fmod(gait_ + activity.Travel / StrideLength * FullTurn, FullTurn);
    const float swing = std::sin(gait_) * stride_;
    for (const Part& leg : legs_) {
        leg.TurnAboutX(leg.Node->Name().starts_with("Left") ? LegSwing * swing : -LegSwing * swing);
    }
    if (torso_.Node) {
        torso_.Shift({0, WalkBob * std::abs(swing), 0});
    }
}

void MovingParts::Roll(const Activity& activity) {
    if (activity.Travel == 0 && activity.Turn == 0) {
        return;
    }
    rolled_ += activity.Travel;
    turned_ += glm::radians(activity.Turn);
    for (const Part& wheel : wheels_) {
        // A wheel's axle lies as high as its radius.
        wheel.TurnAboutX(-std::fmod(glm::degrees(rolled_ / wheel.Position.y), 360.0f));
    }
    for (const Part& tread : treads_) {
        // In a turn, the outer track runs ahead.
        const float run = (rolled_ + turned_ * tread.Position.x) / Content::TreadStep;
        tread.Shift({0, 0, -(run - std::floor(run)) * Content::TreadStep});
    }
}

void MovingParts::Rest() {
    for (const Part& part : all_) {
        part.Node->SetLocalPose(part.Position, part.Rotation);
    }
}

}  // namespace Ordovan::Presentation
