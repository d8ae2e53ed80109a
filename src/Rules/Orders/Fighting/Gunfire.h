#pragma once

// Has units and defences fire, and lets all others know at whom.
//
//     gunfire.FireAt(tank, enemy);
//     if (!gunfire.Defend(tower)) ...

#include <map>
#include <optional>

#include "Rules/Orders/Fighting/Retaliation.h"

namespace Ordovan::Rules {

using namespace Match;

class Gunfire {
public:
    Gunfire(const MatchState& state, CombatRules& combat, Assaults& assaults, const Lookout& lookout,
            Retaliation& retaliation, OrderBook& book)
        : state_(state),
          combat_(combat),
          assaults_(assaults),
          lookout_(lookout),
          retaliation_(retaliation),
          book_(book) {}

    /// A unit fires if its weapon is ready, and whoever is hit may answer.
    void FireAt(const EntityKey& unit, const EntityState& target);
    /// Fires at whoever comes near. False when nobody does.
    bool Defend(const Shooter& defence);
    /// Soldiers in a building attack whom they are told to as long as they reach them, else whoever comes near.
    bool FightFromInside(const Shooter& soldier);
    /// Whom a defence has just fired at.
    std::optional<EntityKey> TargetOf(const EntityKey& defence) const;

private:
    std::optional<CombatFireReceipt> Shoot(const EntityKey& attacker, const EntityState& target);

    const MatchState& state_;
    CombatRules& combat_;
    Assaults& assaults_;
    const Lookout& lookout_;
    Retaliation& retaliation_;
    OrderBook& book_;
    /// Whom each defence has fired at last.
    std::map<EntityKey, EntityKey> targets_;
};

}  // namespace Ordovan::Rules
