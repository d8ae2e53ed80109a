#include "Core/AI/AiOrders.h"

#include <utility>

namespace Ordovan::Core {

AiOrders::AiOrders(ActorHandle actor, ICommandIngress& ingress, const MatchState& state)
    : actor_(std::move(actor)), ingress_(ingress), state_(state), matchUid_(state.MatchUid()), epoch_(state.Epoch()) {}

bool AiOrders::IsMatchRunning() const {
    return state_.Phase() == MatchPhase::Running && state_.MatchUid() == matchUid_ && state_.Epoch() == epoch_;
}

bool AiOrders::Submit(CommandKind kind, CommandPayload payload) {
    if (givenThisDecision_ >= MaxPerDecision || !IsMatchRunning()) {
        return false;
    }
    ++givenThisDecision_;
    const CommandRequest request{matchUid_, epoch_, ++lastSequence_, kind, std::move(payload)};
    const CommandStatus status = ingress_.Submit(actor_, request).Status;
    return status == CommandStatus::Queued || status == CommandStatus::Accepted;
}

}  // namespace Ordovan::Core
