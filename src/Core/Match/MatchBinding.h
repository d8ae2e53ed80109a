#pragma once

// How a rules object belongs to one match: it remembers the stamp it was built under, learns when the match takes
// another identity, and checks every command the same way. Each rules object has one as its first member.
//
//     explicit SellRules(MatchAuthority& authority, ...) : match_(authority, [this] { Invalidate(); }) {}
//     ...
//     if (!match_.Accepts(execution)) return SafeRefusal::ProducerUnavailable;

#include <functional>

#include "Base/Event.h"
#include "Core/Match/Commands.h"
#include "Core/Match/MatchAuthority.h"

namespace Ordovan::Core {

class MatchBinding {
public:
    /// `onIdentityInvalidated` is called when the match takes another identity.
    explicit MatchBinding(MatchAuthority& authority, std::function<void()> onIdentityInvalidated = {});

    MatchAuthority& Authority() const { return authority_; }
    const MatchState& State() const { return authority_.State(); }
    const MatchStamp& Stamp() const { return stamp_; }

    /// Not invalidated, the same match, and that match has not ended: the lobby counts.
    bool IsValid() const;
    /// Valid, and the match runs.
    bool IsCurrent() const;
    /// The command speaks of this match, comes from an admitted actor, and the match runs.
    bool Accepts(const CommandExecution& execution) const;

    /// For good.
    void Invalidate() { valid_ = false; }

private:
    MatchAuthority& authority_;
    MatchStamp stamp_;
    bool valid_ = true;
    Subscription identity_;
};

/// Throws ArgumentError when two services of different matches are put together.
void RequireSameMatch(const MatchStamp& expected, const MatchStamp& given, const char* type, const char* parameter);

}  // namespace Ordovan::Core
