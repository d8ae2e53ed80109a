#pragma once

#include "Match/Entities/Entity.h"

namespace Ordovan::Rules {

using namespace Match;

struct MatchRules;

/// Tells the rules that an entity is gone, so that none of them goes on with it.
class MatchRemovals {
public:
    explicit MatchRemovals(MatchRules& rules) : rules_(rules) {}

    /// It died, and is no longer in the match.
    void OnDestroyed(const EntityState& destroyed);
    /// It left in whatever way: it died, was used up or packed up. So did its passengers.
    void ForgetUnit(const EntityKey& unit);

private:
    void OnUnitDestroyed(const EntityState& unit);
    void OnBuildingDestroyed(const EntityKey& building);

    MatchRules& rules_;
    bool inDestroyed_ = false;
};

}  // namespace Ordovan::Rules
