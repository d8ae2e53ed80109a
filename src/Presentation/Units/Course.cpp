#include "Presentation/Units/Course.h"

#include "Presentation/Units/Angles.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Match::ViewEntity;

namespace {

constexpr float TurnRate = 540;
/// Softer than others: the match tells only in steps how far a vehicle has turned on the spot.
constexpr float PivotPace = 7;
/// Slower than this, it may only be pushed around.
constexpr float SlowestDrive = 8;
/// Whoever drives so far off where it faces drives backwards.
constexpr float BackwardTurn = 135;
constexpr float ReturnPace = 4;
constexpr float Imperceptible = 0.01f;

float OverGround(const Vector3& way) {
    return glm::length(Vector2(way.x, way.z));
}

}  // namespace

Course::Course(const ViewEntity& entity, const Vector3& place, bool isGroundVehicle)
    : isGroundVehicle_(isGroundVehicle), place_(place), heading_(static_cast<float>(glm::degrees(entity.Heading))) {}

Activity Course::Advance(const ViewEntity& entity, float seconds, const std::optional<Vector3>& target,
                         const HeldUnit* held) {
    const Vector3 before = place_;
    const float formerHeading = heading_;
    place_ = glide_.Advance(seconds);
    Vector3 velocity = glide_.Velocity();
    if (held) {
        ahead_ = Vector3(held->Place.x, place_.y, held->Place.y) - place_;
        velocity = seconds > 0 ? (place_ + ahead_ - before) / seconds : Vector3(0);
        heading_ = held->Heading;
    } else if (entity.Key.Kind != Match::EntityKind::Building) {
        const bool pivots = isGroundVehicle_ && OverGround(velocity) <= SlowestDrive;
        heading_ = TurnToward(heading_, WantedHeading(entity, velocity, target), TurnRate, seconds,
                              pivots ? PivotPace : UsualTurnPace);
    }
    place_ += ahead_;
    ahead_ = glm::length(ahead_) > Imperceptible ? ahead_ * std::exp(-ReturnPace * seconds) : Vector3(0);
    speed_ = OverGround(velocity);
    const float travel = OverGround(place_ - before);
    const bool reverses =
        (held || isGroundVehicle_) && glm::dot(velocity, Rotation({0, heading_, 0}) * Vector3(0, 0, -1)) < 0;
    return {.Seconds = seconds,
            .Travel = reverses ? -travel : travel,
            .Turn = TurnBetween(formerHeading, heading_),
            .Speed = speed_,
            .Height = place_.y};
}

void Course::Pass(const ViewEntity& entity, float seconds) {
    place_ = glide_.Advance(seconds);
    ahead_ = Vector3(0);
    speed_ = OverGround(glide_.Velocity());
    heading_ = WantedHeading(entity, glide_.Velocity(), std::nullopt);
}

float Course::WantedHeading(const ViewEntity& entity, const Vector3& velocity,
                            const std::optional<Vector3>& target) const {
    const float speed = OverGround(velocity);
    const auto facing = static_cast<float>(glm::degrees(entity.Heading));
    if (speed > SlowestDrive) {
        // The match is ahead of what is drawn: over a slow line, a tank would turn long before its corner.
        const float along = HeadingAlong(velocity.x, velocity.z);
        const bool isBackwards = isGroundVehicle_ && std::abs(TurnBetween(along, facing)) > BackwardTurn;
        return isBackwards ? facing : along;
    }
    if (target) {
        return HeadingAlong(target->x - place_.x, target->z - place_.z);
    }
    // Soldiers who only stand go on looking at where their target was.
    return isGroundVehicle_ || speed > 0 ? facing : heading_;
}

}  // namespace Ordovan::Presentation
