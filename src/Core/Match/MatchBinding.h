#pragma once

// How a rules object belongs to one match: it remembers the stamp it was built under, learns when the match takes
// another identity, and lets one change happen at a time. Each rules object has one as its first member.
//
//     explicit ProductionRules(EconomyRules& economy, ...)
//         : match_(economy.Authority(), [this] { Invalidate(); }) {}
//
//     if (!match_.CanStep(dt)) return false;
//     const auto change = match_.Change();
//
//     void Invalidate() { if (match_.Invalidate()) queues_.Clear(); }

#include <functional>
#include <optional>

#include "Base/Event.h"
#include "Base/ScopedFlag.h"
#include "Core/Match/Commands.h"
#include "Core/Match/MatchAuthority.h"

namespace Ordovan::Core {

class MatchBinding {
public:
    /// `onIdentityInvalidated` is called when the match takes another identity.
    explicit MatchBinding(MatchAuthority& authority, std::function<void()> onIdentityInvalidated = {});
    // Its handler points into the rules object, which therefore stays where it is.
    MatchBinding(const MatchBinding&) = delete;
    MatchBinding& operator=(const MatchBinding&) = delete;

    MatchAuthority& Authority() const { return authority_; }
    const MatchState& State() const { return authority_.State(); }
    const MatchStamp& Stamp() const { return stamp_; }

    /// Not invalidated, the same match, and that match has not ended: the lobby counts.
    bool IsValid() const;
    /// Valid, and the match runs.
    bool IsCurrent() const;

    /// Whether a step of `dt` seconds may be made now: the match runs, and no other change is under way.
    bool CanStep(double dt) const;
    /// Hold the answer for as long as the rules change: whoever calls back meanwhile is refused.
    ScopedFlag Change() { return ScopedFlag(changing_); }
    bool IsChanging() const { return changing_; }

    /// Whether `owner` may change the privileges of a sandbox match now: the human whom it belongs to.
    bool CanSetSandboxPolicy(const MatchStamp& expected, std::optional<std::int64_t> sandboxOwner,
                             std::int64_t owner) const;

    /// For good. Refused in the middle of a change; a match that has moved on is not valid anyway.
    bool Invalidate();

private:
    MatchAuthority& authority_;
    MatchStamp stamp_;
    bool valid_ = true;
    bool changing_ = false;
    Subscription identity_;
};

/// Throws ArgumentError when two services of different matches are put together.
void RequireSameMatch(const MatchStamp& expected, const MatchStamp& given, const char* type, const char* parameter);

}  // namespace Ordovan::Core
