#pragma once

// Bombs on their way down: what was fired now and lands later.
//
//     impacts.TrySchedule(now + 1.2, [=] { ... });
//     while (impacts.Drain(64) == 64) {}

#include <cstddef>
#include <functional>
#include <vector>

#include "Base/Event.h"
#include "Core/Match/MatchAuthority.h"

namespace Ordovan::Core {

/// Delivers impacts in the order of their deadlines, then of scheduling. They are forgotten when the match ends or
/// takes another identity before.
class ImpactClock {
public:
    static constexpr std::size_t MaxPending = 256;
    /// Seconds ahead.
    static constexpr double MaxDelay = 3600;

    explicit ImpactClock(MatchAuthority& authority);

    std::size_t Pending() const;
    /// False when the match does not run, too many are pending, or `deadline` has passed or is too far away.
    bool TrySchedule(double deadline, std::function<void()> land);
    /// Lands up to `budget` (1 to 64) due impacts and answers how many. An error of one passes on to the caller.
    int Drain(int budget);

private:
    struct Impact {
        double Deadline;
        std::function<void()> Land;
    };

    MatchAuthority& authority_;
    std::vector<Impact> pending_;
    Subscription identity_;
};

}  // namespace Ordovan::Core
