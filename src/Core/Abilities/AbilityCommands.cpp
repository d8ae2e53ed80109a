/*
 * Picks the rule by the name of the ability: reclaiming, deploying, or else unit abilities and
 * supply together. Validate and Commit must branch alike, or a command would be carried out by a
 * rule that never checked it.
 */
#include "Core/Abilities/AbilityCommands.h"

#include "Core/Battlefield/Spoils/SpoilsConfig.h"
#include "Core/Rules/MatchRules.h"

namespace Ordovan::Core {

SafeRefusal AbilityCommands::Validate(const CommandExecution& execution) {
    const std::string& ability = std::get<Payload::UnitsAbility>(execution.Request.Payload).Ability;
    if (ability == SpoilsConfig::ReclaimAbility) {
        return rules_.Reclaiming.Validate(execution);
    }
    if (McvRules::IsDeployAbility(ability)) {
        return rules_.Mcv.Validate(execution);
    }
    // When no ability is named, both may have one.
    const SafeRefusal ofUnits = rules_.UnitAbilities.Validate(execution);
    if (ofUnits == SafeRefusal::None) {
        return ofUnits;
    }
    const SafeRefusal ofTrucks = rules_.Supply.ValidateAbility(execution);
    // Both refused or supply accepted. The answer of the units stands unless supply accepts or
    // they only lacked prerequisites; then supply's says more.
    return ofTrucks == SafeRefusal::None || ofUnits == SafeRefusal::MissingPrerequisites ? ofTrucks : ofUnits;
}

void AbilityCommands::Commit(const CommandExecution& execution) {
    const std::string& ability = std::get<Payload::UnitsAbility>(execution.Request.Payload).Ability;
    if (ability == SpoilsConfig::ReclaimAbility) {
        rules_.Reclaiming.Commit(execution);
    } else if (McvRules::IsDeployAbility(ability)) {
        rules_.Mcv.Commit(execution);
        rules_.RefreshFog();
    } else {
        // One acceptance was enough in Validate, so either of these may get a command that it
        // refused there.
        rules_.UnitAbilities.Commit(execution);
        rules_.Supply.CommitAbility(execution);
    }
}

}  // namespace Ordovan::Core
