#include "Rules/Time/Timetable.h"

#include <algorithm>
#include <utility>

namespace Ordovan::Rules {

void Timetable::Add(double time, std::function<void()> work) {
    entries_.insert(std::ranges::upper_bound(entries_, time, {}, &Entry::Time), {time, std::move(work)});
}

void Timetable::Run(double now) {
    while (!entries_.empty() && entries_.front().Time <= now) {
        // Off the list first: the work may plan more work.
        const auto work = std::move(entries_.front().Work);
        entries_.erase(entries_.begin());
        work();
    }
}

}  // namespace Ordovan::Rules
