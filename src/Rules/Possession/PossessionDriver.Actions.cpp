// What a unit does where its player aims.

#include "Rules/Possession/PossessionDriver.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Base/Angles.h"
#include "Base/Trigonometry.h"
#include "Match/Steering/AimVolumeConfig.h"
#include "Match/Steering/PossessionVehicleConfig.h"

namespace Ordovan::Rules {

namespace {

/// The gun may fire once it is this near to where the player looks.
constexpr double FireAlignTolerance = ToRadians(3);

/// What helpers and fighters aim at need not be hit exactly.
constexpr double PatientHeight = 1;
constexpr double PatientTolerance = 1.6;
constexpr double AircraftTolerance = 3;
constexpr double CaptureSight = 64;
constexpr double CaptureAimHeight = 1.5;
constexpr double MinCaptureTolerance = 3.5;

/// Dogs leap at who is just out of reach, at least so far.
constexpr double LungeDistance = 4;
constexpr double MinLunge = 0.25;
constexpr double BiteHeight = 1;

WorldPosition RaisedBy(const WorldPosition& place, double height) {
    return {place.X, place.Y + height, place.Z};
}

WorldPosition AimDirection(double yaw, double pitch) {
    return {Sin(yaw) * Cos(pitch), Sin(pitch), Cos(yaw) * Cos(pitch)};
}

}  // namespace

WorldPosition PossessionDriver::EyesOf(const Body& body) const {
    return RaisedBy(body.Unit.Position, PossessionVehicleConfig::ShotHeight(body.Definition));
}

WorldPosition PossessionDriver::Sight() const {
    return AimDirection(input_->YawRadians, input_->PitchRadians);
}

template <typename Look>
std::optional<EntityKey> PossessionDriver::FindInSight(const Body& body, double range, const Look& look) const {
    const WorldPosition eyes = EyesOf(body);
    const WorldPosition sight = Sight();
    std::optional<EntityKey> nearest;
    double nearestWay = 0;
    const auto entities = rules_.State().SnapshotEntities();
    for (const EntityState& entity : *entities) {
        if (!entity.IsAlive() || entity.Key == unit_ || GroundDistance(body.Unit.Position, entity.Position) > range) {
            continue;
        }
        if (const std::optional<SightTarget> target = look(entity)) {
            const auto [way, miss] =
                AimVolumeConfig::RayToVerticalSegment(eyes, sight, entity.Position, target->Height, target->Height);
            if (way > 0 && miss <= target->Tolerance && (!nearest || way < nearestWay)) {
                nearest = entity.Key;
                nearestWay = way;
            }
        }
    }
    return nearest;
}

SteeredUnit::Gun PossessionDriver::TurretOf(const Body& body) const {
    const double ahead = NormalizeAngle(body.Unit.HeadingRadians - std::numbers::pi);
    SteeredUnit::Gun turret = turret_.value_or(SteeredUnit::Gun{ahead, 0});
    if (!PossessionVehicleConfig::HasTurret(body.Definition)) {
        turret.YawRadians = ahead;
    }
    return turret;
}

std::optional<SteeredUnit::Gun> PossessionDriver::TryGetTurret() const {
    const auto body = TryBody();
    return body && body->Definition.IsGroundVehicle() ? std::optional(TurretOf(*body)) : std::nullopt;
}

void PossessionDriver::TurnTurret(const Body& body, double dt) {
    if (!body.Definition.IsGroundVehicle()) {
        return;
    }
    turret_ = PossessionMotion::TurnGun(TurretOf(body), body.Definition, *input_, dt);
}

bool PossessionDriver::IsGunOnTarget(const Body& body) const {
    if (!body.Definition.IsGroundVehicle()) {
        return true;
    }
    const auto isAligned = [](double angle, double wanted) {
        return std::fabs(NormalizeAngle(angle - wanted)) <= FireAlignTolerance;
    };
    return isAligned(turret_->PitchRadians, PossessionVehicleConfig::GunPitch(body.Definition, input_->PitchRadians)) &&
           (!PossessionVehicleConfig::HasTurret(body.Definition) || isAligned(turret_->YawRadians, input_->YawRadians));
}

void PossessionDriver::Act(Body& body) {
    healFocus_.reset();
    const bool isPullNew = std::exchange(isPullNew_, false);
    if (!input_->Fire && !isPullNew) {
        isTriggerPulled_ = false;
        return StopFiring();
    }
    if (body.Definition.Heals) {
        healFocus_ = FindPatient(body);
        return;
    }
    if (input_->SemiAuto && !isTriggerPulled_) {
        return StopFiring();
    }
    if (!IsGunOnTarget(body)) {
        // The trigger stays pulled until the gun has come round.
        return StopFiring();
    }
    isTriggerPulled_ = false;
    if (body.Definition.IsEngineer) {
        return Capture(body);
    }
    isFiring_ = true;
    if (body.Definition.WeaponType == WeaponType::Claws) {
        Bite(body);
    } else if (body.Definition.IsAir) {
        FireFromAir(body);
    } else if (body.Definition.IsGroundVehicle()) {
        FireGun(body);
    } else {
        rules_.Combat.TryFireAimed(unit_, EyesOf(body), Sight());
    }
}

void PossessionDriver::StopFiring() {
    if (isFiring_) {
        isFiring_ = false;
        rules_.Combat.Idle(unit_);
    }
}

void PossessionDriver::FireGun(const Body& body) {
    const auto& [yaw, pitch] = *turret_;
    if (!PossessionVehicleConfig::IsBallistic(body.Definition)) {
        rules_.Combat.TryFireAimed(unit_, EyesOf(body), AimDirection(yaw, pitch));
        return;
    }
    const double distance = PossessionVehicleConfig::BallisticImpactDistance(body.Definition, pitch);
    const WorldPosition impact = GroundVector{Sin(yaw), Cos(yaw)}.Scaled(distance).From(body.Unit.Position);
    rules_.Combat.TryFireAtPoint(unit_, impact, PossessionVehicleConfig::BlastReach(body.Definition));
}

void PossessionDriver::FireFromAir(const Body& body) {
    CombatRules& combat = rules_.Combat;
    if (body.Definition.WeaponType == WeaponType::Bomb) {
        combat.TryFireAtPoint(unit_, body.Unit.Position, PossessionVehicleConfig::BlastReach(body.Definition));
    } else if (PossessionVehicleConfig::FiresOnlyAtAircraft(body.Definition)) {
        if (const auto target = FindAircraft(body)) {
            combat.TryFire(unit_, *target);
        } else {
            StopFiring();
        }
    } else if (!combat.TryFireAirToGround(unit_, EyesOf(body), Sight())) {
        combat.TryFireAimed(unit_, EyesOf(body), Sight());
    }
}

std::optional<EntityKey> PossessionDriver::FindAircraft(const Body& body) const {
    const auto shooter = rules_.Combat.TryShooter(unit_);
    if (!shooter) {
        return std::nullopt;
    }
    return FindInSight(body, shooter->Reach, [&](const EntityState& entity) -> std::optional<SightTarget> {
        const UnitDefinition* unit = UnitDefinitions::TryGet(entity.DefinitionId);
        if (!unit || !unit->IsAir || !rules_.Combat.CanAttack(*shooter, entity)) {
            return std::nullopt;
        }
        return SightTarget{std::max(entity.Position.Y, rules_.Combat.AirAimHeight()), AircraftTolerance};
    });
}

std::optional<EntityKey> PossessionDriver::FindPatient(const Body& body) const {
    return FindInSight(body, GameDefinition::Default.HealRadius,
                       [&](const EntityState& entity) -> std::optional<SightTarget> {
                           const UnitDefinition* unit = UnitDefinitions::TryGet(entity.DefinitionId);
                           if (!unit || unit->Category != UnitCategory::Infantry || entity.Owner != body.Unit.Owner) {
                               return std::nullopt;
                           }
                           return SightTarget{entity.Position.Y + PatientHeight, PatientTolerance};
                       });
}

void PossessionDriver::Capture(const Body& body) {
    const auto building = FindInSight(body, CaptureSight, [&](const EntityState& entity) -> std::optional<SightTarget> {
        const BuildingDefinition* definition = BuildingDefinitions::TryGet(entity.DefinitionId);
        if (!definition || !rules_.Neutral.CanCapture(body.Unit, entity.Key)) {
            return std::nullopt;
        }
        const double half = definition->HalfLength(rules_.Grid.GridSize());
        return SightTarget{entity.Position.Y + CaptureAimHeight, std::max(MinCaptureTolerance, half)};
    });
    if (building && rules_.Neutral.TryCapture(unit_, *building)) {
        rules_.ForgetUnit(unit_);
    }
}

void PossessionDriver::Bite(Body& body) {
    CombatRules& combat = rules_.Combat;
    WorldPosition direction = Sight();
    const auto key = combat.TryFindAimedTarget(unit_, EyesOf(body), direction, LungeDistance);
    if (const auto target = key ? rules_.State().TryGetLiving(*key) : std::nullopt) {
        LeapAt(body, target->Position);
        const WorldPosition eyes = EyesOf(body);
        direction = {target->Position.X - eyes.X, target->Position.Y + BiteHeight - eyes.Y,
                     target->Position.Z - eyes.Z};
    }
    combat.TryFireAimed(unit_, EyesOf(body), direction);
}

void PossessionDriver::LeapAt(Body& body, const WorldPosition& prey) {
    const auto way = GroundVector::Between(body.Unit.Position, prey);
    const double distance = way.Length();
    // Halfway into its reach, so that the prey can't slip away at once.
    const double comfortable = std::max(1.0, body.Definition.Range * 0.6);
    for (double leap = std::min(distance - comfortable, LungeDistance); leap > MinLunge; leap /= 2) {
        EntityState landed = body.Unit;
        if (motion_.Ground.TryLeap(landed, body.Definition, way.Scaled(leap / distance), way.Heading())) {
            Put(body, landed);
            return;
        }
    }
}

}  // namespace Ordovan::Rules
