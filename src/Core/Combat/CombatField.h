#pragma once

// The match as combat sees it: who lives, on which team, what each is made of, and what other rules add through their
// hooks. The parts of combat read entities afresh through it before every shot and hit.

#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

#include "Base/Faults.h"
#include "Core/Combat/CombatHooks.h"
#include "Core/Combat/CombatTraits.h"
#include "Core/Combat/ICombatPolicy.h"
#include "Core/Match/MatchAuthority.h"

namespace Ordovan::Core {

class CombatField {
public:
    CombatField(MatchAuthority& authority, ICombatPolicy& policy);

    MatchAuthority& Authority() const { return authority_; }
    const MatchState& State() const { return authority_.State(); }
    /// The time, while the match of that stamp runs. Ends it when its time is up.
    std::optional<double> Running(const MatchStamp& expected) const;

    /// None when it is gone, dead or a resource.
    std::optional<EntityState> TryLive(const EntityKey& key) const;
    /// 0 for neutral owners; none for owners who don't take part.
    std::optional<int> TryTeam(std::int64_t owner) const;
    /// For its owner's faction.
    const CombatTraits& TraitsOf(const EntityState& entity) const;

    /// Calls `work` with everybody alive within `radius` of `center` and the distance, by kind and id. They are chosen
    /// first, so `work` may change the match; then the records are as they were before.
    template <typename Work>
    void ForEachWithin(const WorldPosition& center, double radius, Work work) {
        // Somebody's death may lead to another blast, which then finds no list to borrow.
        std::vector<EntityState> near = std::exchange(near_, {});
        near.clear();
        CollectWithin(center, radius, near);
        for (const EntityState& entity : near) {
            work(entity, GroundDistance(entity.Position, center));
        }
        near_ = std::move(near);
    }

    // The policy and the hooks, with errors caught and counted, and answers kept within bounds

    bool IsVisible(int team, const EntityState& target) const;
    CombatOperation Operation(const EntityState& attacker) const;
    void TellDestroyed(const EntityState& destroyed, const EntityKey& attacker);

    /// 1 to 2.
    double RangeFactor(const EntityKey& attacker) const;
    /// 0.5 to 1.
    double IntervalFactor(const EntityKey& attacker) const;
    /// 0 to 1.
    double DamageFactor(const EntityState& attacker, const EntityState& victim, WeaponType weapon) const;
    bool IsHarmless(const EntityState& attacker) const;
    void TellShotsFired(const EntityKey& attacker, int shots);
    void TellImpact(const WorldPosition& center, WeaponType weapon, double splash, double rawDamage,
                    const EntityKey& target);
    void TellExplosion(const WorldPosition& center, DamageCause cause, double splash);

    /// Runs what belongs to other rules; false when it threw.
    template <typename Work>
    bool Guard(std::string_view place, Work&& work) const {
        return lifecycleFaults_.Guard(place, std::forward<Work>(work));
    }

    CombatHooks Hooks;
    /// Errors that may have left the match in disorder.
    std::int64_t LifecycleFaults() const { return lifecycleFaults_.Count(); }

private:
    void CollectWithin(const WorldPosition& center, double radius, std::vector<EntityState>& into) const;
    template <typename Hook, typename... Arguments>
    double Factor(std::string_view place, const Hook& hook, const Arguments&... arguments) const;

    MatchAuthority& authority_;
    ICombatPolicy& policy_;
    CombatTraitsTable traits_;
    std::vector<EntityState> near_;
    mutable Faults policyFaults_{"OV Combat"};
    mutable Faults lifecycleFaults_{"OV Combat"};
};

}  // namespace Ordovan::Core
