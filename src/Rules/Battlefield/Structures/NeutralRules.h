#pragma once

// Engineers take buildings over, neutral ones and those of enemies: once one has come near enough, the building changes
// hands at once, and the engineer is used up.
//
//     if (neutral.CanCapture(engineer, derrick)) ...   // now bring the engineer there
//     if (neutral.IsInReach(derrick, engineer.Position)) neutral.TryCapture(engineer.Key, derrick);

#include "Rules/Production/ProductionRules.h"
#include "Rules/Vision/TeamVisibility.h"

namespace Ordovan::Rules {

using namespace Match;

class NeutralRules {
public:
    NeutralRules(EconomyRules& economy, BuildingRules& buildings, ProductionRules& production,
                 TeamVisibility& visibility);

    /// Whether the engineer could take the building over once it is there. Never buildings of its own team, and what
    /// the team can't see.
    bool CanCapture(const EntityState& engineer, const EntityKey& building) const;
    /// Whether the engineer's team sees the place.
    bool IsInSight(const EntityState& engineer, const WorldPosition& place) const;
    bool IsInReach(const EntityKey& building, const WorldPosition& place) const;
    bool TryCapture(const EntityKey& engineer, const EntityKey& building);
    /// The derricks that the player has taken are anybody's again.
    void Release(std::int64_t owner);

private:
    MatchAuthority& authority_;
    EconomyRules& economy_;
    BuildingRules& buildings_;
    ProductionRules& production_;
    TeamVisibility& visibility_;
};

}  // namespace Ordovan::Rules
