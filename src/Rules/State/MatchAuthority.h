#pragma once

// The only one who changes a match. It owns the state, admits the players, reads the clock and ends the match at its
// deadline.
//
//     MatchAuthority authority(clock, roster, settings);
//     authority.Start();
//     const auto tank = authority.TryAddEntity(EntityKind::Unit, "HeavyTank", owner, position, 400, 400);
//
// Operations that are refused answer false or nothing and change nothing.

#include <cstdint>
#include <optional>
#include <vector>

#include "Rules/State/ActorContext.h"
#include "Rules/State/MatchState.h"

namespace Ordovan::Rules {

using namespace Match;

class MatchAuthority {
public:
    MatchAuthority(const MatchClock& clock, std::vector<RosterEntry> roster, MatchSettings settings,
                   IdSource ids = FreshUid);
    MatchAuthority(const MatchAuthority&) = delete;
    MatchAuthority& operator=(const MatchAuthority&) = delete;

    const MatchState& State() const { return state_; }
    double Now() const { return state_.Now(); }

    /// Gives `owner` a new session and ends the former one. Throws ArgumentError "Owner not admitted.".
    ActorHandle IssueActor(std::int64_t owner, ActorNamespace actorNamespace);
    void RevokeActor(const ActorHandle& actor);
    bool Admitted(const ActorHandle& actor) const;

    /// Takes the match from the lobby to its beginning; once. It ends by itself at `deadline`, in seconds of the match
    /// clock.
    bool Start(std::optional<double> deadline = std::nullopt);
    void End();
    /// Ends a running match whose time is up.
    void CheckDeadline();

    std::optional<EntityKey> TryAddEntity(EntityKind kind, Name definitionId, std::int64_t owner,
                                          const WorldPosition& position, double hitPoints, double maxHitPoints,
                                          double resourceAmount = 0);
    /// Writes back a record that was read and altered. Key, definition and maximum hit points never change.
    bool TryUpdateEntity(const EntityState& changed);
    bool RemoveEntity(const EntityKey& key);
    /// Brings somebody back who was removed for a while, such as a passenger: it is the same one, with the same key.
    bool TryReturnEntity(const EntityState& removed);

private:
    bool IsOwner(std::int64_t owner) const;
    bool IsInside(const WorldPosition& position) const;

    IdSource ids_;
    MatchState state_;
    /// The current session of each admitted player.
    std::vector<ActorHandle> actors_;
};

}  // namespace Ordovan::Rules
