/*
 * Subtracts the owner's team from all other participating players: 2 against 3 gives 1, 3 against
 * 2 gives 0.
 */
#include "Rules/State/Outnumbered.h"

#include <algorithm>

namespace Ordovan::Rules {

int OutnumberedBy(const MatchState& state, std::int64_t owner) {
    const int team = state.TeamOf(owner);
    int more = 0;
    for (const RosterEntry& player : state.Roster()) {
        more += !player.Participating ? 0 : player.Team == team ? -1 : 1;
    }
    return std::max(0, more);
}

}  // namespace Ordovan::Rules
