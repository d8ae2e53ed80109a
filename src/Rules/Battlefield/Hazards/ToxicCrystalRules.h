#pragma once

// Crystal poisons the infantry that stands on it. Whoever has nothing to do there walks off.
//
//     ToxicCrystalRules toxicity(economy, combat);
//     toxicity.IsFree = [&](const EntityKey& unit) { return MayLeave(unit, Urge::Poison, book, hooks); };
//     toxicity.Send = [&](const EntityKey& unit, const WorldPosition& place) { ... };
//     toxicity.Tick(0.5);

#include <functional>
#include <unordered_map>

#include "Rules/Combat/CombatRules.h"
#include "Rules/Economy/EconomyRules.h"

namespace Ordovan::Rules {

using namespace Match;

class ToxicCrystalRules {
public:
    ToxicCrystalRules(EconomyRules& economy, CombatRules& combat);

    /// Whether the unit may leave its place by itself.
    std::function<bool(const EntityKey& unit)> IsFree;
    std::function<void(const EntityKey& unit, const WorldPosition& place)> Send;

    void Tick(double dt);
    /// Where the unit can stay that wants to be there: the nearest place without crystal, if that would poison it.
    WorldPosition FindCleanGround(const EntityState& unit, const WorldPosition& place) const;

private:
    bool IsPoisonedAt(const EntityState& unit, const WorldPosition& place) const;
    bool ShouldLeave(const EntityState& unit) const;

    MatchAuthority& authority_;
    EconomyRules& economy_;
    CombatRules& combat_;
    /// Seconds that each soldier has been on crystal, or since they were last sent off.
    std::unordered_map<EntityKey, double> seconds_;
};

}  // namespace Ordovan::Rules
