#include "Hosting/Players/HumanFeedback.h"

#include <utility>

#include "Match/Commands/CommandTable.h"
#include "Match/Economy/SpoilsConfig.h"
#include "Match/Progress/OnlineRewardRules.h"
#include "Rules/MatchRules.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

/// As many as one player may have waiting.
constexpr std::size_t MaxAnswers = 384;
constexpr std::size_t MaxOthers = 8;

template <typename Item>
void Push(std::deque<Item>& queue, Item item, std::size_t most) {
    if (queue.size() == most) {
        queue.pop_front();
    }
    queue.push_back(std::move(item));
}

/// For an order that was accepted, and could not be carried out after all.
CommandAnswer Refusal(SafeRefusal reason, CommandKind order, CommandPayload payload) {
    CommandResult result;
    result.Status = CommandStatus::Refused;
    result.Reason = reason;
    return {order, std::move(payload), result};
}

}  // namespace

HumanFeedback::HumanFeedback(MatchRules& rules, const ActorHandle& human) {
    subscriptions_.push_back(rules.Router.Completed.Subscribe(
        [this, human](const ActorContext& actor, const CommandRequest& request, const CommandResult& result) {
            if (&actor == human.get()) {
                if (result.Status == CommandStatus::Accepted) {
                    hasActed_ |= RowOf(request.Kind).IsActing;
                    knowsOfNoWay_ = false;
                    acceptedActions_ += OnlineRewardRules::CountsAsAction(request.Kind) ? 1 : 0;
                }
                Tell({request.Kind, request.Payload, result});
            }
        }));
    subscriptions_.push_back(rules.Orders.Movement.ShutOut.Subscribe([this, human](const EntityState& unit) {
        if (unit.Owner == human->Owner() && !std::exchange(knowsOfNoWay_, true)) {
            Tell(Refusal(SafeRefusal::InvalidPlacement, CommandKind::Move,
                         Payload::UnitsAt{{unit.Key.Id}, unit.Position}));
        }
    }));
    subscriptions_.push_back(rules.Reclaiming.Ended.Subscribe([this, human](const WreckReclaim& reclaim) {
        if (reclaim.Owner == human->Owner() && reclaim.Reason != SafeRefusal::None) {
            Tell(Refusal(reclaim.Reason, CommandKind::UseUnitAbility,
                         Payload::UnitsAbility{{reclaim.Engineer.Id}, std::string(SpoilsConfig::ReclaimAbility)}));
        }
    }));
    subscriptions_.push_back(rules.Salvage.Recycled.Subscribe([this, human](const WreckRecycle& recycle) {
        if (recycle.Owner == human->Owner()) {
            Push(salvages_, recycle.Credits, MaxOthers);
        }
    }));
}

void HumanFeedback::Tell(CommandAnswer answer) {
    Push(answers_, std::move(answer), MaxAnswers);
}

void HumanFeedback::Tell(PossessionRefusal refusal) {
    Push(steeringRefusals_, refusal, MaxOthers);
}

}  // namespace Ordovan::Hosting
