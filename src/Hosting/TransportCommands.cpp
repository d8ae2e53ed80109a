/*
 * Splits loading and unloading among the rules that know them. Loads are checked by the passenger
 * rules but carried out as unit orders. Unloads go to the supply rules if those claim them,
 * otherwise to the passenger rules; Validate and Commit ask the same question, so both choose the
 * same side.
 */
#include "Hosting/TransportCommands.h"

#include "Hosting/MatchRules.h"

namespace Ordovan::Hosting {

SafeRefusal TransportCommands::Validate(const CommandExecution& execution) {
    const EntityKey& transport = execution.Request.Payload.Target;
    if (execution.Request.Kind == CommandKind::LoadTransport) {
        return rules_.Passengers.CheckLoad(transport, execution.OwnedSelection);
    }
    if (SupplyRules::HandlesUnload(execution)) {
        return rules_.Supply.ValidateUnload(execution);
    }
    return rules_.Passengers.HasPassengers(transport) ? SafeRefusal::None : SafeRefusal::ProducerUnavailable;
}

void TransportCommands::Commit(const CommandExecution& execution) {
    if (execution.Request.Kind == CommandKind::LoadTransport) {
        return rules_.Orders.Commands.Commit(execution);
    }
    if (!SupplyRules::HandlesUnload(execution)) {
        rules_.Passengers.Unload(execution.Request.Payload.Target);
    } else if (const auto packed = rules_.Supply.CommitUnload(execution)) {
        // A unit that the supply rules hand back here has to be forgotten by the other rules too,
        // before the fog is worked out anew.
        rules_.Removals.ForgetUnit(*packed);
    }
    rules_.RefreshFog();
}

}  // namespace Ordovan::Hosting
