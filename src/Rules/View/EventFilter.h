#pragma once

#include <optional>

#include "Match/Picture/AbilityRecords.h"
#include "Match/Picture/CombatReadout.h"
#include "Match/Picture/ViewRecords.h"
#include "Rules/State/MatchState.h"
#include "Rules/Vision/TeamVisibility.h"

namespace Ordovan::Rules {

using namespace Match;

/// Tells one player of what has just happened, as far as they may know it. Ask at once, not when the player looks: by
/// then their team may see other places.
class EventFilter {
public:
    EventFilter(const MatchState& state, const TeamVisibility& visibility, std::int64_t viewer)
        : state_(state), visibility_(visibility), viewer_(viewer), team_(state.TeamOf(viewer)) {}

    /// None when the player must not learn of it.
    std::optional<ProjectedReadout> Tell(const CombatReadout& readout) const;
    std::optional<AbilityReadout> Tell(const AbilityReadout& strike) const;

private:
    bool Sees(const WorldPosition& position) const { return visibility_.IsPositionVisible(team_, position); }
    bool IsTeamMate(std::int64_t owner) const { return state_.TeamOf(owner) == team_; }

    const MatchState& state_;
    const TeamVisibility& visibility_;
    std::int64_t viewer_;
    int team_;
};

}  // namespace Ordovan::Rules
