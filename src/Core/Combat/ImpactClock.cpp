/*
 * Keeps impacts sorted by deadline and runs those that are due. TrySchedule inserts, Drain takes
 * from the front, and both read the authority's time and give up when it has none or CheckDeadline
 * refuses it. An identity change empties the list.
 */
#include "Core/Combat/ImpactClock.h"

#include <algorithm>
#include <utility>

#include "Base/Errors.h"

namespace Ordovan::Core {

ImpactClock::ImpactClock(MatchAuthority& authority)
    : authority_(authority), identity_(authority.IdentityInvalidated.Subscribe([this] { pending_.clear(); })) {}

std::size_t ImpactClock::Pending() const {
    return authority_.State().Phase() == MatchPhase::Running ? pending_.size() : 0;
}

bool ImpactClock::TrySchedule(double deadline, std::function<void()> land) {
    const auto now = authority_.TryNow();
    // The range is negated so that a NaN deadline is refused too.
    if (!now || !authority_.CheckDeadline(*now) || pending_.size() >= MaxPending ||
        !(deadline >= *now && deadline <= *now + MaxDelay)) {
        return false;
    }
    // After equal deadlines, so that ties land in the order scheduled.
    const auto after = std::ranges::upper_bound(pending_, deadline, {}, &Impact::Deadline);
    pending_.insert(after, {deadline, std::move(land)});
    return true;
}

int ImpactClock::Drain(int budget) {
    if (budget < 1 || budget > CoreLimits::MaxDrain) {
        throw ArgumentRangeError("budget");
    }
    int landed = 0;
    while (landed < budget && !pending_.empty()) {
        // Read anew for each impact, since the one before may have changed the match.
        const auto now = authority_.TryNow();
        if (!now || !authority_.CheckDeadline(*now) || pending_.front().Deadline > *now) {
            break;
        }
        // Off the list first: what it hits may end the match.
        const auto land = std::move(pending_.front().Land);
        pending_.erase(pending_.begin());
        ++landed;
        land();
    }
    return landed;
}

}  // namespace Ordovan::Core
