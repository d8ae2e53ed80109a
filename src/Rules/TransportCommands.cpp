#include "Rules/TransportCommands.h"

#include "Rules/MatchRules.h"

namespace Ordovan::Rules {

SafeRefusal TransportCommands::Validate(const CommandExecution& execution) {
    if (const auto* loading = std::get_if<Payload::UnitsTarget>(&execution.Request.Payload)) {
        const SafeRefusal refusal = rules_.Transports.CheckLoad(loading->Target, execution.OwnedSelection);
        return refusal == SafeRefusal::None ? rules_.Orders.Commands.Validate(execution) : refusal;
    }
    if (SupplyRules::HandlesUnload(execution)) {
        return rules_.Supply.ValidateUnload(execution);
    }
    return rules_.Transports.CheckUnload(std::get<Payload::Entity>(execution.Request.Payload).Target);
}

void TransportCommands::Commit(const CommandExecution& execution) {
    if (execution.Request.Kind == CommandKind::LoadTransport) {
        return rules_.Orders.Commands.Commit(execution);
    }
    if (!SupplyRules::HandlesUnload(execution)) {
        rules_.Transports.Unload(std::get<Payload::Entity>(execution.Request.Payload).Target);
    } else if (const auto packed = rules_.Supply.CommitUnload(execution)) {
        rules_.Removals.ForgetUnit(*packed);
    }
}

}  // namespace Ordovan::Rules
