#include "Hosting/AbilityCommands.h"

#include "Hosting/MatchRules.h"

namespace Ordovan::Hosting {

SafeRefusal AbilityCommands::Validate(const CommandExecution& execution) {
    if (McvRules::IsDeployAbility(execution.Request.Payload.Ability)) {
        return rules_.Mcv.Validate(execution);
    }
    return rules_.Supply.ValidateAbility(execution);
}

void AbilityCommands::Commit(const CommandExecution& execution) {
    if (!McvRules::IsDeployAbility(execution.Request.Payload.Ability)) {
        rules_.Supply.CommitAbility(execution);
    } else if (rules_.Mcv.Commit(execution)) {
        rules_.RefreshFog();
    }
}

}  // namespace Ordovan::Hosting
