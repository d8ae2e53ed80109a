#include "Core/AI/AiOrders.h"

namespace Ordovan::Core {

bool AiOrders::Submit(CommandKind kind, CommandPayload payload) {
    if (givenThisDecision_ >= MaxPerDecision || !IsMatchRunning()) {
        return false;
    }
    ++givenThisDecision_;
    const CommandRequest request{state_.MatchUid(), state_.Epoch(), ++lastSequence_, kind, std::move(payload)};
    const CommandStatus status = ingress_.Submit(actor_, request).Status;
    return status == CommandStatus::Queued || status == CommandStatus::Accepted;
}

}  // namespace Ordovan::Core
