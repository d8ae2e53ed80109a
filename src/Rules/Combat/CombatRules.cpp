#include "Rules/Combat/CombatRules.h"

#include <algorithm>
#include <cmath>

#include "Definitions/DamageDefinitions.h"
#include "Definitions/GameDefinition.h"

namespace Ordovan::Rules {

namespace {

constexpr int MaxShotsAtOnce = 8;
/// Of a shot's damage, what its blast does at the centre.
constexpr double BlastShare = 0.6;

constexpr double BombSpeed = 40;
constexpr double ShortestFall = 0.08;
/// Above the ground, where a bomb goes off.
constexpr double BombImpactHeight = 1.6;

}  // namespace

CombatRules::CombatRules(MatchAuthority& authority, ICombatPolicy& policy, std::optional<double> airHeight)
    : field_(authority, policy), airHeight_(airHeight.value_or(GameDefinition::Default.AirCruiseHeight)) {}

int CombatRules::Rank(const EntityKey& unit) const {
    const Fighter* fighter = fighters_.Find(unit);
    return fighter ? fighter->Rank() : 0;
}

double CombatRules::RankMultiplier(const EntityKey& attacker) const {
    return 1 + 0.25 * Rank(attacker);
}

void CombatRules::Idle(const EntityKey& attacker) {
    if (fighters_.Find(attacker)) {
        fighters_.Of(attacker).Clock.Idle(field_.Now());
    }
}

std::optional<CombatFireReceipt> CombatRules::TryFire(const EntityKey& attacker, const EntityKey& target) {
    return Fire(attacker, target, MaxShotsAtOnce);
}

std::optional<CombatFireReceipt> CombatRules::Fire(const EntityKey& attackerKey, const EntityKey& targetKey,
                                                   int mostShots) {
    const double now = field_.Now();
    const auto shooter = TryShooter(attackerKey);
    if (!shooter || IsWaitingForBombs(*shooter)) {
        return std::nullopt;
    }
    auto target = field_.TryLive(targetKey);
    if (!target || !CanAttack(*shooter, *target)) {
        fighters_.Of(attackerKey).Clock.Idle(now);
        return std::nullopt;
    }
    const double interval = shooter->Weapon.Rate * field_.Hooks.FireIntervalMultiplier(attackerKey);
    const int due = fighters_.Of(attackerKey).Clock.TakeShots(now, interval, mostShots);

    // Each hit may change everything, so every further shot is judged afresh.
    const auto canGoOn = [&] {
        target = field_.TryLive(targetKey);
        return field_.TryLive(attackerKey) && target && CanAttack(*shooter, *target);
    };
    CombatFireReceipt receipt{.Target = targetKey, .HitPointsBefore = target->HitPoints};
    while (receipt.Shots < due && (receipt.Shots == 0 || canGoOn())) {
        const auto land = [this, shooter = *shooter, target = *target, rankMultiplier = RankMultiplier(attackerKey)](
                              bool isLate) { Land(shooter, target, rankMultiplier, isLate); };
        if (!Release(*shooter, targetKey, AimPointOf(*target), now, receipt, land)) {
            break;
        }
    }
    if (receipt.Shots == 0) {
        return std::nullopt;
    }
    field_.Hooks.ShotsFired(attackerKey, receipt);
    return receipt;
}

int CombatRules::TryFireAtStructure(const EntityKey& attackerKey, const WorldPosition& aim, double reach,
                                    const std::function<void(double damage)>& applyDamage) {
    const double now = field_.Now();
    const auto shooter = TryShooter(attackerKey);
    if (!shooter || !CanFireAtStructure(*shooter) || IsWaitingForBombs(*shooter)) {
        return 0;
    }
    const WeaponProfile& weapon = shooter->Weapon;
    const double distance = GroundDistance(shooter->Entity.Position, aim);
    if (distance < weapon.MinRange || distance > shooter->Reach + reach) {
        fighters_.Of(attackerKey).Clock.Idle(now);
        return 0;
    }
    const int due = fighters_.Of(attackerKey).Clock.TakeShots(now, weapon.Rate, MaxShotsAtOnce);
    const Hit hit{.Attacker = attackerKey,
                  .Origin = AimPointOf(shooter->Entity),
                  .Cause = CauseOf(weapon.Type),
                  .Damage = RankMultiplier(attackerKey) *
                            DamageDefinitions::CalculateDamage(weapon.Damage, weapon.Type, ArmorType::Building)};
    const auto land = [this, hit, aim, applyDamage](bool) {
        field_.Hooks.ExplosiveImpact(aim, hit.Cause, 0);
        applyDamage(hit.Damage);
        casualties_.ReportHit(aim, hit);
    };
    CombatFireReceipt receipt;
    while (receipt.Shots < due && Release(*shooter, {}, aim, now, receipt, land)) {
    }
    return receipt.Shots;
}

bool CombatRules::IsWaitingForBombs(const Shooter& shooter) const {
    return shooter.Weapon.Type == WeaponType::Bomb && bombs_.Size() >= MaxFallingBombs;
}

template <typename Landing>
bool CombatRules::Release(const Shooter& shooter, const EntityKey& target, const WorldPosition& aim, double now,
                          CombatFireReceipt& receipt, Landing land) {
    std::optional<double> impactAt;
    if (shooter.Weapon.Type == WeaponType::Bomb) {
        if (bombs_.Size() >= MaxFallingBombs) {
            return false;
        }
        const double ahead = GroundDistance(shooter.Entity.Position, aim);
        const double down = airHeight_ - BombImpactHeight;
        impactAt = now + std::max(ShortestFall, std::sqrt(ahead * ahead + down * down) / BombSpeed);
        bombs_.Add(*impactAt, [land] { land(true); });
        receipt.LastImpactAt = impactAt;
    }
    ++receipt.Shots;
    casualties_.Readouts.Add({.Kind = CombatReadoutKind::Shot,
                              .Attacker = shooter.Entity.Key,
                              .Target = target,
                              .Origin = AimPointOf(shooter.Entity),
                              .Position = aim,
                              .Cause = CauseOf(shooter.Weapon.Type),
                              .Damage = 0,
                              .ImpactAt = impactAt});
    if (!impactAt) {
        land(false);
    }
    return true;
}

void CombatRules::Land(const Shooter& shooter, const EntityState& target, double rankMultiplier, bool isLate) {
    if (shooter.Traits->Unit && shooter.Traits->Unit->IsDecoy) {
        // Its shots are for show.
        return;
    }
    const WeaponProfile& weapon = shooter.Weapon;
    if (!field_.TraitsOf(target).IsAir) {
        field_.Hooks.ExplosiveImpact(target.Position, CauseOf(weapon.Type), weapon.Splash);
        field_.Hooks.ImpactObserved(target.Position, weapon.Type, weapon.Splash, weapon.Damage * rankMultiplier,
                                    target.Key);
    }
    // A bomb falls where its target was.
    const auto victim = field_.TryLive(target.Key);
    if (victim && IsEnemy(shooter.Team, *victim) &&
        (!isLate || GroundDistance(victim->Position, target.Position) <= weapon.Splash)) {
        Strike(shooter, *victim, rankMultiplier);
    }
    if (weapon.Splash <= 0) {
        return;
    }
    field_.ForEachWithin(target.Position, weapon.Splash, [&](const EntityState& near, double distance) {
        if (near.Key != shooter.Entity.Key && IsEnemy(shooter.Team, near)) {
            const double share = (1 - distance / weapon.Splash) * BlastShare;
            // The first hit may have promoted the attacker.
            Strike(shooter, near, share * (isLate ? rankMultiplier : RankMultiplier(shooter.Entity.Key)));
        }
    });
}

void CombatRules::Strike(const Shooter& shooter, const EntityState& victim, double multiplier) {
    const WeaponProfile& weapon = shooter.Weapon;
    const double damage =
        DamageDefinitions::CalculateDamage(weapon.Damage, weapon.Type, field_.TraitsOf(victim).Armor) * multiplier *
        field_.Hooks.DamageModifier(shooter.Entity, victim, weapon.Type);
    const Hit hit{shooter.Entity.Key, shooter.Entity.Position, CauseOf(weapon.Type), damage, shooter.Entity.Owner};
    if (damage > 0 && casualties_.Apply(victim.Key, hit)) {
        AwardKill(shooter);
    }
}

/// Only units earn ranks, and only for the side that they fired for.
void CombatRules::AwardKill(const Shooter& shooter) {
    const auto attacker = field_.TryLive(shooter.Entity.Key);
    if (attacker && attacker->Key.Kind == EntityKind::Unit && attacker->Owner == shooter.Entity.Owner &&
        field_.TryTeam(attacker->Owner) == shooter.Team) {
        ++fighters_.Of(attacker->Key).Kills;
    }
}

WorldPosition CombatRules::AimPointOf(const EntityState& entity) const {
    WorldPosition point = entity.Position;
    if (field_.TraitsOf(entity).IsAir) {
        point.Y = airHeight_;
    }
    return point;
}

}  // namespace Ordovan::Rules
