#pragma once

// Decides for each armed unit and each defence whom it fights: as ordered, as it finds enemies, or in answer to a shot.
// Whether and how a weapon fires is up to the combat rules.

#include <optional>
#include <vector>

#include "Core/Combat/CombatRules.h"
#include "Core/Economy/BuildingRules.h"
#include "Hosting/Orders/OrderBook.h"
#include "Hosting/Orders/OrderHooks.h"

namespace Ordovan::Hosting {

class UnitMovement;

class UnitCombat {
public:
    UnitCombat(MatchAuthority& authority, CombatRules& combat, UnitMovement& movement, OrderBook& book,
               const OrderHooks& hooks);

    void Tick(const std::vector<BuildingSnapshot>& buildings);

    /// Whom a unit attacks, or a defence has just fired at.
    std::optional<EntityKey> GetTarget(const EntityKey& attacker) const;

private:
    MatchAuthority& authority_;
    CombatRules& combat_;
    UnitMovement& movement_;
    OrderBook& book_;
    const OrderHooks& hooks_;
};

}  // namespace Ordovan::Hosting
