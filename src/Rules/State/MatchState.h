#pragma once

// The facts of one match: who plays, where, the time, and every entity. All may read it; only the match authority
// changes it.

#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "Base/SharedList.h"
#include "Match/Entities/Entity.h"
#include "Match/Entities/Roster.h"
#include "Rules/State/EntityTable.h"

namespace Ordovan::Rules {

using namespace Match;

/// The one clock of a match. It stands still during a frame; whoever advances the match moves it, and never back.
struct MatchClock {
    /// Seconds since the match was made.
    double Now = 0;
};

/// What a match is played on and by which rules; fixed for its life.
struct MatchSettings {
    MatchKind Kind = MatchKind::Normal;
    std::string ContentRevision;
    std::string RulesRevision;
    double MapWidth = 768;
    double MapHeight = 768;
    /// The length of a cell's side, in world units.
    double GridSize = 8;
    /// For players who may read what their game doesn't show: see EntityTable.
    std::optional<std::uint32_t> IdSeed{};
};

class MatchState {
public:
    const Uid& MatchUid() const { return stamp_.MatchUid; }
    std::int64_t Epoch() const { return stamp_.Epoch; }
    const MatchStamp& Stamp() const { return stamp_; }
    MatchPhase Phase() const { return phase_; }
    double Now() const { return clock_.Now; }
    bool IsRunning() const { return phase_ == MatchPhase::Running; }
    MatchKind Kind() const { return settings_.Kind; }
    const MatchSettings& Settings() const { return settings_; }
    double MapWidth() const { return settings_.MapWidth; }
    double MapHeight() const { return settings_.MapHeight; }
    double GridSize() const { return settings_.GridSize; }
    int GridWidth() const { return gridWidth_; }
    int GridHeight() const { return gridHeight_; }
    /// When a running match ends by itself, in seconds of the match clock.
    std::optional<double> Deadline() const { return deadline_; }

    std::size_t EntityCount() const { return entities_.Size(); }
    /// A copy of the record as it is now.
    std::optional<EntityState> TryGetEntity(const EntityKey& key) const;
    /// A copy of the record as it is now; none also for an entity without hit points.
    std::optional<EntityState> TryGetLiving(const EntityKey& key) const;
    /// Every entity by kind, then id: the order in which the simulation walks. The same list while nothing changes;
    /// a list once taken stays as it is, whatever the match does next, for the first change while somebody holds it
    /// goes to a copy. Keep it in a variable for the walk:
    ///
    ///     const auto entities = state.SnapshotEntities();
    ///     for (const EntityState& entity : *entities) ...   // not `: *state.SnapshotEntities()`, which lets go at
    ///     once
    SharedList<EntityState> SnapshotEntities() const { return entities_.Snapshot(); }
    /// Of those who are meant, the one nearest to a place. Who is farther away than another isn't asked about.
    template <typename IsMeant>
    std::optional<EntityState> FindNearest(const WorldPosition& place, IsMeant isMeant) const {
        const auto entities = SnapshotEntities();
        const EntityState* nearest = nullptr;
        double least = std::numeric_limits<double>::infinity();
        for (const EntityState& entity : *entities) {
            const double distance = GroundDistance(entity.Position, place);
            if (distance < least && isMeant(entity)) {
                nearest = &entity;
                least = distance;
            }
        }
        return nearest ? std::optional(*nearest) : std::nullopt;
    }

    const std::vector<RosterEntry>& Roster() const { return roster_; }
    /// The player with that id; null for somebody who is not on the roster.
    const RosterEntry* FindPlayer(std::int64_t owner) const;
    /// The team of a participating member, else 0.
    int TeamOf(std::int64_t owner) const;

private:
    friend class MatchAuthority;
    MatchState(const MatchClock& clock, std::vector<RosterEntry> roster, MatchSettings settings, const Uid& uid);

    const MatchClock& clock_;
    MatchStamp stamp_;
    MatchPhase phase_ = MatchPhase::Lobby;
    MatchSettings settings_;
    int gridWidth_;
    int gridHeight_;
    std::optional<double> deadline_;
    std::vector<RosterEntry> roster_;
    EntityTable entities_;
};

}  // namespace Ordovan::Rules
