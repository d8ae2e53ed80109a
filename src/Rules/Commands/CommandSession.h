#pragma once

// What the router remembers of one player: how fast the commands come, and the answers to the latest of them.

#include <array>
#include <cstdint>
#include <deque>
#include <limits>
#include <utility>

#include "Base/Enums.h"
#include "Match/Commands/Commands.h"
#include "Rules/State/ActorContext.h"

namespace Ordovan::Rules {

using namespace Match;

class CommandSession {
public:
    struct Answer {
        CommandRequest Request;
        CommandResult Result;
        /// When the result came about, in seconds of the match clock.
        double Time;
    };

    explicit CommandSession(ActorHandle actor) : actor_(std::move(actor)) {}

    const ActorHandle& Actor() const { return actor_; }
    /// The highest sequence admitted so far.
    std::int64_t LastSequence() const { return lastSequence_; }

    /// Counts one command of this kind; false when they come too fast.
    bool TrySpend(CommandKind kind, double now);
    /// As if none had been counted.
    void Refill() { allowances_ = {}; }

    /// The answer to an earlier command; null when its sequence was never admitted, or is forgotten.
    const Answer* Find(std::int64_t sequence) const;
    bool IsFull() const;
    void Admit(const CommandRequest& request, const CommandResult& queued, double now);
    /// The oldest unfinished command has run: commands of one session finish in the order in which they were admitted.
    void Finish(const CommandResult& result, double now);
    /// Drops finished answers that are too old or too many.
    void Trim(double now);

private:
    struct Allowance {
        /// Full until the first use.
        double Tokens = std::numeric_limits<double>::infinity();
        double Time = 0;
    };

    ActorHandle actor_;
    std::int64_t lastSequence_ = 0;
    /// The answers to the latest commands, by sequence; the first `finished_` have run.
    std::deque<Answer> answers_;
    std::size_t finished_ = 0;
    std::array<Allowance, CountOf<CommandKind>> allowances_;
};

}  // namespace Ordovan::Rules
