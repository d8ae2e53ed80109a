#include "Rules/Abilities/AbilityCommands.h"

#include <algorithm>

#include "Definitions/UnitDefinitions.h"
#include "Rules/State/MatchState.h"

namespace Ordovan::Rules {

std::vector<ICommandHandler*> AbilityCommands::RulesFor(const CommandExecution& execution) const {
    std::vector<ICommandHandler*> rules;
    const auto add = [&](Name ability) {
        const auto rule = rules_.find(ability);
        if (rule != rules_.end() && std::ranges::find(rules, rule->second) == rules.end()) {
            rules.push_back(rule->second);
        }
    };
    const std::string& named = std::get<Payload::UnitsAbility>(execution.Request.Payload).Ability;
    if (!named.empty()) {
        add(named);
        return rules;
    }
    for (const EntityKey& key : execution.OwnedSelection) {
        const auto unit = execution.State.TryGetLiving(key);
        const UnitDefinition* definition = unit ? UnitDefinitions::TryGet(unit->DefinitionId) : nullptr;
        if (definition) {
            add(definition->Ability);
        }
    }
    return rules;
}

SafeRefusal AbilityCommands::Validate(const CommandExecution& execution) {
    SafeRefusal refusal = SafeRefusal::MissingPrerequisites;
    for (ICommandHandler* rule : RulesFor(execution)) {
        const SafeRefusal answer = rule->Validate(execution);
        if (answer == SafeRefusal::None) {
            return answer;
        }
        refusal = refusal == SafeRefusal::MissingPrerequisites ? answer : refusal;
    }
    return refusal;
}

void AbilityCommands::Commit(const CommandExecution& execution) {
    for (ICommandHandler* rule : RulesFor(execution)) {
        if (rule->Validate(execution) == SafeRefusal::None) {
            rule->Commit(execution);
        }
    }
}

}  // namespace Ordovan::Rules
