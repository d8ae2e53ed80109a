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
    const EntityKey& carrier = std::get<Payload::Entity>(execution.Request.Payload).Target;
    // Those who were about to get in stay out.
    return rules_.Passengers.IsEmpty(carrier) && rules_.Carriers.IsAwaited(carrier)
               ? SafeRefusal::None
               : rules_.Passengers.CheckUnload(carrier);
}

void TransportCommands::Commit(const CommandExecution& execution) {
    if (execution.Request.Kind == CommandKind::LoadTransport) {
        return rules_.Orders.Commands.Commit(execution);
    }
    if (!SupplyRules::HandlesUnload(execution)) {
        const EntityKey& carrier = std::get<Payload::Entity>(execution.Request.Payload).Target;
        rules_.Carriers.LetOut(carrier);
        rules_.Carriers.CallOff(carrier);
    } else if (const auto packed = rules_.Supply.CommitUnload(execution)) {
        rules_.Removals.ForgetUnit(*packed);
    }
}

}  // namespace Ordovan::Rules
