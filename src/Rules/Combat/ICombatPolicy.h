#pragma once

#include "Match/Entities/Entity.h"

namespace Ordovan::Rules {

using namespace Match;

/// How well somebody's weapon works now.
struct CombatOperation {
    /// Whether it can fire at all: not from a building that is unfinished.
    bool Enabled = false;
    /// The part of its energy that the weapon gets, from 0 to 1. Defences short of energy fire more slowly.
    double EnergyMultiplier = 1;
};

/// What the combat rules ask the match around them.
class ICombatPolicy {
public:
    virtual ~ICombatPolicy() = default;
    virtual bool IsVisible(int team, const EntityState& target) = 0;
    virtual CombatOperation Operation(const EntityState& attacker) = 0;
    /// Told after an entity died of damage and was removed. `byOwner` is 0 when nobody in particular did it.
    virtual void OnDestroyed(const EntityState& destroyed, std::int64_t byOwner) = 0;
};

}  // namespace Ordovan::Rules
