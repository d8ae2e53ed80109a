#pragma once

// Who plays, and for whom: a match's identity, and its members.

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "Base/Ids.h"
#include "Definitions/Faction.h"

namespace Ordovan::Match {

enum class MatchPhase : std::int32_t { Lobby, Running, Ended };
constexpr MatchPhase LastOf(MatchPhase) {
    return MatchPhase::Ended;
}
enum class MatchKind : std::int32_t { Normal, Training, Sandbox, Blitz };
constexpr MatchKind LastOf(MatchKind) {
    return MatchKind::Blitz;
}
/// Whether somebody wins such a match; then it has crates, storms and nights.
constexpr bool IsContest(MatchKind kind) {
    return kind == MatchKind::Normal || kind == MatchKind::Blitz;
}
enum class ActorNamespace : std::int32_t { Human, Ai };

/// Names one incarnation of a match. Whoever remembers an older one must stop acting.
struct MatchStamp {
    Uid MatchUid;
    std::int64_t Epoch = 0;
    std::int64_t Generation = 0;

    /// Makes a stamp from values that arrive from outside; none when one of them is out of bounds.
    static std::optional<MatchStamp> TryCreate(std::string_view uid, std::int64_t epoch, std::int64_t generation);
    bool IsValid() const;
    bool operator==(const MatchStamp&) const = default;
};

/// One member of a match. Throws ArgumentRangeError for an owner of 0, a team outside 0 to 64, or team 0 for
/// somebody who plays.
class RosterEntry {
public:
    RosterEntry(std::int64_t owner, int team, ActorNamespace actorNamespace, bool participating = true,
                Faction faction = Faction::Vanguard);

    std::int64_t Owner;
    int Team;
    ActorNamespace Namespace;
    bool Participating;
    Ordovan::Faction Faction;
    /// What the others read; empty where nobody else plays.
    std::string Name{};

    bool operator==(const RosterEntry&) const = default;
};

}  // namespace Ordovan::Match
