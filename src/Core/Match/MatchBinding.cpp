/*
 * Ties a rules object to the stamp its match had at construction. Each check compares the live
 * state with that copy, so a new stamp makes the binding stale even if Invalidate was refused or
 * never called.
 */
#include "Core/Match/MatchBinding.h"

#include <cmath>
#include <string>

#include "Base/Errors.h"

namespace Ordovan::Core {

MatchBinding::MatchBinding(MatchAuthority& authority, std::function<void()> onIdentityInvalidated)
    : authority_(authority), stamp_(authority.State().Stamp()) {
    if (onIdentityInvalidated) {
        identity_ = authority.IdentityInvalidated.Subscribe(std::move(onIdentityInvalidated));
    }
}

bool MatchBinding::IsValid() const {
    // Lobby and running match both pass; CanStep and CanSetSandboxPolicy go through IsCurrent,
    // which needs a running one.
    return valid_ && State().Stamp() == stamp_ && State().Phase() != MatchPhase::Ended;
}

bool MatchBinding::IsCurrent() const {
    return valid_ && authority_.IsCurrent(stamp_);
}

bool MatchBinding::CanStep(double dt) const {
    // A `dt` of 0 passes; NaN, infinity and negative values don't.
    return !changing_ && IsCurrent() && std::isfinite(dt) && dt >= 0;
}

bool MatchBinding::CanSetSandboxPolicy(const MatchStamp& expected, std::optional<std::int64_t> sandboxOwner,
                                       std::int64_t owner) const {
    const RosterEntry* player = State().FindPlayer(owner);
    return !changing_ && IsCurrent() && expected == stamp_ && State().Kind() == MatchKind::Sandbox &&
           sandboxOwner == owner && player && player->Namespace == ActorNamespace::Human && player->Participating;
}

bool MatchBinding::Invalidate() {
    // The false answer tells the rules object to keep its data, which the change under way may
    // still be using.
    if (changing_) {
        return false;
    }
    valid_ = false;
    return true;
}

void RequireSameMatch(const MatchStamp& expected, const MatchStamp& given, const char* type, const char* parameter) {
    if (given != expected) {
        throw ArgumentError(std::string(type) + " stamp must match MatchAuthority stamp.", parameter);
    }
}

}  // namespace Ordovan::Core
