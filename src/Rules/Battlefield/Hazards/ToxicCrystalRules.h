#pragma once

// Crystal poisons the infantry that stands on it. The soldiers of computer players walk off when they have nothing else
// to do; those of humans wait for their orders.
//
//     ToxicCrystalRules toxicity(economy, combat);
//     toxicity.IsIdle = [&](const EntityKey& unit) { ... };
//     toxicity.Send = [&](const EntityKey& unit, const WorldPosition& place) { ... };
//     toxicity.Tick(0.5);

#include <functional>
#include <optional>
#include <unordered_map>

#include "Rules/Combat/CombatRules.h"
#include "Rules/Economy/EconomyRules.h"

namespace Ordovan::Rules {

using namespace Match;

class ToxicCrystalRules {
public:
    ToxicCrystalRules(EconomyRules& economy, CombatRules& combat);

    std::function<bool(const EntityKey& unit)> IsIdle;
    std::function<void(const EntityKey& unit, const WorldPosition& place)> Send;

    void Tick(double dt);

private:
    bool ShouldLeave(const EntityState& unit) const;
    /// The nearest ground without crystal.
    std::optional<WorldPosition> FindCleanGround(CellCoordinate from) const;

    MatchAuthority& authority_;
    EconomyRules& economy_;
    CombatRules& combat_;
    /// Seconds that each soldier has been on crystal, or since they were last sent off.
    std::unordered_map<EntityKey, double> seconds_;
};

}  // namespace Ordovan::Rules
