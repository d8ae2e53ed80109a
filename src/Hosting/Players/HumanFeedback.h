#pragma once

// What a human is told once: what became of their orders, and what their units did at wrecks. Whoever stands before
// them asks after each frame and passes it on.
//
//     for (const CommandAnswer& answer : feedback.TakeAnswers()) send(answer);

#include <cstdint>
#include <deque>
#include <utility>
#include <vector>

#include "Base/Event.h"
#include "Match/PlayedMatch.h"
#include "Rules/State/ActorContext.h"

namespace Ordovan::Rules {
struct MatchRules;
}  // namespace Ordovan::Rules

namespace Ordovan::Hosting {

class HumanFeedback {
public:
    /// Listens to what becomes of the commands of this actor.
    HumanFeedback(Rules::MatchRules& rules, const Rules::ActorHandle& human);

    /// For orders that did not even get through the door.
    void Tell(Match::CommandAnswer answer);
    /// Why the player may not steer a unit.
    void Tell(Match::PossessionRefusal refusal);

    /// What has come since the last time, the oldest first. Of what nobody takes, only the newest is kept.
    std::deque<Match::CommandAnswer> TakeAnswers() { return std::exchange(answers_, {}); }
    /// Credits that wrecks have brought the player.
    std::deque<double> TakeSalvages() { return std::exchange(salvages_, {}); }
    std::deque<Match::PossessionRefusal> TakeSteeringRefusals() { return std::exchange(steeringRefusals_, {}); }

    /// The player has moved, built or produced something, and so is really playing.
    bool HasActed() const { return hasActed_; }
    /// How many orders were carried out, as OnlineRewardRules count them.
    std::int64_t AcceptedActions() const { return acceptedActions_; }

private:
    std::deque<Match::CommandAnswer> answers_;
    std::deque<double> salvages_;
    std::deque<Match::PossessionRefusal> steeringRefusals_;
    bool hasActed_ = false;
    /// Since the last order. A group of units says it once.
    bool knowsOfNoWay_ = false;
    std::int64_t acceptedActions_ = 0;
    std::vector<Subscription> subscriptions_;
};

}  // namespace Ordovan::Hosting
