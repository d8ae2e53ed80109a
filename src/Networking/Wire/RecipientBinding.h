#pragma once

#include <cstdint>
#include <string>

#include "Match/Entities/Roster.h"
#include "Networking/Wire/Fields.h"

namespace Ordovan::Networking {

/// Whom snapshots are for: one connection of one player to one incarnation of a match. All that travels names it, and
/// whatever names another is refused.
struct RecipientBinding {
    Match::MatchStamp Stamp;
    /// The revisions of content and rules that both sides must have.
    std::string ContentIdentity{};
    std::string RulesVersion{};
    int ViewerTeam = 0;
    /// Any text of up to 128 printable ASCII characters.
    std::string SessionId{};
    /// Rises with each connection of the session.
    std::int64_t SessionGeneration = 0;

    bool IsValid() const;
    bool operator==(const RecipientBinding&) const = default;
};

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, Match::MatchStamp>& stamp);

/// Only the session is read; the rest must be known before.
template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, RecipientBinding>& binding);

}  // namespace Ordovan::Networking
