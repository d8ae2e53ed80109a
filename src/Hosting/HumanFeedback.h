#pragma once

// What a human is told of the commands he gave, and of what his units did at wrecks. Whoever stands before him asks
// each frame and shows or says it.
//
//     while (const auto refusal = feedback.TryPollRefusal()) banner.Show(refusal->Reason);

#include <cstddef>
#include <cstdint>
#include <deque>
#include <optional>
#include <vector>

#include "Base/Event.h"
#include "Core/Match/Commands.h"

namespace Ordovan::Hosting {

using namespace Core;

struct MatchRules;

struct HostAcceptedCommand {
    MatchStamp Stamp;
    CommandKind Kind{};
    CommandPayload Payload;
    std::int64_t Sequence = 0;
    /// Rises from command to command.
    std::int64_t ReceiveOrdinal = 0;

    bool operator==(const HostAcceptedCommand&) const = default;
};

struct HostRefusal {
    SafeRefusal Reason{};
    CommandKind Kind{};

    bool operator==(const HostRefusal&) const = default;
};

class HumanFeedback {
public:
    /// Listens to what becomes of the commands of this actor, who may be null.
    HumanFeedback(MatchRules& rules, const ActorHandle& human);

    /// Each takes the oldest. Only the newest are kept: 64 results and accepted commands, 32 refusals, 8 salvages.
    std::optional<CommandResult> TryPollResult();
    std::optional<HostAcceptedCommand> TryPollAcceptedCommand();
    std::optional<HostRefusal> TryPollRefusal();
    /// Credits that a wreck has brought him.
    std::optional<double> TryPollSalvage();

    /// He has moved, built or produced something: he is really playing.
    bool HasActed() const { return hasActed_; }

private:
    void OnCompleted(const CommandRequest& request, const CommandResult& result);

    const MatchState& state_;
    std::deque<CommandResult> results_;
    std::deque<HostAcceptedCommand> accepted_;
    std::deque<HostRefusal> refusals_;
    std::deque<double> salvages_;
    bool hasActed_ = false;
    std::vector<Subscription> subscriptions_;
};

}  // namespace Ordovan::Hosting
