#pragma once

// Where other rules take part in combat. Set them when the match is built; until then, nothing is changed and nobody
// told:
//
//     combat.Hooks().RangeMultiplier = [&](const EntityKey& unit) { return garrisons.RangeMultiplier(unit); };

#include <functional>

#include "Match/Entities/Entity.h"
#include "Match/Picture/DamageCause.h"

namespace Ordovan::Rules {

using namespace Match;

struct CombatFireReceipt;

struct CombatHooks {
    /// What the time between two shots is multiplied by.
    std::function<double(const EntityKey& attacker)> FireIntervalMultiplier = [](const EntityKey&) { return 1; };
    /// What the range is multiplied by. The two count together.
    std::function<double(const EntityKey& attacker)> RangeMultiplier = [](const EntityKey&) { return 1; };
    std::function<double(const EntityKey& attacker)> PossessedRangeBonus = [](const EntityKey&) { return 1; };
    /// The part of a hit's damage that gets through the victim's cover.
    std::function<double(const EntityState& attacker, const EntityState& victim, WeaponType weapon)> DamageModifier =
        [](const EntityState&, const EntityState&, WeaponType) { return 1; };

    /// At an entity, whoever told the attacker to.
    std::function<void(const EntityKey& attacker, const CombatFireReceipt& shots)> ShotsFired =
        [](const EntityKey&, const CombatFireReceipt&) {};
    /// A shot at something on the ground landed.
    std::function<void(const WorldPosition& center, WeaponType weapon, double splash, double rawDamage,
                       const EntityKey& target)>
        ImpactObserved = [](const WorldPosition&, WeaponType, double, double, const EntityKey&) {};
    /// Something landed on the ground that may set off what explodes there.
    std::function<void(const WorldPosition& center, DamageCause cause, double splash)> ExplosiveImpact =
        [](const WorldPosition&, DamageCause, double) {};
};

}  // namespace Ordovan::Rules
