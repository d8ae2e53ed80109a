#include "Rules/WaitingCommands.h"

#include "Definitions/AbilityDefinitions.h"
#include "Rules/MatchRules.h"

namespace Ordovan::Rules {

SafeRefusal WaitingCommands::Validate(const CommandExecution& execution) {
    return IsAfterRest(execution.Request.Payload) ? SafeRefusal::None : rule_.Validate(execution);
}

void WaitingCommands::Commit(const CommandExecution& execution) {
    if (!IsAfterRest(execution.Request.Payload)) {
        return rule_.Commit(execution);
    }
    const auto append = [&](const EntityKey& unit, CommandPayload payload, bool isLast) {
        CommandRequest request = execution.Request;
        request.Payload = std::move(payload);
        const auto act = [this, actor = execution.Actor, request = std::move(request), unit] {
            CarryOut(actor, request, unit);
        };
        rules_.Orders.Book.Append(unit, {Task::Deed{act, isLast}});
    };
    if (const auto* use = std::get_if<Payload::UnitsAbility>(&execution.Request.Payload)) {
        for (const EntityKey& unit : execution.OwnedSelection) {
            const UnitDefinition& definition = UnitDefinitions::Get(rules_.State().TryGetEntity(unit)->DefinitionId);
            const AbilityDefinition* ability = AbilityDefinitions::TryGet(
                use->Ability.empty() ? definition.Ability.Text() : std::string_view(use->Ability));
            append(unit, Payload::UnitsAbility{{unit.Id}, use->Ability}, ability && ability->Settles);
        }
    } else {
        const EntityKey& unit = std::get<Payload::Entity>(execution.Request.Payload).Target;
        append(unit, Payload::Entity{unit}, /*isLast=*/false);
    }
}

void WaitingCommands::CarryOut(const ActorHandle& actor, const CommandRequest& request, const EntityKey& unit) {
    const std::vector selection{unit};
    const CommandExecution execution{rules_.State(), actor, request, selection};
    const SafeRefusal refusal = rule_.Validate(execution);
    if (refusal == SafeRefusal::None) {
        return rule_.Commit(execution);
    }
    rules_.Router.Completed.Raise(*actor, request,
                                  {.Status = CommandStatus::Refused,
                                   .Reason = refusal,
                                   .Sequence = request.Sequence,
                                   .MatchUid = request.MatchUid,
                                   .Epoch = request.Epoch});
}

}  // namespace Ordovan::Rules
