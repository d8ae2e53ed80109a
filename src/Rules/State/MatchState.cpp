/*
 * Answers what others ask about a match. Entities go out as copies, because a pointer into the
 * table is good only until its next change, while players go out as pointers into the roster.
 */
#include "Rules/State/MatchState.h"

#include <algorithm>

namespace Ordovan::Rules {

// The grid is computed from `settings_`, which must stay declared before it. A part of a cell is
// cut off: 768 / 8 gives 96 cells, and so does 770 / 8.
MatchState::MatchState(const MatchClock& clock, std::vector<RosterEntry> roster, MatchSettings settings, const Uid& uid)
    : clock_(clock),
      stamp_{uid, 1, 1},
      settings_(std::move(settings)),
      gridWidth_(static_cast<int>(settings_.MapWidth / settings_.GridSize)),
      gridHeight_(static_cast<int>(settings_.MapHeight / settings_.GridSize)),
      roster_(std::move(roster)),
      entities_(settings_.IdSeed) {}

std::optional<EntityState> MatchState::TryGetEntity(const EntityKey& key) const {
    const EntityState* record = entities_.Find(key);
    return record ? std::optional(*record) : std::nullopt;
}

std::optional<EntityState> MatchState::TryGetLiving(const EntityKey& key) const {
    const EntityState* record = entities_.Find(key);
    return record && record->IsAlive() ? std::optional(*record) : std::nullopt;
}

const RosterEntry* MatchState::FindPlayer(std::int64_t owner) const {
    const auto found = std::ranges::find(roster_, owner, &RosterEntry::Owner);
    return found == roster_.end() ? nullptr : &*found;
}

int MatchState::TeamOf(std::int64_t owner) const {
    const RosterEntry* player = FindPlayer(owner);
    return player && player->Participating ? player->Team : 0;
}

}  // namespace Ordovan::Rules
