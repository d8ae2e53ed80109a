#include "Rules/TransportCommands.h"

#include "Rules/MatchRules.h"

namespace Ordovan::Rules {

SafeRefusal TransportCommands::Validate(const CommandExecution& execution) {
    if (const auto* loading = std::get_if<Payload::UnitsTarget>(&execution.Request.Payload)) {
        return rules_.Passengers.CheckLoad(loading->Target, execution.OwnedSelection);
    }
    if (SupplyRules::HandlesUnload(execution)) {
        return rules_.Supply.ValidateUnload(execution);
    }
    return rules_.Passengers.HasPassengers(std::get<Payload::Entity>(execution.Request.Payload).Target)
               ? SafeRefusal::None
               : SafeRefusal::ProducerUnavailable;
}

void TransportCommands::Commit(const CommandExecution& execution) {
    if (execution.Request.Kind == CommandKind::LoadTransport) {
        return rules_.Orders.Commands.Commit(execution);
    }
    if (!SupplyRules::HandlesUnload(execution)) {
        rules_.Passengers.Unload(std::get<Payload::Entity>(execution.Request.Payload).Target);
    } else if (const auto packed = rules_.Supply.CommitUnload(execution)) {
        rules_.Removals.ForgetUnit(*packed);
    }
}

}  // namespace Ordovan::Rules
