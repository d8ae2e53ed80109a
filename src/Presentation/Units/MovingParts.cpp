/*
 * Moves the named parts of a model from frame to frame. The constructor walks the tree below the
 * model once, keeps the resting pose of each node there and sorts the parts by name; Animate then
 * runs just the steps that these parts call for. Poses start from the resting pose and add an
 * angle or shift taken from the clock, the distance driven or a stored angle, so errors don't pile
 * up in the nodes. Fire and OpenGates only note a time or a wish, which later calls of Animate act
 * on.
 */
#include "Presentation/Units/MovingParts.h"

#include <numbers>
#include <string_view>

#include "Content/Army/Vehicles.h"
#include "Presentation/Units/Angles.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

// Aiming
constexpr float TurretRate = 240;
constexpr float BarrelRate = 120;
constexpr float SteepestAim = 60;
constexpr float LowestAim = -25;
/// How long a gun still points where it last fired.
constexpr double AimMemory = 3;
constexpr double RecoilSeconds = 0.25;
constexpr float RecoilDistance = 0.5f;

// The seed is added as a phase in radians, so that units don't swing in step.
float Wave(double now, double speed, std::int64_t seed = 0) {
    return static_cast<float>(std::sin(now * speed + static_cast<double>(seed % 1000)));
}

// The remainder is taken in double before the cast, so that spinning stays smooth when the clock
// has run for long.
float Spun(double now, float speed) {
    return static_cast<float>(std::fmod(now * speed, 360));
}

}  // namespace

MovingParts::MovingParts(Node& model, std::int64_t seed) : model_(model), seed_(seed), gait_(seed) {
    Take(model);
    // Has to come after Take, which fills these; Animate skips Work when there are none.
    works_ =
        !spinners_.empty() || !beacons_.empty() || !banners_.empty() || !gates_.empty() || drill_ || crane_ || pumpArm_;
}

void MovingParts::Take(Node& node) {
    for (const auto& child : node.Children()) {
        all_.push_back({child.get(), child->LocalPosition(), child->LocalRotation()});
        // Learn must copy what it keeps, since the walk goes on to grow all_, which may move its
        // elements.
        Learn(all_.back());
        Take(*child);
    }
}

void MovingParts::Learn(const Joint& part) {
    const std::string_view name = part.Node->Name();
    if (gait_.Take(part)) {
        return;
    }
    if (name == "Turret") {
        turret_ = part;
    } else if (name == "Barrel") {
        barrel_ = part;
    } else if (name == "Muzzle") {
        muzzle_ = part.Node;
    } else if (name == "WheelFront") {
        // Tested before the prefix below, which would put the front wheels among those that don't
        // steer.
        steered_.push_back(part);
    } else if (name.starts_with("Wheel")) {
        wheels_.push_back(part);
    } else if (name == "LeftTread" || name == "RightTread") {
        treads_.push_back(part);
    } else if (name == "Rotor") {
        spinners_.push_back({part, 0, 1375});
    } else if (name == "TailRotor") {
        spinners_.push_back({part, 2060, 0});
    } else if (name == "Dish") {
        spinners_.push_back({part, 0, 92});
    } else if (name == "Radar") {
        spinners_.push_back({part, 0, 92});
    } else if (name == "Mill") {
        spinners_.push_back({part, 70, 0});
    } else if (name == "Banner") {
        banners_.push_back(part);
    } else if (name == "Fan") {
        spinners_.push_back({part, 0, 310});
    } else if (name == "Beacon") {
        beacons_.push_back(part.Node);
    } else if (name == "Chimney") {
        chimneys_.push_back(part.Node);
    } else if (name == "Gate") {
        gates_.push_back(part);
    } else if (name == "Crane") {
        crane_ = part;
    } else if (name == "PumpArm") {
        pumpArm_ = part;
    } else if (name == "Drill") {
        drill_ = part;
    } else if (name == "HarvestedCrystals") {
        cargo_ = part.Node;
    } else if (name == "HarvestedBlueCrystals") {
        blueCargo_ = part.Node;
    }
}

void MovingParts::Animate(const Activity& activity) {
    if (turret_.Node) {
        Aim(activity);
    }
    if (gait_.HasLegs()) {
        const Vector3 shoulder(0, 2, 0);
        gait_.Move(activity, PitchTo(activity.Aim, shoulder), Kick(activity.Now));
    }
    if (!wheels_.empty() || !treads_.empty()) {
        Roll(activity);
    }
    if (works_) {
        Work(activity);
    }
}

void MovingParts::Work(const Activity& activity) {
    for (const Spinner& spinner : spinners_) {
        // A spinner has one axis: with a speed about x, the one about y is ignored.
        if (spinner.Pitch != 0) {
            spinner.Of.TurnAboutX(Spun(activity.Now, spinner.Pitch));
        } else {
            spinner.Of.TurnAboutY(Spun(activity.Now, spinner.Yaw));
        }
    }
    for (Node* beacon : beacons_) {
        // Lit for the first half of every 1.6 seconds; a seed of 3 puts it 1.11 seconds ahead.
        const bool isLit = std::fmod(activity.Now + 0.37 * static_cast<double>(seed_ % 5), 1.6) < 0.8;
        if (beacon->IsSelfActive() != isLit) {
            beacon->SetActive(isLit);
        }
    }
    for (const Joint& banner : banners_) {
        banner.TurnAboutY(16 * Wave(activity.Now, 1.5, seed_) + 7 * Wave(activity.Now, 4.1));
    }
    if (!gates_.empty()) {
        MoveGates(activity.Seconds);
    }
    if (drill_.Node && activity.Harvests) {
        drill_.TurnAboutX(-Spun(activity.Now, 917));
    }
    if (crane_.Node) {
        crane_.TurnAboutY(55 * Wave(activity.Now, 0.25, seed_));
    }
    if (pumpArm_.Node) {
        pumpArm_.TurnAboutX(10 * Wave(activity.Now, 2.5, seed_));
    }
}

void MovingParts::Aim(const Activity& activity) {
    // These stay the goal when there is no target, so the gun holds still until AimMemory has run
    // out.
    float yaw = turretYaw_;
    float pitch = barrelPitch_;
    if (activity.Aim) {
        // Undoes the model's rotation first, because the turret's angle counts from the hull.
        const Vector3 way = glm::conjugate(model_.Rotation()) * (*activity.Aim - model_.Position()) - turret_.Position;
        const float distance = glm::length(Vector2(way.x, way.z));
        yaw = HeadingAlong(way.x, way.z);
        pitch = std::clamp(glm::degrees(std::atan2(way.y, distance)), LowestAim, SteepestAim);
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
    // The rest angle above is right for a barrel that rests turned about x alone. If it rests at
    // 30 degrees, a pitch of 45 turns it 15 further, and a pitch of 10 leaves it at 30.
    barrelPitch_ = TurnToward(barrelPitch_, pitch, BarrelRate, activity.Seconds);
    barrel_.TurnAboutX(rest > 1 ? std::max(barrelPitch_ - rest, 0.0f) : barrelPitch_);
    // Comes after the turn, as Shift goes by the node's present rotation: so the recoil runs along
    // the barrel.
    barrel_.Shift({0, 0, RecoilDistance * Kick(activity.Now)});
}

// Unlike Aim, this ignores the model's rotation: a turn about y changes neither height nor ground
// distance, as long as `from` lies straight above the model's origin.
std::optional<float> MovingParts::PitchTo(const std::optional<Vector3>& target, const Vector3& from) const {
    if (!target) {
        return std::nullopt;
    }
    const Vector3 way = *target - model_.Position() - from;
    return std::clamp(glm::degrees(std::atan2(way.y, glm::length(Vector2(way.x, way.z)))), LowestAim, SteepestAim);
}

// Half a sine wave: 0 at the shot, 1 after 0.125 seconds, and 0 again from 0.25 on.
float MovingParts::Kick(double now) const {
    const double fired = now - shotAt_;
    return fired < RecoilSeconds ? static_cast<float>(std::sin(fired / RecoilSeconds * std::numbers::pi)) : 0;
}

void MovingParts::Roll(const Activity& activity) {
    if (activity.Travel == 0 && activity.Turn == 0) {
        return;
    }
    rolled_ += activity.Travel;
    turned_ += glm::radians(activity.Turn);
    if (!steered_.empty()) {
        // As far as the way bends, backwards the other way round.
        constexpr float Wheelbase = 4;
        constexpr float Most = 27;
        // This is the wheelbase over the radius of the curve. Turning 5 degrees within 1 unit
        // gives 0.35, so the wheels steer about 19 degrees. The least travel of 0.01 prevents a
        // division by zero when it turns on the spot.
        const float bend = glm::radians(activity.Turn) * Wheelbase /
                           std::copysign(std::max(std::abs(activity.Travel), 0.01f), activity.Travel);
        const float wanted = std::clamp(glm::degrees(std::atan(bend)), -Most, Most);
        // Capped at the whole gap, so that a slow frame doesn't overshoot.
        steering_ += (wanted - steering_) * std::min(8 * activity.Seconds, 1.0f);
    }
    // A wheel's axle lies as high as its radius.
    const auto roll = [this](const Joint& wheel) {
        // Distance over radius is an angle in radians: after 1 unit, a wheel of radius 0.5 has
        // turned by 115 degrees. A wheel's resting height must not be zero.
        return -std::fmod(glm::degrees(rolled_ / wheel.Position.y), 360.0f);
    };
    for (const Joint& wheel : wheels_) {
        wheel.TurnAboutX(roll(wheel));
    }
    for (const Joint& wheel : steered_) {
        wheel.Turn(steering_, roll(wheel));
    }
    for (const Joint& tread : treads_) {
        // In a turn, the outer track runs ahead.
        const float run = (rolled_ + turned_ * tread.Position.x) / Content::TreadStep;
        // Slides by less than one step and then jumps back, which stays unseen if the tread's
        // pattern repeats with each step. Taking floor keeps the fraction positive in reverse too:
        // -0.25 becomes 0.75.
        tread.Shift({0, 0, -(run - std::floor(run)) * Content::TreadStep});
    }
}

void MovingParts::MoveGates(float seconds) {
    constexpr float OpeningSeconds = 0.9f;
    /// What is left of a gate that is rolled up.
    constexpr float Rolled = 0.07f;
    const float step = seconds / OpeningSeconds;
    // Goes on from wherever the gates are, so a new order halfway turns them around without a
    // jump.
    const float open = std::clamp(gatesOpen_ + (opensGates_ ? step : -step), 0.0f, 1.0f);
    if (open == gatesOpen_) {
        return;
    }
    gatesOpen_ = open;
    for (const Joint& gate : gates_) {
        // Eased at both ends; half open, the height is 0.535, midway between 1 and Rolled.
        gate.Node->SetLocalScale({1, glm::mix(1.0f, Rolled, open * open * (3 - 2 * open)), 1});
    }
}

// all_ holds places and rotations only, so the height of gates and the state of beacons are not
// part of this.
void MovingParts::Rest() {
    for (const Joint& part : all_) {
        part.Node->SetLocalPose(part.Position, part.Rotation);
    }
}

}  // namespace Ordovan::Presentation
