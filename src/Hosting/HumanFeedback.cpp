/*
 * Collects what concerns one human from the events of the match and keeps it in four bounded
 * queues until somebody polls. Handlers subscribed in the constructor fill the queues, and each
 * poll removes the oldest entry of one of them. A queue that nobody polls loses its oldest entries
 * rather than growing.
 */
#include "Hosting/HumanFeedback.h"

#include <utility>

#include "Hosting/MatchRules.h"

namespace Ordovan::Hosting {
namespace {

constexpr std::size_t MaxResults = 64;
constexpr std::size_t MaxAcceptedCommands = 64;
constexpr std::size_t MaxRefusals = 32;
constexpr std::size_t MaxSalvages = 8;

// Makes room before adding: with a limit of 64, the 65th result pushes out the first. Comparing
// with == is enough because the queues grow only here, one item at a time; the limit must not be
// 0, or an empty queue would be popped.
template <typename Item>
void Push(std::deque<Item>& queue, Item item, std::size_t most) {
    if (queue.size() == most) {
        queue.pop_front();
    }
    queue.push_back(std::move(item));
}

template <typename Item>
std::optional<Item> TryPop(std::deque<Item>& queue) {
    // Calling front on an empty deque is undefined, so emptiness is answered first.
    if (queue.empty()) {
        return std::nullopt;
    }
    std::optional<Item> item = std::move(queue.front());
    queue.pop_front();
    return item;
}

/// Whether a command of this kind shows that somebody plays.
bool IsActing(CommandKind kind) {
    // Kinds not listed, such as UseUnitAbility, don't count as playing. A new kind falls into
    // default until it is added here.
    switch (kind) {
        case CommandKind::Move:
        case CommandKind::AttackMove:
        case CommandKind::AttackTarget:
        case CommandKind::Stop:
        case CommandKind::Scatter:
        case CommandKind::QueueMove:
        case CommandKind::PlaceBuilding:
        case CommandKind::ProduceUnit:
        case CommandKind::ReverseMove:
        case CommandKind::EnterStructure:
        case CommandKind::ExitStructure:
        case CommandKind::AttackStructure:
            return true;
        default:
            return false;
    }
}

}  // namespace

HumanFeedback::HumanFeedback(MatchRules& rules, const ActorHandle& human) : state_(rules.State()) {
    // Without a human nothing is subscribed: the queues stay empty and HasActed stays false. The
    // handlers below rely on this when they use the handle unchecked.
    if (!human) {
        return;
    }
    subscriptions_.push_back(rules.Router.Completed.Subscribe(
        [this, human](const ActorContext& actor, const CommandRequest& request, const CommandResult& result) {
            // Compares the actor itself, not its owner number, so a command submitted under
            // another actor is not reported here.
            if (&actor == human.get()) {
                OnCompleted(request, result);
            }
        }));
    // A reclaim can fail long after its command was accepted. It is reported as a refusal of
    // UseUnitAbility; one that ends with None is not reported.
    subscriptions_.push_back(rules.Reclaiming.Ended.Subscribe([this, human](const WreckReclaim& reclaim) {
        if (reclaim.Owner == human->Owner() && reclaim.Reason != SafeRefusal::None) {
            Push(refusals_, {reclaim.Reason, CommandKind::UseUnitAbility}, MaxRefusals);
        }
    }));
    subscriptions_.push_back(rules.Salvage.Recycled.Subscribe([this, human](const WreckRecycle& recycle) {
        if (recycle.Owner == human->Owner()) {
            Push(salvages_, recycle.Credits, MaxSalvages);
        }
    }));
}

// Every answer lands in the results, and an accepted or refused one in a second queue as well. A
// refusal without a reason stays in the results only.
void HumanFeedback::OnCompleted(const CommandRequest& request, const CommandResult& result) {
    Push(results_, result, MaxResults);
    if (result.Status == CommandStatus::Accepted) {
        Push(accepted_, {state_.Stamp(), request.Kind, request.Payload, request.Sequence, result.ReceiveOrdinal},
             MaxAcceptedCommands);
        // Once true it stays true, even after the command that set it has left the queue.
        hasActed_ = hasActed_ || IsActing(request.Kind);
    } else if (result.Status == CommandStatus::Refused && result.Reason != SafeRefusal::None) {
        Push(refusals_, {result.Reason, request.Kind}, MaxRefusals);
    }
}

std::optional<CommandResult> HumanFeedback::TryPollResult() {
    return TryPop(results_);
}

std::optional<HostAcceptedCommand> HumanFeedback::TryPollAcceptedCommand() {
    return TryPop(accepted_);
}

std::optional<HostRefusal> HumanFeedback::TryPollRefusal() {
    return TryPop(refusals_);
}

std::optional<double> HumanFeedback::TryPollSalvage() {
    return TryPop(salvages_);
}

}  // namespace Ordovan::Hosting
