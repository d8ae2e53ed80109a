#include "Hosting/AbilityCommands.h"

#include "Hosting/MatchRules.h"

namespace Ordovan::Hosting {

SafeRefusal AbilityCommands::Validate(const CommandExecution& execution) {
    if (McvRules::IsDeployAbility(execution.Request.Payload.Ability)) {
        return rules_.Mcv.Validate(execution);
    }
    return SafeRefusal::MissingPrerequisites;
}

void AbilityCommands::Commit(const CommandExecution& execution) {
    if (McvRules::IsDeployAbility(execution.Request.Payload.Ability) && rules_.Mcv.Commit(execution)) {
        rules_.RefreshFog();
    }
}

}  // namespace Ordovan::Hosting
