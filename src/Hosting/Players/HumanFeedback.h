#pragma once

// What a human is told of their orders, and of what their units did at wrecks. Whoever stands before them asks after
// each frame and passes it on.
//
//     for (const CommandAnswer& answer : feedback.TakeAnswers()) send(answer);

#include <deque>
#include <utility>
#include <vector>

#include "Base/Event.h"
#include "Core/View/PlayedMatch.h"

namespace Ordovan::Core {
struct MatchRules;
}  // namespace Ordovan::Core

namespace Ordovan::Hosting {

class HumanFeedback {
public:
    /// Listens to what becomes of the commands of this actor, who may be null.
    HumanFeedback(Core::MatchRules& rules, const Core::ActorHandle& human);

    /// For orders that did not even get through the door.
    void Tell(Core::CommandAnswer answer);

    /// What has come since the last time, the oldest first. Of what nobody takes, only the newest is kept.
    std::deque<Core::CommandAnswer> TakeAnswers() { return std::exchange(answers_, {}); }
    /// Credits that wrecks have brought the player.
    std::deque<double> TakeSalvages() { return std::exchange(salvages_, {}); }

    /// The player has moved, built or produced something, and so is really playing.
    bool HasActed() const { return hasActed_; }

private:
    std::deque<Core::CommandAnswer> answers_;
    std::deque<double> salvages_;
    bool hasActed_ = false;
    std::vector<Subscription> subscriptions_;
};

}  // namespace Ordovan::Hosting
