/*
 * Guards the bounds of a match's identity and of its members: a bad stamp from outside becomes
 * none, a bad roster entry throws.
 */
#include "Match/Entities/Roster.h"

#include "Base/Enums.h"
#include "Base/Errors.h"
#include "Match/Entities/Entity.h"

namespace Ordovan::Match {

std::optional<MatchStamp> MatchStamp::TryCreate(std::string_view uid, std::int64_t epoch, std::int64_t generation) {
    // Text that does not parse becomes the default Uid, which leaves the refusal to IsValid.
    const MatchStamp stamp{Uid::Parse(uid).value_or(Uid{}), epoch, generation};
    return stamp.IsValid() ? std::optional(stamp) : std::nullopt;
}

bool MatchStamp::IsValid() const {
    return !MatchUid.IsNone() && CoreLimits::PositiveId(Epoch) && CoreLimits::PositiveId(Generation);
}

RosterEntry::RosterEntry(std::int64_t owner, int team, ActorNamespace actorNamespace, bool participating,
                         Ordovan::Faction faction)
    : Owner(owner), Team(team), Namespace(actorNamespace), Participating(participating), Faction(faction) {
    if (!IsDefined(faction)) {
        throw ArgumentRangeError("faction");
    }
    // Negative owners are allowed; 0 is not, since it marks neutral entities.
    const bool ownerFits = owner != 0 && owner >= -MaxExactInteger && owner <= MaxExactInteger;
    // Who plays needs a team from 1 to 64; who doesn't may also have 0.
    const bool teamFits = team >= (participating ? 1 : 0) && team <= 64;
    const bool namespaceFits = actorNamespace == ActorNamespace::Human || actorNamespace == ActorNamespace::Ai;
    if (!ownerFits || !teamFits || !namespaceFits) {
        throw ArgumentRangeError("owner");
    }
}

}  // namespace Ordovan::Match
