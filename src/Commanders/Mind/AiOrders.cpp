#include "Commanders/Mind/AiOrders.h"

#include <utility>
#include <vector>

namespace Ordovan::Commanders {

bool AiOrders::Submit(CommandKind kind, CommandPayload payload) {
    if (givenThisDecision_ >= MaxPerDecision || !IsMatchRunning()) {
        return false;
    }
    ++givenThisDecision_;
    const CommandRequest request{state_.MatchUid(), state_.Epoch(), ++lastSequence_, kind, std::move(payload)};
    const CommandStatus status = ingress_.Submit(actor_, request).Status;
    return status == CommandStatus::Queued || status == CommandStatus::Accepted;
}

bool AiOrders::Send(CommandKind kind, const std::vector<EntityState>& units, const WorldPosition& place) {
    std::vector<std::int64_t> group;
    bool isAnySent = false;
    for (const EntityState& unit : units) {
        group.push_back(unit.Key.Id);
        if (group.size() == CoreLimits::MaxSelection || &unit == &units.back()) {
            if (!Submit(kind, Payload::UnitsAt{std::exchange(group, {}), place})) {
                break;
            }
            isAnySent = true;
        }
    }
    return isAnySent;
}

}  // namespace Ordovan::Commanders
