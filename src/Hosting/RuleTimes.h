#pragma once

#include <algorithm>
#include <chrono>
#include <string_view>
#include <vector>

namespace Ordovan::Hosting {

/// How long one of the rules has taken, in the whole match and at once.
struct RuleTime {
    std::string_view Rule;
    double Seconds = 0;
    double Longest = 0;
};

/// How long each rule of a match has taken.
///
///     {
///         const auto watched = times.Watch("movement");
///         movement.Tick(dt);
///     }
class RuleTimes {
    using Clock = std::chrono::steady_clock;

public:
    /// Counts the time until it goes.
    class Stopwatch {
    public:
        Stopwatch(RuleTimes& times, std::string_view rule) : times_(times), rule_(rule) {}
        ~Stopwatch() { times_.Add(rule_, std::chrono::duration<double>(Clock::now() - start_).count()); }
        Stopwatch(const Stopwatch&) = delete;
        Stopwatch& operator=(const Stopwatch&) = delete;

    private:
        RuleTimes& times_;
        std::string_view rule_;
        Clock::time_point start_ = Clock::now();
    };

    /// `rule` lives as long as the program.
    Stopwatch Watch(std::string_view rule) { return {*this, rule}; }
    const std::vector<RuleTime>& All() const { return all_; }

private:
    void Add(std::string_view rule, double seconds) {
        // A name always stands in the same place.
        auto time = std::ranges::find(all_, rule.data(), [](const RuleTime& each) { return each.Rule.data(); });
        if (time == all_.end()) {
            time = all_.insert(time, {.Rule = rule});
        }
        time->Seconds += seconds;
        time->Longest = std::max(time->Longest, seconds);
    }

    std::vector<RuleTime> all_;
};

}  // namespace Ordovan::Hosting
