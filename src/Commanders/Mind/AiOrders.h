#pragma once

// How the decisions of a computer commander become commands. They take the road that a human's take.

#include <utility>

#include "Rules/Commands/CommandHandler.h"
#include "Rules/State/MatchState.h"

namespace Ordovan::Commanders {

using namespace Match;
using namespace Rules;

class AiOrders {
public:
    static constexpr int MaxPerDecision = 8;

    AiOrders(ActorHandle actor, ICommandIngress& ingress, const MatchState& state)
        : actor_(std::move(actor)), ingress_(ingress), state_(state) {}

    const ActorContext& Actor() const { return *actor_; }
    bool IsMatchRunning() const { return state_.IsRunning(); }

    void BeginDecision() { givenThisDecision_ = 0; }
    int GivenThisDecision() const { return givenThisDecision_; }
    /// False when the order was not admitted, or when there were too many already. An admitted one may still be refused
    /// when its turn comes.
    bool Submit(CommandKind kind, CommandPayload payload);
    /// Sends them all to one place; more than fit into one order take several. False when nobody went.
    bool Send(CommandKind kind, const std::vector<EntityState>& units, const WorldPosition& place);

private:
    ActorHandle actor_;
    ICommandIngress& ingress_;
    const MatchState& state_;
    std::int64_t lastSequence_ = 0;
    int givenThisDecision_ = 0;
};

}  // namespace Ordovan::Commanders
