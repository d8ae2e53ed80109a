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

}  // namespace

HumanFeedback::HumanFeedback(MatchRules& rules, const ActorHandle& human) {
    subscriptions_.push_back(rules.Router.Completed.Subscribe(
        [this, human](const ActorContext& actor, const CommandRequest& request, const CommandResult& result) {
            if (&actor == human.get()) {
                if (result.Status == CommandStatus::Accepted) {
                    hasActed_ |= RowOf(request.Kind).IsActing;
                    acceptedActions_ += OnlineRewardRules::CountsAsAction(request.Kind) ? 1 : 0;
                }
                Tell({request.Kind, request.Payload, result});
            }
        }));
    subscriptions_.push_back(rules.Reclaiming.Ended.Subscribe([this, human](const WreckReclaim& reclaim) {
        if (reclaim.Owner == human->Owner() && reclaim.Reason != SafeRefusal::None) {
            CommandResult result;
            result.Status = CommandStatus::Refused;
            result.Reason = reclaim.Reason;
            Tell({CommandKind::UseUnitAbility,
                  Payload::UnitsAbility{{reclaim.Engineer.Id}, std::string(SpoilsConfig::ReclaimAbility)}, result});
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
