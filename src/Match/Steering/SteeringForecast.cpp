#include "Match/Steering/SteeringForecast.h"

#include <cmath>
#include <numbers>
#include <numeric>

#include "Base/Angles.h"
#include "Definitions/FactionDefinitions.h"
#include "Match/Steering/PossessionVehicleConfig.h"

namespace Ordovan::Match {
namespace {

/// When the match is silent for longer, the unit waits.
constexpr double FarthestAhead = 1;
/// How soon the unit is where it should be.
constexpr double Agreement = 6;
/// Nobody errs that far: it was put somewhere else.
constexpr double JumpDistance = 16;
constexpr double Imperceptible = 0.01;

EntityState BodyOf(const EntityKey& key, std::int64_t owner, const WorldPosition& place, double heading) {
    EntityState body;
    body.Key = key;
    body.Owner = owner;
    body.Position = place;
    body.HeadingRadians = heading;
    return body;
}

}  // namespace

void SteeringForecast::Correct(const PlayerPicture& picture) {
    const SteeredUnit& steered = *picture.Steered;
    const auto seen = picture.View->Find(steered.Unit);
    const bool isNew = unit_.Key != steered.Unit;
    const WorldPosition place = aside_.From(unit_.Position);
    const double heading = unit_.HeadingRadians + turn_;
    const std::optional<SteeredUnit::Gun> gun = ShownGun();
    ground_.Draw(picture);
    entities_ = picture.View->Entities;
    definition_ = seen ? FactionDefinitions::TryUnit(picture.Player.Faction, seen->DefinitionId) : nullptr;
    speed_ = steered.Speed;
    unit_ = BodyOf(steered.Unit, picture.Player.Owner, steered.Position, steered.HeadingRadians);
    gun_ = steered.Turret;
    if (definition_) {
        motion_.Ground.StartFrom(unit_, *definition_);
    }

    ForgetConfirmed(steered);
    for (const Frame& frame : frames_) {
        Move(frame);
    }
    aside_ = GroundVector::Between(unit_.Position, place);
    turn_ = NormalizeAngle(heading - unit_.HeadingRadians);
    gunTurn_ = {};
    if (isNew || aside_.Length() > JumpDistance) {
        aside_ = {};
        turn_ = 0;
    } else if (gun && gun_) {
        gunTurn_ = {NormalizeAngle(gun->YawRadians - gun_->YawRadians), gun->PitchRadians - gun_->PitchRadians};
    }
}

void SteeringForecast::ForgetConfirmed(const SteeredUnit& steered) {
    double confirmed = steered.InputSeconds;
    while (!frames_.empty() && (frames_.front().Input.Seq < steered.LastInput || confirmed > 0)) {
        Frame& frame = frames_.front();
        if (frame.Input.Seq >= steered.LastInput) {
            const double part = std::min(confirmed, frame.Seconds);
            confirmed -= part;
            frame.Seconds -= part;
            if (frame.Seconds > 0) {
                return;
            }
        }
        frames_.pop_front();
    }
}

void SteeringForecast::Advance(const PossessionInput& input, double seconds) {
    const double ahead = std::accumulate(frames_.begin(), frames_.end(), 0.0,
                                         [](double sum, const Frame& frame) { return sum + frame.Seconds; });
    if (ahead < FarthestAhead) {
        frames_.push_back({input, seconds});
        Move(frames_.back());
    }
    const double left = std::exp(-Agreement * seconds);
    aside_ = aside_.Scaled(left);
    turn_ *= left;
    gunTurn_ = {gunTurn_.YawRadians * left, gunTurn_.PitchRadians * left};
}

void SteeringForecast::Move(const Frame& frame) {
    if (definition_) {
        motion_.Advance(unit_, {*definition_, speed_}, frame.Input, frame.Seconds);
        if (gun_) {
            gun_ = PossessionMotion::TurnGun(*gun_, *definition_, frame.Input, frame.Seconds);
        }
    }
}

std::optional<SteeredUnit::Gun> SteeringForecast::ShownGun() const {
    if (!gun_) {
        return std::nullopt;
    }
    return SteeredUnit::Gun{NormalizeAngle(gun_->YawRadians + gunTurn_.YawRadians),
                            gun_->PitchRadians + gunTurn_.PitchRadians};
}

void SteeringForecast::Show(SteeredUnit& steered) {
    // Not through a wall, only to be where it was wrong.
    while (definition_ && !definition_->IsAir && aside_.Length() > Imperceptible &&
           !motion_.Ground.IsOpen(unit_.Position, aside_.From(unit_.Position), definition_->IsGroundVehicle())) {
        aside_ = aside_.Scaled(0.5);
    }
    steered.Position = aside_.From(unit_.Position);
    steered.HeadingRadians = NormalizeAngle(unit_.HeadingRadians + turn_);
    steered.Turret = ShownGun();
    if (steered.Turret && definition_ && !PossessionVehicleConfig::HasTurret(*definition_)) {
        steered.Turret->YawRadians = NormalizeAngle(steered.HeadingRadians - std::numbers::pi);
    }
}

void SteeringForecast::VisitUnitsNear(const WorldPosition& place, double reach, const Visitor& visit) const {
    for (const auto& entity : *entities_) {
        const UnitDefinition* definition = entity->Key.Kind == EntityKind::Unit && entity->IsAlive &&
                                                   !entity->IsGarrisoned &&
                                                   GroundDistance(entity->Position, place) <= reach
                                               ? FactionDefinitions::TryUnit(entity->Faction, entity->DefinitionId)
                                               : nullptr;
        if (definition && !definition->IsAir) {
            visit(BodyOf(entity->Key, entity->Owner, entity->Position, entity->Heading), *definition);
        }
    }
}

}  // namespace Ordovan::Match
