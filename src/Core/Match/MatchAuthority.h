#pragma once

// The only one who changes a match. It owns the state, admits the players, reads the clock, ends the match at its
// deadline and runs work that was planned for later.
//
//     MatchAuthority authority(clock, roster, settings);
//     authority.Start();
//     const auto tank = authority.TryAddEntity(EntityKind::Unit, "HeavyTank", owner, position, 400, 400);
//
// Operations that are refused answer false or nothing and change nothing.

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "Base/Event.h"
#include "Base/Faults.h"
#include "Core/Match/MatchState.h"

namespace Ordovan::Core {

class IMonotonicClock {
public:
    virtual ~IMonotonicClock() = default;
    /// Seconds; never falls, also not across restarts of the match.
    virtual double NowSeconds() = 0;
};

class MatchAuthority {
public:
    MatchAuthority(IMonotonicClock& clock, std::vector<RosterEntry> roster, MatchSettings settings,
                   IdSource ids = FreshUid);
    MatchAuthority(const MatchAuthority&) = delete;
    MatchAuthority& operator=(const MatchAuthority&) = delete;

    const MatchState& State() const { return state_; }
    /// The stamp is the match's own and the match runs.
    bool IsCurrent(const MatchStamp& stamp) const;

    /// Raised after the match has taken a new identity: drop all that belonged to the old one.
    Event<> IdentityInvalidated;

    /// Gives `owner` a new session and ends the former one. Throws ArgumentError "Owner not admitted.".
    ActorHandle IssueActor(std::int64_t owner, ActorNamespace actorNamespace);
    void RevokeActor(const ActorHandle& actor);
    bool Admitted(const ActorHandle& actor) const;

    /// The match clock's time; none when the clock fails or runs backwards, and then nothing must happen.
    std::optional<double> TryNow();
    bool Start(std::optional<double> deadline = std::nullopt);
    void End();
    /// Back to the lobby as a new match, without entities. Players keep their sessions.
    void RestartToLobby();
    /// The same match under a new stamp: every viewer starts afresh.
    void ResetViewEpoch();
    /// Ends a running match whose time is up. Answers whether it still runs.
    bool CheckDeadline(double now);

    std::optional<EntityKey> TryAddEntity(EntityKind kind, Name definitionId, std::int64_t owner,
                                          const WorldPosition& position, double hitPoints, double maxHitPoints,
                                          double resourceAmount = 0);
    /// Key, definition and maximum hit points never change.
    bool TryUpdateEntity(const EntityKey& key, std::int64_t owner, const WorldPosition& position, double headingRadians,
                         double hitPoints, double resourceAmount);
    /// Writes back a record that was read and altered.
    bool TryUpdateEntity(const EntityState& changed) {
        return TryUpdateEntity(changed.Key, changed.Owner, changed.Position, changed.HeadingRadians, changed.HitPoints,
                               changed.ResourceAmount);
    }
    bool RemoveEntity(const EntityKey& key);

    /// Runs `work` once at `deadline`, in the order of deadlines, then of scheduling: a missile comes down, soldiers
    /// land. It is dropped when the match ends or takes another identity before.
    bool TrySchedule(double deadline, std::function<void()> work);
    /// Runs up to `budget` (1 to 64) due works and answers how many were taken.
    int DrainScheduled(int budget);
    std::size_t PendingEvents() const { return scheduled_.size(); }
    /// Scheduled works that threw. The match goes on without them.
    std::int64_t ScheduledFaults() const { return scheduledFaults_.Count(); }

private:
    struct ScheduledEvent {
        double Deadline;
        std::function<void()> Work;
    };

    bool IsOwner(std::int64_t owner) const;
    bool IsInside(const WorldPosition& position) const;

    IMonotonicClock& clock_;
    IdSource ids_;
    MatchState state_;
    /// The current session of each admitted player.
    std::vector<ActorHandle> actors_;
    /// By deadline; all of them belong to the current stamp.
    std::vector<ScheduledEvent> scheduled_;
    double lastNow_ = -1;
    Faults clockFaults_{"OV Match"};
    Faults scheduledFaults_{"OV Match"};
};

}  // namespace Ordovan::Core
