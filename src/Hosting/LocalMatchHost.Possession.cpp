// The unit that the human steers in first person.

#include "Hosting/LocalMatchHost.h"

#include <algorithm>

#include "Definitions/UnitDefinitions.h"

namespace Ordovan::Hosting {

// The driver book belongs to the current session, so each call here reaches the match that runs
// now, also after a restart.
PossessionRefusal LocalMatchHost::TryBeginPossession(const EntityKey& unit) {
    return session_->Rules().Drivers.Begin(HumanOwner(), unit);
}

std::optional<EntityKey> LocalMatchHost::TryEndPossession() {
    return session_->Rules().Drivers.End(HumanOwner());
}

bool LocalMatchHost::SubmitPossessionInput(const PossessionInput& input) {
    // Without a driver for the human, the input is dropped and the answer is false.
    PossessionDriver* driver = session_->Rules().Drivers.Find(HumanOwner());
    return driver && driver->Submit(input);
}

std::optional<PossessedTurret> LocalMatchHost::TryGetPossessedTurret() const {
    const PossessionDriver* driver = session_->Rules().Drivers.Find(HumanOwner());
    return driver ? driver->TryGetTurret() : std::nullopt;
}

std::optional<PossessedAbility> LocalMatchHost::TryGetPossessedAbility() const {
    const MatchRules& rules = session_->Rules();
    // No steered unit, one that no longer lives and one without a known definition all come out as
    // a null definition, so a single test below covers them.
    const auto key = rules.Possession.TryGetPossessed(HumanOwner());
    const auto unit = key ? State().TryGetLiving(*key) : std::nullopt;
    const UnitDefinition* definition = unit ? UnitDefinitions::TryGet(unit->DefinitionId) : nullptr;
    if (!definition || !definition->Ability) {
        return std::nullopt;
    }
    // Both times start at 0: a unit that has no entry in the snapshot counts as ready and not
    // active.
    PossessedAbility ability{.Kind = definition->Ability->Name};
    for (const UnitAbilitySnapshot& used : rules.UnitAbilities.Snapshot()) {
        if (used.Unit == *key) {
            // The snapshot holds moments of the match clock, turned here into seconds left. With
            // ActiveUntil 40, ReadyAt 65 and the clock at 50, ActiveSeconds is 0 and
            // CooldownSeconds 15.
            ability.ActiveSeconds = std::max(0.0, used.ActiveUntil - ServerTime());
            ability.CooldownSeconds = std::max(0.0, used.ReadyAt - ServerTime());
        }
    }
    return ability;
}

bool LocalMatchHost::TryUsePossessedAbility() {
    // This also makes sure that a unit is steered, which the unchecked dereference below relies
    // on.
    if (!TryGetPossessedAbility()) {
        return false;
    }
    const std::int64_t unit = session_->Rules().Possession.TryGetPossessed(HumanOwner())->Id;
    // Queued means only that the order was taken in, not that the ability has been used.
    const CommandResult answer = ingress_.Submit(CommandKind::UseUnitAbility, CommandPayload::UnitsAbility({unit}, ""));
    return answer.Status == CommandStatus::Queued;
}

}  // namespace Ordovan::Hosting
