#pragma once

// What happens later in a match: a bomb comes down, soldiers land.
//
//     timetable.Add(now + 1.2, [=] { ... });
//     timetable.Run(now);    // on every tick

#include <cstddef>
#include <functional>
#include <vector>

namespace Ordovan::Rules {

class Timetable {
public:
    /// `time` on the match clock.
    void Add(double time, std::function<void()> work);
    /// Does all that is due, in the order of time, then of planning. An error of one passes on to the caller; the
    /// others have their turn with the next run.
    void Run(double now);
    std::size_t Size() const { return entries_.size(); }

private:
    struct Entry {
        double Time;
        std::function<void()> Work;
    };

    std::vector<Entry> entries_;
};

}  // namespace Ordovan::Rules
