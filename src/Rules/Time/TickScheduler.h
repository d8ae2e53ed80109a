#pragma once

#include <optional>

namespace Ordovan::Rules {

/// How often a job runs now, and the seconds that each run covers.
struct TickAdvance {
    int Count = 0;
    double StepSeconds = 0;
};

/// Turns the uneven times of frames into whole periods.
///
/// With `maxSteps`, each period is a run of its own, but no more than so many at once: the rest is dropped, so that a
/// slow frame doesn't make the next one slower still. Without, one run covers all the time since the last one.
class TickScheduler {
public:
    /// The first period ends at `phase` + `period`.
    explicit TickScheduler(double period, double phase = 0, std::optional<int> maxSteps = std::nullopt)
        : period_(period), maxSteps_(maxSteps), remainder_(-phase) {}

    /// `dt` is finite and not negative.
    TickAdvance Advance(double dt);

private:
    double period_;
    std::optional<int> maxSteps_;
    /// Time towards the next period.
    double remainder_;
    /// Time since the last run.
    double elapsed_ = 0;
};

}  // namespace Ordovan::Rules
