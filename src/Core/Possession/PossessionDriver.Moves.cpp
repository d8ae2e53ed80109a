// How a unit moves that a player steers: on foot, on wheels and in the air.

#include "Core/Possession/PossessionDriver.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Base/Angles.h"
#include "Core/Orders/Marching/Reversing.h"
#include "Core/Possession/PossessionVehicleConfig.h"
#include "Core/Rules/MatchRules.h"

namespace Ordovan::Core {

namespace {

constexpr double MaxSubStepSeconds = 0.1;
/// What is left of a long frame after them is dropped.
constexpr int MaxSubSteps = 8;
/// Within so much of the map's edge, aircraft may not fly outwards; nearer still, they must turn back.
constexpr double AirTurnBackMargin = 40;
constexpr double HelicopterEdge = 16;
constexpr double AirplaneEdge = 20;
constexpr double HelicopterTurnBackRate = std::numbers::pi / 2;
/// A stick that is held less far than this is not held.
constexpr double DeadZone = 0.01;

}  // namespace

// Hovering is asked first, or a hovering aircraft would be flown like an airplane. Only units on
// the ground need a foothold, and Stand must put it right before they move.
void PossessionDriver::Move(Body& body, double dt) {
    if (body.Definition.Hovers) {
        return Hover(body, dt);
    }
    if (body.Definition.IsAir) {
        return Fly(body, dt);
    }
    ground_.Stand(body.Unit, body.Definition);
    if (body.Definition.IsGroundVehicle()) {
        Drive(body, dt);
    } else {
        Walk(body, dt);
    }
}

// Calls `plan` for each short step and carries out the motion it returns. A frame of 0.25 seconds
// becomes steps of 0.1, 0.1 and 0.05; one of a whole second moves the unit for 0.8. A blocked step
// does not end the loop, so the next may still slide or turn.
template <typename Plan>
void PossessionDriver::MoveInShortSteps(Body& body, double dt, const Plan& plan) {
    double rest = dt;
    for (int i = 0; i < MaxSubSteps && rest > 1e-9; ++i) {
        const double seconds = std::min(rest, MaxSubStepSeconds);
        const Motion motion = plan(seconds);
        if (body.Definition.IsAir) {
            rules_.Orders.Steps.TryStepGround(body.Unit, body.Definition, motion.Way, motion.Heading);
        } else {
            ground_.Step(body.Unit, body.Definition, motion.Way, motion.Heading);
        }
        rest -= seconds;
    }
}

double PossessionDriver::SpeedOf(const Body& body) const {
    // Decoys and trucks that have unfolded stand where they are, whoever steers them.
    const OrderHooks& hooks = rules_.Orders.Hooks;
    // At speed 0 a unit can still turn, because headings are worked out without it.
    return hooks.IsImmobile(unit_) ? 0 : body.Definition.Speed * hooks.SpeedMultiplier(unit_);
}

void PossessionDriver::Walk(Body& body, double dt) {
    // The player's yaw and a unit's heading lie half a turn apart, here as in Hover and Fly. The
    // stick is read along the map's axes, so a soldier can walk sideways or backwards without
    // turning.
    const double heading = NormalizeAngle(input_->YawRadians + std::numbers::pi);
    const double speed = SpeedOf(body);
    MoveInShortSteps(body, dt, [&](double seconds) {
        return Motion{heading, GroundVector{input_->MoveX, input_->MoveZ}.Scaled(speed * seconds)};
    });
}

void PossessionDriver::Drive(Body& body, double dt) {
    const double turnRate = input_->MoveX * ToRadians(body.Definition.TurnRate);
    // Backwards the speed is negative, which turns the way around while the heading stays.
    const double speed = input_->MoveZ * SpeedOf(body) * (input_->MoveZ < 0 ? Reversing::SpeedMultiplier : 1);
    MoveInShortSteps(body, dt, [&](double seconds) {
        // Read from the unit in each step, so a long frame follows a curve: at 90 degrees a
        // second, two full steps head 9 and then 18 degrees further.
        const double heading = NormalizeAngle(body.Unit.HeadingRadians + turnRate * seconds);
        return Motion{heading, GroundVector::Facing(heading).Scaled(speed * seconds)};
    });
}

GroundVector PossessionDriver::ToMapCenter(const Body& body) const {
    return GroundVector::Between(body.Unit.Position,
                                 {rules_.State().MapWidth() / 2, 0, rules_.State().MapHeight() / 2});
}

// Nearer than `edge` the answer is yes whatever the heading. Between there and the margin of 40,
// only an aircraft that faces away from the middle must turn: a helicopter 30 from the edge may
// fly on inwards, at 15 it is turned regardless.
bool PossessionDriver::MustTurnBack(const Body& body, double heading, double edge) const {
    const MatchState& state = rules_.State();
    const WorldPosition& place = body.Unit.Position;
    const double toEdge = std::min({place.X, place.Z, state.MapWidth() - place.X, state.MapHeight() - place.Z});
    const bool facesAway = GroundVector::Facing(heading).Dot(ToMapCenter(body)) < 0;
    return toEdge < edge || (toEdge < AirTurnBackMargin && facesAway);
}

void PossessionDriver::Hover(Body& body, double dt) {
    double heading = NormalizeAngle(input_->YawRadians + std::numbers::pi);
    GroundVector velocity = GroundVector{input_->MoveX, input_->MoveZ}.Scaled(SpeedOf(body));
    if (MustTurnBack(body, heading, HelicopterEdge)) {
        const GroundVector center = ToMapCenter(body);
        heading = StepAngle(heading, center.Heading(), HelicopterTurnBackRate * dt);
        // Only a velocity that leads away from the middle is replaced, by one of the same length
        // towards it: at speed 12 and 60 from the middle, the vector is scaled by 0.2. Right at
        // the middle the product is 0, so there is no division by zero.
        if (velocity.Dot(center) < 0) {
            velocity = center.Scaled(velocity.Length() / center.Length());
        }
    }
    MoveInShortSteps(body, dt, [&](double seconds) { return Motion{heading, velocity.Scaled(seconds)}; });
}

void PossessionDriver::Fly(Body& body, double dt) {
    using PossessionVehicleConfig::AirplaneMinThrottleFraction;
    const double turnRate = ToRadians(body.Definition.TurnRate);
    const double current = body.Unit.HeadingRadians;
    // Without a hand on the stick, it follows the player's eyes.
    double heading = std::fabs(input_->MoveX) > DeadZone
                         ? NormalizeAngle(current + turnRate * input_->MoveX * dt)
                         : StepAngle(current, input_->YawRadians + std::numbers::pi, turnRate * dt);
    if (MustTurnBack(body, heading, AirplaneEdge)) {
        const GroundVector center = ToMapCenter(body);
        // Twice the turn rate, to win against a player who steers outwards. At 60 degrees a
        // second, a frame of 0.1 seconds turns 6 degrees out and up to 12 back.
        heading = StepAngle(heading, center.Heading(), 2 * turnRate * dt);
    }
    // The stick's -1 to 1 becomes 0 to 1. Pulled fully back, an airplane still flies at the
    // minimum fraction of its speed; in the middle it is halfway between that and full speed.
    const double throttle = (input_->MoveZ + 1) / 2;
    const double speed = SpeedOf(body) * (AirplaneMinThrottleFraction + (1 - AirplaneMinThrottleFraction) * throttle);
    const GroundVector velocity = GroundVector::Facing(heading).Scaled(speed);
    MoveInShortSteps(body, dt, [&](double seconds) { return Motion{heading, velocity.Scaled(seconds)}; });
}

}  // namespace Ordovan::Core
