#pragma once

// Who may shoot at whom, how often, and what it does. The one authority over weapons and hit points of a match.
//
//     CombatRules combat(authority, policy);
//     if (combat.CanAttack(tank, enemy)) combat.TryFire(tank, enemy);
//
// It keeps no orders and no places: whoever gives orders asks it twice a second to fire or to idle.

#include <cstddef>
#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <vector>

#include "Match/Picture/CombatReadout.h"
#include "Rules/Combat/Casualties.h"
#include "Rules/Combat/CombatField.h"
#include "Rules/Combat/Fighters.h"
#include "Rules/State/MatchAuthority.h"
#include "Rules/Time/Timetable.h"

namespace Ordovan::Rules {

using namespace Match;

/// An armed entity at this moment: ask for it once, then about many targets. Don't keep it.
struct Shooter {
    EntityState Entity;
    int Team = 0;
    WeaponProfile Weapon;
    /// The weapon's range with every bonus.
    double Reach = 0;
    const CombatTraits* Traits = nullptr;
};

struct CombatFireReceipt {
    /// Whom they were meant for, and its hit points before.
    EntityKey Target{};
    double HitPointsBefore = 0;
    int Shots = 0;
    /// When the last of the bombs will land, in seconds of the match clock; none when all shots hit at once.
    std::optional<double> LastImpactAt{};
};

class CombatRules {
public:
    /// The most targets that one search looks at.
    static constexpr std::size_t MaxAcquireCandidates = 256;
    /// The most bombs in the air. Whoever would drop one more waits.
    static constexpr std::size_t MaxFallingBombs = 256;

    /// `airHeight` is where aircraft fly and are aimed at.
    CombatRules(MatchAuthority& authority, ICombatPolicy& policy, std::optional<double> airHeight = {});

    CombatHooks& Hooks() { return field_.Hooks; }
    double AirAimHeight() const { return airHeight_; }

    // Questions

    /// The attacker as it could fire now; none when it is dead, unarmed, neutral or switched off.
    std::optional<Shooter> TryShooter(const EntityKey& attacker) const;
    /// An enemy that this weapon works against, seen or not.
    bool CouldTarget(const Shooter& shooter, const EntityState& target) const;
    /// An enemy in sight that this weapon works against, however far away.
    bool CanTarget(const Shooter& shooter, const EntityState& target) const;
    /// Whether the target is such an enemy and in range, or up to `extraRange` beyond.
    bool CanAttack(const Shooter& shooter, const EntityState& target, double extraRange = 0) const;
    bool CouldTarget(const EntityKey& attacker, const EntityKey& target) const;
    bool CanTarget(const EntityKey& attacker, const EntityKey& target) const;
    bool CanAttack(const EntityKey& attacker, const EntityKey& target) const;
    /// Whom it attacks by itself: the nearest in range, first those who can shoot back, walls last. Anti-air vehicles
    /// look for aircraft before all others. None for more than MaxAcquireCandidates.
    std::optional<EntityKey> TryFindTarget(const Shooter& shooter, std::span<const EntityKey> candidates) const;
    bool CanFireAtStructure(const EntityKey& attacker) const;
    /// The unit's rank by its kills, from 0 to 2.
    int Rank(const EntityKey& unit) const;

    // Fire at will

    /// Lets the bombs land whose time has come.
    void LandBombs() { bombs_.Run(field_.Now()); }
    /// Fires the shots that are due, up to 8. None when there were none.
    std::optional<CombatFireReceipt> TryFire(const EntityKey& attacker, const EntityKey& target);
    /// The attacker engages nobody now: shots that it did not fire are lost.
    void Idle(const EntityKey& attacker);
    /// Fires at something that is no entity, such as a bridge, up to `reach` beyond the weapon's range. Calls
    /// `applyDamage` for each hit, for bombs when they land, and answers the number of shots.
    int TryFireAtStructure(const EntityKey& attacker, const WorldPosition& aim, double reach,
                           const std::function<void(double damage)>& applyDamage);

    // Fire where a player aims: at most one shot a call

    /// Fires at the first enemy along the ray.
    std::optional<CombatFireReceipt> TryFireAimed(const EntityKey& attacker, const WorldPosition& origin,
                                                  const WorldPosition& direction);
    /// `extraRange` is how far beyond its range the attacker would go for it.
    std::optional<EntityKey> TryFindAimedTarget(const EntityKey& attacker, const WorldPosition& origin,
                                                const WorldPosition& direction, double extraRange = 0) const;
    /// Fires at the enemy nearest to a place, within `radius`.
    std::optional<CombatFireReceipt> TryFireAtPoint(const EntityKey& attacker, const WorldPosition& impactPoint,
                                                    double radius);
    /// Fires from a helicopter that aims downwards: at an enemy near the point aimed at, else near the line.
    std::optional<CombatFireReceipt> TryFireAirToGround(const EntityKey& attacker, const WorldPosition& origin,
                                                        const WorldPosition& direction);

    // Harm without a shot. Nobody earns a rank by it

    /// Whoever it is: hazards spare nobody.
    void ApplyHazardDamage(const EntityKey& victim, double damage, DamageCause cause, const WorldPosition& origin);
    /// Like a shot of `warhead` on everybody in the circle, in the air too; the rim gets `edgeFactor` of it.
    void ApplyHazardBlast(const WorldPosition& center, double radius, double rawDamage, WeaponType warhead,
                          DamageCause cause, double edgeFactor);
    /// A supply truck of `owner` goes up: its enemies on the ground are hit as by a cannon.
    void ApplySupplyBlast(std::int64_t owner, const WorldPosition& center, double radius, double rawDamage,
                          double edgeFactor);
    /// A superweapon of `owner`: everybody in the circle but its team takes the same, whatever the armour.
    void ApplyAreaDamage(std::int64_t owner, const WorldPosition& center, double radius, double rawDamage,
                         DamageCause cause);
    /// Sets a mine off when an enemy on the ground stands near enough.
    void TriggerMine(const EntityKey& mine);

    // What happened

    /// Takes all that happened since the last call.
    std::vector<CombatReadout> TakeReadouts() { return casualties_.Readouts.Take(); }
    /// Shots and hits that were too many.
    std::int64_t DroppedReadouts() const { return casualties_.Readouts.Dropped(); }

private:
    bool CanFireAtStructure(const Shooter& shooter) const;
    /// Whether the shooter drops bombs, and no more of them fit into the air.
    bool IsWaitingForBombs(const Shooter& shooter) const;
    /// Neither on that team nor out of the match; neutral entities count.
    bool IsEnemy(int team, const EntityState& entity) const;
    /// Where others aim to hit the entity: its place, and for aircraft the height at which they fly.
    WorldPosition AimPointOf(const EntityState& entity) const;
    /// What the attacker's damage is multiplied by for its rank, from 1 to 1.5.
    double RankMultiplier(const EntityKey& attacker) const;

    std::optional<CombatFireReceipt> Fire(const EntityKey& attacker, const EntityKey& target, int mostShots);
    /// One shot at what a player's aim found, if anything.
    std::optional<CombatFireReceipt> FireOrIdle(const EntityKey& attacker, const std::optional<EntityKey>& target);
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
    void Blast(std::int64_t owner, const WorldPosition& center, double radius, DamageCause cause, DamageOf damageOf);

    CombatField field_;
    Fighters fighters_;
    Casualties casualties_{field_, fighters_};
    Timetable bombs_;
    double airHeight_;
};

}  // namespace Ordovan::Rules
