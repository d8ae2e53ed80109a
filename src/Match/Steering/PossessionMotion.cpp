/*
 * Turns a player's input into movement, one short piece of time after another. For each piece,
 * Advance has Plan work out a heading and a way from the record as the last piece left it, then
 * carries them out: through Ground for units on the ground, and through the clearance test of
 * UnitGround for aircraft. Hover and Fly bend the plan near the edge of the map. TurnGun stands
 * apart: it takes a gun and returns it turned, without touching the unit.
 */
#include "Match/Steering/PossessionMotion.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Base/Angles.h"
#include "Match/Ground/Reversing.h"
#include "Match/Ground/Step.h"
#include "Match/Ground/UnitGround.h"
#include "Match/Steering/PossessionVehicleConfig.h"

namespace Ordovan::Match {

namespace {

// Turns and collisions are worked out anew for each piece, so longer pieces would cut corners. A
// frame of 0.25 seconds becomes 0.1, 0.1 and 0.05; one of 1 second loses its last 0.2.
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

void PossessionMotion::Advance(EntityState& unit, const Drive& drive, const PossessionInput& input, double dt) {
    const UnitDefinition& definition = drive.Definition;
    if (!definition.IsAir) {
        // Comes before the first piece, because a unit whose foothold has been built over could
        // not take a step.
        Ground.Stand(unit, definition);
    }
    double rest = dt;
    // The small limit keeps a rounding remainder from costing a whole extra piece. With a `dt` of
    // 0 nothing moves.
    for (int i = 0; i < MaxSubSteps && rest > 1e-9; ++i) {
        const double seconds = std::min(rest, MaxSubStepSeconds);
        const Piece piece = Plan(unit, drive, input, seconds);
        if (definition.IsAir) {
            const UnitGround air(surroundings_.Grid());
            unit.HeadingRadians = piece.Heading;
            unit.Position = TakeStep(unit.Position, piece.Way, [&](const auto& from, const auto& to) {
                return air.IsClear(from, to, UnitGround::HullOf(definition));
            });
        } else {
            Ground.Step(unit, definition, piece.Way, piece.Heading);
        }
        rest -= seconds;
    }
}

SteeredUnit::Gun PossessionMotion::TurnGun(SteeredUnit::Gun gun, const UnitDefinition& vehicle,
                                           const PossessionInput& input, double dt) {
    // The same limit holds for yaw and pitch: at 90 degrees a second, a tenth of a second allows 9
    // degrees of each. Without a turret the yaw stays as it came in.
    const double most = ToRadians(vehicle.TurretRate) * dt;
    if (PossessionVehicleConfig::HasTurret(vehicle)) {
        gun.YawRadians = StepAngle(gun.YawRadians, input.YawRadians, most);
    }
    gun.PitchRadians =
        StepAngle(gun.PitchRadians, PossessionVehicleConfig::GunPitch(vehicle, input.PitchRadians), most);
    return gun;
}

PossessionMotion::Piece PossessionMotion::Plan(const EntityState& unit, const Drive& drive,
                                               const PossessionInput& input, double seconds) const {
    const UnitDefinition& definition = drive.Definition;
    if (definition.Hovers) {
        return Hover(unit, drive, input, seconds);
    }
    if (definition.IsAir) {
        return Fly(unit, drive, input, seconds);
    }
    if (!definition.IsGroundVehicle()) {
        // Headings lie half a turn from the player's yaw, hence the added pi. The unit faces where
        // the player looks, whichever way it walks.
        return {NormalizeAngle(input.YawRadians + std::numbers::pi),
                GroundVector{input.MoveX, input.MoveZ}.Scaled(drive.Speed * seconds)};
    }
    // The hull turns first and then drives along its new heading. It also turns without throttle,
    // and MoveX turns it the same way in reverse.
    const double heading = NormalizeAngle(unit.HeadingRadians + input.MoveX * ToRadians(definition.TurnRate) * seconds);
    const double speed = input.MoveZ * drive.Speed * (input.MoveZ < 0 ? Reversing::SpeedMultiplier : 1);
    return {heading, GroundVector::Facing(heading).Scaled(speed * seconds)};
}

GroundVector PossessionMotion::ToMapCenter(const EntityState& unit) const {
    const OccupancyGrid& grid = surroundings_.Grid();
    return GroundVector::Between(unit.Position, {grid.MapWidth() / 2, 0, grid.MapHeight() / 2});
}

bool PossessionMotion::MustTurnBack(const EntityState& unit, double heading, double edge) const {
    const OccupancyGrid& grid = surroundings_.Grid();
    const WorldPosition& place = unit.Position;
    const double toEdge = std::min({place.X, place.Z, grid.MapWidth() - place.X, grid.MapHeight() - place.Z});
    const bool facesAway = GroundVector::Facing(heading).Dot(ToMapCenter(unit)) < 0;
    // With an edge of 16, a helicopter 30 units from the border must turn back only while it faces
    // away from the middle; at 10 units it must whatever its heading.
    return toEdge < edge || (toEdge < AirTurnBackMargin && facesAway);
}

PossessionMotion::Piece PossessionMotion::Hover(const EntityState& unit, const Drive& drive,
                                                const PossessionInput& input, double seconds) const {
    double heading = NormalizeAngle(input.YawRadians + std::numbers::pi);
    GroundVector velocity = GroundVector{input.MoveX, input.MoveZ}.Scaled(drive.Speed);
    if (MustTurnBack(unit, heading, HelicopterEdge)) {
        const GroundVector center = ToMapCenter(unit);
        heading = StepAngle(heading, center.Heading(), HelicopterTurnBackRate * seconds);
        // Only flight away from the middle is redirected, at unchanged speed. The test also rules
        // out a division by zero, as the product is 0 when the unit is right at the middle.
        if (velocity.Dot(center) < 0) {
            velocity = center.Scaled(velocity.Length() / center.Length());
        }
    }
    return {heading, velocity.Scaled(seconds)};
}

PossessionMotion::Piece PossessionMotion::Fly(const EntityState& unit, const Drive& drive, const PossessionInput& input,
                                              double seconds) const {
    using PossessionVehicleConfig::AirplaneMinThrottleFraction;
    const double turnRate = ToRadians(drive.Definition.TurnRate);
    const double current = unit.HeadingRadians;
    // Without a hand on the stick, it follows the player's eyes.
    double heading = std::fabs(input.MoveX) > DeadZone
                         ? NormalizeAngle(current + turnRate * input.MoveX * seconds)
                         : StepAngle(current, input.YawRadians + std::numbers::pi, turnRate * seconds);
    if (MustTurnBack(unit, heading, AirplaneEdge)) {
        const GroundVector center = ToMapCenter(unit);
        // Twice the normal rate, so that the turn back wins even against a stick held fully
        // outwards.
        heading = StepAngle(heading, center.Heading(), 2 * turnRate * seconds);
    }
    const double throttle = (input.MoveZ + 1) / 2;
    // Maps the stick from -1..1 to 0.6..1 of full speed: let go, it gives 0.8. An airplane can't
    // be brought to a halt.
    const double speed = drive.Speed * (AirplaneMinThrottleFraction + (1 - AirplaneMinThrottleFraction) * throttle);
    return {heading, GroundVector::Facing(heading).Scaled(speed * seconds)};
}

}  // namespace Ordovan::Match
