#pragma once

// Where other rules take part in combat. Each may be left empty. Set them when the match is built:
//
//     combat.Hooks().RangeMultiplier = [&](const EntityKey& unit) { return garrisons.RangeMultiplier(unit); };

#include <functional>

#include "Core/Combat/DamageCause.h"
#include "Core/Match/Entity.h"

namespace Ordovan::Core {

struct CombatHooks {
    /// Time between two shots; kept within 0.5 and 1, so that it can only hasten fire.
    std::function<double(const EntityKey& attacker)> FireIntervalMultiplier;
    /// Both lengthen the range: together 1 to 2.
    std::function<double(const EntityKey& attacker)> RangeMultiplier;
    std::function<double(const EntityKey& attacker)> PossessedRangeBonus;
    /// Cover, as a factor between 0 and 1 of what a hit takes.
    std::function<double(const EntityState& attacker, const EntityState& victim, WeaponType weapon)> DamageModifier;
    /// The shots of such an attacker are for show.
    std::function<bool(const EntityState& attacker)> HarmlessAttacker;

    std::function<void(const EntityKey& attacker, int shots)> ShotsFired;
    /// A shot at something on the ground landed.
    std::function<void(const WorldPosition& center, WeaponType weapon, double splash, double rawDamage,
                       const EntityKey& target)>
        ImpactObserved;
    /// Something landed on the ground that may set off what explodes there.
    std::function<void(const WorldPosition& center, DamageCause cause, double splash)> ExplosiveImpact;
};

}  // namespace Ordovan::Core
