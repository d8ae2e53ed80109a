/*
 * Limits how fast one player's commands come, and keeps their answers for lookup by sequence.
 * Admit appends an answer that still waits, Finish overwrites the oldest waiting one and trims,
 * and Find searches the queue. Finished answers stand before waiting ones, split at finished_.
 */
#include "Rules/Commands/CommandSession.h"

#include <algorithm>

#include "Match/Commands/CommandTable.h"

namespace Ordovan::Rules {
namespace {

constexpr std::size_t MaxAnswers = 384;
constexpr std::size_t MaxFinishedAnswers = 128;
constexpr double AnswerSeconds = 60;

}  // namespace

bool CommandSession::TrySpend(CommandKind kind, double now) {
    const CommandRow& row = RowOf(kind);
    Allowance& allowance = allowances_[static_cast<std::size_t>(kind)];
    // Infinity falls to Burst at the first use. With a Burst of 4 and a Rate of 2, say, an empty
    // allowance holds 1 after half a second, enough for one command.
    allowance.Tokens = std::min(row.Burst, allowance.Tokens + row.Rate * (now - allowance.Time));
    allowance.Time = now;
    if (allowance.Tokens < 1) {
        return false;
    }
    --allowance.Tokens;
    return true;
}

const CommandSession::Answer* CommandSession::Find(std::int64_t sequence) const {
    const auto sequenceOf = [](const Answer& answer) { return answer.Request.Sequence; };
    // Needs sequences admitted in rising order, as Admit doesn't sort.
    const auto found = std::ranges::lower_bound(answers_, sequence, {}, sequenceOf);
    return found != answers_.end() && found->Request.Sequence == sequence ? &*found : nullptr;
}

bool CommandSession::IsFull() const {
    return answers_.size() >= MaxAnswers;
}

void CommandSession::Admit(const CommandRequest& request, const CommandResult& queued, double now) {
    answers_.push_back({request, queued, now});
    lastSequence_ = request.Sequence;
}

void CommandSession::Finish(const CommandResult& result, double now) {
    Answer& answer = answers_[finished_++];
    answer.Result = result;
    answer.Time = now;
    Trim(now);
}

void CommandSession::Trim(double now) {
    // Only finished answers go, from the front: with 129 finished, one is dropped however young.
    while (finished_ > 0 && (finished_ > MaxFinishedAnswers || now - answers_.front().Time > AnswerSeconds)) {
        answers_.pop_front();
        --finished_;
    }
}

}  // namespace Ordovan::Rules
