#pragma once

// Who may shoot at whom, how often, and what it does. The one authority over weapons and hit points of a match.
//
//     CombatRules combat(authority, policy);
//     if (combat.CanAttack(stamp, tank, enemy)) combat.TryFireHost(stamp, tank, enemy);
//
// It keeps no orders and no places: whoever gives orders asks it twice a second to fire or to idle. Each operation
// takes the stamp of the match that the caller believes in, and refuses when that is gone or does not run.

#include <cstddef>
#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <vector>

#include "Core/Combat/Casualties.h"
#include "Core/Combat/CombatField.h"
#include "Core/Combat/CombatReadout.h"
#include "Core/Combat/Fighters.h"
#include "Core/Combat/ImpactClock.h"
#include "Core/Match/MatchAuthority.h"
#include "Core/Support/IMineTrigger.h"

namespace Ordovan::Core {

/// An armed entity at this moment: ask for it once, then about many targets. Don't keep it.
struct Shooter {
    EntityState Entity;
    int Team = 0;
    WeaponProfile Weapon;
    /// The weapon's range with every bonus.
    double Reach = 0;
};

struct CombatFireReceipt {
    int Shots = 0;
    /// When the last of the bombs will land; none when all shots hit at once.
    std::optional<double> LastImpactAt;
};

class CombatRules final : public IMineTrigger {
public:
    /// Most targets that one search looks at.
    static constexpr std::size_t MaxAcquireCandidates = 256;

    /// `airHeight` is where aircraft fly and are aimed at; throws ArgumentRangeError outside 0 to 1,000,000.
    CombatRules(MatchAuthority& authority, ICombatPolicy& policy, std::optional<double> airHeight = {});

    CombatHooks& Hooks() { return field_.Hooks; }
    ImpactClock& Impacts() { return impacts_; }
    double AirAimHeight() const { return airHeight_; }

    // Questions

    /// None when it is dead, unarmed, neutral or switched off.
    std::optional<Shooter> TryShooter(const MatchStamp& expected, const EntityKey& attacker) const;
    /// An enemy in sight that this weapon works against, however far away.
    bool CanTarget(const Shooter& shooter, const EntityState& target) const;
    /// The same, and in range, or up to `extraRange` beyond.
    bool CanAttack(const Shooter& shooter, const EntityState& target, double extraRange = 0) const;
    bool CanTarget(const MatchStamp& expected, const EntityKey& attacker, const EntityKey& target) const;
    bool CanAttack(const MatchStamp& expected, const EntityKey& attacker, const EntityKey& target) const;
    /// CanTarget for somebody who commands this attacker.
    bool ValidateTargetForActor(const ActorHandle& actor, const MatchStamp& expected, const EntityKey& attacker,
                                const EntityKey& target) const;
    /// The nearest that it can attack; anti-air vehicles look for aircraft first. None for more than
    /// MaxAcquireCandidates.
    std::optional<EntityKey> TryFindTarget(const MatchStamp& expected, const EntityKey& attacker,
                                           std::span<const EntityKey> candidates) const;
    bool CanFireAtStructure(const MatchStamp& expected, const EntityKey& attacker) const;
    /// 0 to 2, by kills.
    int Rank(const EntityKey& unit) const;

    // Fire at will

    /// Fires the shots that are due, up to 8. None when there were none.
    std::optional<CombatFireReceipt> TryFireHost(const MatchStamp& expected, const EntityKey& attacker,
                                                 const EntityKey& target);
    /// It engages nobody now: shots that it did not fire are lost.
    bool IdleHost(const MatchStamp& expected, const EntityKey& attacker);
    /// At something that is no entity, such as a bridge, up to `reach` beyond the weapon's range. Calls `applyDamage`
    /// for each hit, for bombs when they land, and answers the number of shots.
    int TryFireAtStructureHost(const MatchStamp& expected, const EntityKey& attacker, const WorldPosition& aim,
                               double reach, const std::function<void(double damage)>& applyDamage);

    // Fire where a player aims: at most one shot a call

    /// At the first enemy along the ray.
    std::optional<CombatFireReceipt> TryFireAimed(const MatchStamp& expected, const EntityKey& attacker,
                                                  const WorldPosition& origin, const WorldPosition& direction);
    /// `extraRange` (0 to 16) is how far beyond its range the attacker would go for it.
    std::optional<EntityKey> TryFindAimedTarget(const MatchStamp& expected, const EntityKey& attacker,
                                                const WorldPosition& origin, const WorldPosition& direction,
                                                double extraRange = 0) const;
    /// At the enemy nearest to a place, within `radius` (up to 256).
    std::optional<CombatFireReceipt> TryFireAtPoint(const MatchStamp& expected, const EntityKey& attacker,
                                                    const WorldPosition& impactPoint, double radius);
    /// From a helicopter that aims downwards: near the point aimed at, else near the line.
    std::optional<CombatFireReceipt> TryFireAirToGround(const MatchStamp& expected, const EntityKey& attacker,
                                                        const WorldPosition& origin, const WorldPosition& direction);

    // Harm without a shot. Nobody earns a rank by it

    /// Whoever it is: hazards spare nobody.
    bool TryApplyHazardDamageHost(const MatchStamp& expected, const EntityKey& victim, double damage, DamageCause cause,
                                  const WorldPosition& origin);
    /// Like a shot of `warhead` on everybody in the circle, in the air too; the rim gets `edgeFactor` of it. Answers
    /// how many were hit.
    int ApplyHazardBlastHost(const MatchStamp& expected, const WorldPosition& center, double radius, double rawDamage,
                             WeaponType warhead, DamageCause cause, double edgeFactor);
    /// A supply truck of `owner` goes up: its enemies on the ground are hit as by a cannon. `radius` up to 64.
    int ApplySupplyBlastHost(const MatchStamp& expected, std::int64_t owner, const WorldPosition& center, double radius,
                             double rawDamage, double edgeFactor);
    /// A superweapon of `owner`: everybody in the circle but its team takes the same, whatever the armour.
    bool TryApplyAreaDamageHost(const MatchStamp& expected, std::int64_t owner, const WorldPosition& center,
                                double radius, double rawDamage, DamageCause cause);
    bool TryTriggerMineHost(const MatchStamp& expected, BuildingRules& buildings, const EntityKey& mine) override;

    // What happened

    /// Takes the oldest, up to `budget` (1 to 256).
    std::vector<CombatReadout> DrainReadouts(int budget);
    /// Lost because nobody drained them.
    std::int64_t DroppedReadouts() const { return casualties_.Readouts.Dropped(); }
    /// Errors of hooks and of OnDestroyed. Combat went on.
    std::int64_t LifecycleFaults() const { return field_.LifecycleFaults(); }

private:
    std::optional<Shooter> TryShooter(const EntityKey& attacker) const;
    bool CanFireAtStructure(const Shooter& shooter) const;
    /// It drops bombs, and no more of them fit into the air.
    bool IsWaitingForBombs(const Shooter& shooter) const;
    /// Neither on that team nor out of the match; neutral entities count.
    bool IsEnemy(int team, const EntityState& entity) const;
    /// Its place, and for aircraft the height at which they fly.
    WorldPosition AimPointOf(const EntityState& entity) const;
    /// 1 to 1.5.
    double RankMultiplier(const EntityKey& attacker) const;

    std::optional<CombatFireReceipt> Fire(const MatchStamp& expected, const EntityKey& attacker,
                                          const EntityKey& target, int mostShots);
    /// One shot at what a player's aim found, if anything.
    std::optional<CombatFireReceipt> FireOrIdle(const MatchStamp& expected, const EntityKey& attacker,
                                                const std::optional<EntityKey>& target);
    /// Lets one shot go and counts it. `land` is called at once, or, for a bomb, after its fall and with true.
    template <typename Landing>
    bool Release(const Shooter& shooter, const EntityKey& target, const WorldPosition& aim, double now,
                 CombatFireReceipt& receipt, Landing land);
    /// Takes both sides as they were at release.
    void Land(const Shooter& shooter, const EntityState& target, double rankMultiplier, bool isLate);
    void Strike(const Shooter& shooter, const EntityState& victim, double multiplier);
    void AwardKill(const Shooter& shooter);

    /// The enemy with the least measure, then the lowest key. Of those that `isCandidate` lets through, only the first
    /// MaxAcquireCandidates are measured.
    template <typename IsCandidate, typename Measure>
    std::optional<EntityKey> FindBest(const Shooter& shooter, IsCandidate isCandidate, Measure measure) const;
    /// `reachOf` tells how far from `point` the edge of somebody with such traits may be.
    template <typename ReachOf>
    std::optional<EntityKey> FindNearPoint(const Shooter& shooter, const WorldPosition& point, ReachOf reachOf) const;
    std::optional<EntityKey> FindAtAimPoint(const Shooter& shooter, const WorldPosition& origin,
                                            const WorldPosition& ray) const;
    std::optional<EntityKey> FindAlongSight(const Shooter& shooter, const WorldPosition& origin,
                                            const WorldPosition& ray) const;

    template <typename DamageOf>
    int Blast(const WorldPosition& center, double radius, DamageCause cause, DamageOf damageOf);

    CombatField field_;
    Fighters fighters_{field_};
    Casualties casualties_{field_, fighters_};
    ImpactClock impacts_;
    double airHeight_;
    Subscription identity_;
};

}  // namespace Ordovan::Core
