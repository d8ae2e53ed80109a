/*
 * Routes an ability command to the rules that own it. The deploy ability belongs to Mcv alone,
 * while every other one is offered to UnitAbilities and Supply in both steps.
 */
#include "Hosting/AbilityCommands.h"

#include "Hosting/MatchRules.h"

namespace Ordovan::Hosting {

SafeRefusal AbilityCommands::Validate(const CommandExecution& execution) {
    if (McvRules::IsDeployAbility(execution.Request.Payload.Ability)) {
        return rules_.Mcv.Validate(execution);
    }
    // When no ability is named, both may have one.
    const SafeRefusal ofUnits = rules_.UnitAbilities.Validate(execution);
    if (ofUnits == SafeRefusal::None) {
        return ofUnits;
    }
    const SafeRefusal ofTrucks = rules_.Supply.ValidateAbility(execution);
    // The trucks' refusal wins only when the units' one is MissingPrerequisites; any other refusal
    // by the units is the more telling answer.
    return ofTrucks == SafeRefusal::None || ofUnits == SafeRefusal::MissingPrerequisites ? ofTrucks : ofUnits;
}

void AbilityCommands::Commit(const CommandExecution& execution) {
    if (!McvRules::IsDeployAbility(execution.Request.Payload.Ability)) {
        rules_.UnitAbilities.Commit(execution);
        rules_.Supply.CommitAbility(execution);
    } else if (rules_.Mcv.Commit(execution)) {
        rules_.RefreshFog();
    }
}

}  // namespace Ordovan::Hosting
