#include "Core/Match/MatchBinding.h"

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
    return valid_ && State().Stamp() == stamp_ && State().Phase() != MatchPhase::Ended;
}

bool MatchBinding::IsCurrent() const {
    return valid_ && authority_.IsCurrent(stamp_);
}

bool MatchBinding::Accepts(const CommandExecution& execution) const {
    return IsCurrent() && &execution.State == &State() && authority_.Admitted(execution.Actor) &&
           execution.Request.MatchUid == stamp_.MatchUid && execution.Request.Epoch == stamp_.Epoch;
}

void RequireSameMatch(const MatchStamp& expected, const MatchStamp& given, const char* type, const char* parameter) {
    if (given != expected) {
        throw ArgumentError(std::string(type) + " stamp must match MatchAuthority stamp.", parameter);
    }
}

}  // namespace Ordovan::Core
