// Fire where a player aims in first person.

#include "Rules/Combat/CombatRules.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Base/Angles.h"
#include "Base/Trigonometry.h"
#include "Match/Steering/AimVolumeConfig.h"

namespace Ordovan::Rules {

namespace {

using namespace AimVolumeConfig;

/// Beyond its range, how far from the attacker a building's centre can lie and still be hit.
constexpr double PrefilterSlack = 32;

/// Half the angle, to either side of the line of sight, in which a helicopter looks for targets: 5 degrees.
constexpr double SearchAngle = ToRadians(5);
/// Where something on the ground is aimed at.
constexpr double UnitCenterHeight = 1;
constexpr double BuildingCenterHeight = 1.5;

double Length(const WorldPosition& vector) {
    return std::sqrt(vector.X * vector.X + vector.Y * vector.Y + vector.Z * vector.Z);
}

WorldPosition Along(const WorldPosition& origin, const WorldPosition& direction, double way) {
    return {origin.X + way * direction.X, origin.Y + way * direction.Y, origin.Z + way * direction.Z};
}

/// None for a direction too short to tell anything.
std::optional<WorldPosition> TryNormalize(const WorldPosition& direction) {
    const double length = Length(direction);
    if (!std::isfinite(length) || length < 1e-6) {
        return std::nullopt;
    }
    return WorldPosition{direction.X / length, direction.Y / length, direction.Z / length};
}

/// How far off the aim a hit on a body of that size still counts.
double BodyRadius(const CombatTraits& traits) {
    return traits.Building ? traits.Edge : traits.Armor == ArmorType::HeavyVehicle ? 2 : 1.2;
}

}  // namespace

template <typename IsCandidate, typename Measure>
std::optional<EntityKey> CombatRules::FindBest(const Shooter& shooter, IsCandidate isCandidate, Measure measure) const {
    std::optional<std::pair<double, EntityKey>> best;
    std::size_t candidates = 0;
    const auto entities = field_.State().SnapshotEntities();
    for (const EntityState& entity : *entities) {
        if (!entity.IsAlive() || entity.Key.Kind == EntityKind::Resource || !IsEnemy(shooter.Team, entity) ||
            !isCandidate(entity)) {
            continue;
        }
        if (++candidates > MaxAcquireCandidates) {
            break;
        }
        const std::optional<double> value = measure(entity);
        if (value && (!best || std::pair(*value, entity.Key) < *best)) {
            best.emplace(*value, entity.Key);
        }
    }
    return best ? std::optional(best->second) : std::nullopt;
}

std::optional<CombatFireReceipt> CombatRules::FireOrIdle(const EntityKey& attacker,
                                                         const std::optional<EntityKey>& target) {
    if (!target) {
        Idle(attacker);
        return std::nullopt;
    }
    return Fire(attacker, *target, 1);
}

std::optional<CombatFireReceipt> CombatRules::TryFireAimed(const EntityKey& attacker, const WorldPosition& origin,
                                                           const WorldPosition& direction) {
    return FireOrIdle(attacker, TryFindAimedTarget(attacker, origin, direction));
}

std::optional<EntityKey> CombatRules::TryFindAimedTarget(const EntityKey& attacker, const WorldPosition& origin,
                                                         const WorldPosition& direction, double extraRange) const {
    const auto ray = TryNormalize(direction);
    const auto shooter = ray ? TryShooter(attacker) : std::nullopt;
    if (!shooter) {
        return std::nullopt;
    }
    const double farthest = shooter->Reach + PrefilterSlack + extraRange;
    const auto isNear = [&](const EntityState& entity) {
        return GroundDistance(shooter->Entity.Position, entity.Position) <= farthest;
    };
    const auto wayToHit = [&](const EntityState& entity) -> std::optional<double> {
        if (!CanAttack(*shooter, entity, extraRange)) {
            return std::nullopt;
        }
        const CombatTraits& traits = field_.TraitsOf(entity);
        if (traits.Building) {
            const double assist = AimAssistTan * GroundDistance(origin, entity.Position);
            Box box = BuildingVolume(*traits.Building, entity.Position, field_.State().GridSize());
            box.Low = {box.Low.X - assist, box.Low.Y - assist, box.Low.Z - assist};
            box.High = {box.High.X + assist, box.High.Y + assist, box.High.Z + assist};
            return RayBox(origin, *ray, box);
        }
        return RayToUnit(origin, *ray, *traits.Unit, entity.Position, entity.HeadingRadians, airHeight_, AimAssistTan);
    };
    return FindBest(*shooter, isNear, wayToHit);
}

template <typename ReachOf>
std::optional<EntityKey> CombatRules::FindNearPoint(const Shooter& shooter, const WorldPosition& point,
                                                    ReachOf reachOf) const {
    const auto distanceTo = [&](const EntityState& entity) {
        return std::max(0.0, GroundDistance(entity.Position, point) - field_.TraitsOf(entity).Edge);
    };
    return FindBest(
        shooter, [&](const EntityState& entity) { return distanceTo(entity) <= reachOf(field_.TraitsOf(entity)); },
        [&](const EntityState& entity) {
            return CanAttack(shooter, entity) ? std::optional(distanceTo(entity)) : std::nullopt;
        });
}

std::optional<CombatFireReceipt> CombatRules::TryFireAtPoint(const EntityKey& attacker,
                                                             const WorldPosition& impactPoint, double radius) {
    const auto shooter = TryShooter(attacker);
    return FireOrIdle(attacker,
                      shooter ? FindNearPoint(*shooter, impactPoint, [radius](const CombatTraits&) { return radius; })
                              : std::nullopt);
}

std::optional<CombatFireReceipt> CombatRules::TryFireAirToGround(const EntityKey& attacker, const WorldPosition& origin,
                                                                 const WorldPosition& direction) {
    const auto ray = TryNormalize(direction);
    const bool aimsDown = ray && direction.Y < -1e-4;
    const auto shooter = aimsDown ? TryShooter(attacker) : std::nullopt;
    const UnitDefinition* unit = shooter ? field_.TraitsOf(shooter->Entity).Unit : nullptr;
    std::optional<EntityKey> target;
    if (unit && origin.Y > 0 && unit->Hovers) {
        target = FindAtAimPoint(*shooter, origin, *ray);
        if (!target) {
            target = FindAlongSight(*shooter, origin, *ray);
        }
    }
    return FireOrIdle(attacker, target);
}

std::optional<EntityKey> CombatRules::FindAtAimPoint(const Shooter& shooter, const WorldPosition& origin,
                                                     const WorldPosition& ray) const {
    const double way = -origin.Y / ray.Y;
    const WorldPosition ground = Along(origin, ray, way);
    if (GroundDistance(shooter.Entity.Position, ground) > shooter.Reach + field_.State().GridSize() * 0.5) {
        return std::nullopt;
    }
    const double assist = std::max(AirToGroundMinRadius, way * AirToGroundAimAssistTan);
    return FindNearPoint(shooter, ground,
                         [assist](const CombatTraits& traits) { return std::max(assist, BodyRadius(traits)); });
}

std::optional<EntityKey> CombatRules::FindAlongSight(const Shooter& shooter, const WorldPosition& origin,
                                                     const WorldPosition& ray) const {
    const double yaw = Atan2(ray.X, ray.Z);
    const auto missOf = [&](const EntityState& entity) -> std::optional<double> {
        const bool isBuilding = entity.Key.Kind == EntityKind::Building;
        const double centerHeight = isBuilding ? BuildingCenterHeight : UnitCenterHeight;
        const WorldPosition way{entity.Position.X - origin.X,
                                (entity.Position.Y > 0 ? entity.Position.Y : centerHeight) - origin.Y,
                                entity.Position.Z - origin.Z};
        const double distance = GroundDistance(entity.Position, origin);
        const double halfWidth = distance > 1e-4 ? Atan2(field_.TraitsOf(entity).Edge, distance) : 0;
        const double offSight = std::fabs(NormalizeAngle(Atan2(way.X, way.Z) - yaw));
        const double ahead = way.X * ray.X + way.Y * ray.Y + way.Z * ray.Z;
        if (offSight > halfWidth + SearchAngle || ahead <= 0) {
            return std::nullopt;
        }
        return std::sqrt(std::max(0.0, distance * distance + way.Y * way.Y - ahead * ahead));
    };
    return FindBest(
        shooter, [&](const EntityState& entity) { return CanAttack(shooter, entity) && missOf(entity); }, missOf);
}

}  // namespace Ordovan::Rules
