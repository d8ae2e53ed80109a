#pragma once

#include <memory>

#include "Match/Entities/Roster.h"

namespace Ordovan::Rules {

using namespace Match;

class MatchAuthority;

/// An admitted player's right to command. Only the authority makes them; it also tells whether one still counts.
class ActorContext {
public:
    std::int64_t Owner() const { return entry_.Owner; }
    int Team() const { return entry_.Team; }
    ActorNamespace Namespace() const { return entry_.Namespace; }
    Ordovan::Faction Faction() const { return entry_.Faction; }
    /// Secret between the player and the host.
    const Uid& SessionId() const { return sessionId_; }

private:
    friend class MatchAuthority;
    ActorContext(const RosterEntry& entry, const Uid& sessionId) : entry_(entry), sessionId_(sessionId) {}

    RosterEntry entry_;
    Uid sessionId_;
};

using ActorHandle = std::shared_ptr<const ActorContext>;

}  // namespace Ordovan::Rules
