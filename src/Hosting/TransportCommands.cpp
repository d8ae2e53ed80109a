#include "Hosting/TransportCommands.h"

#include "Hosting/MatchRules.h"

namespace Ordovan::Hosting {

SafeRefusal TransportCommands::Validate(const CommandExecution& execution) {
    return SupplyRules::HandlesUnload(execution) ? rules_.Supply.ValidateUnload(execution)
                                                 : SafeRefusal::MissingPrerequisites;
}

void TransportCommands::Commit(const CommandExecution& execution) {
    if (const auto packed = rules_.Supply.CommitUnload(execution)) {
        rules_.Removals.ForgetUnit(*packed);
    }
    rules_.RefreshFog();
}

}  // namespace Ordovan::Hosting
