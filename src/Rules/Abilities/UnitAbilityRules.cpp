#include "Rules/Abilities/UnitAbilityRules.h"

#include <algorithm>
#include <string_view>

#include "Definitions/AbilityDefinitions.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
namespace {

/// Many small steps don't add up to exactly the time that was set.
constexpr double Grace = 1e-8;

/// Harvesters that use it also head for home.
constexpr std::string_view TurboEscape = "TurboEscape";

/// What the unit does when told to use the ability that the command names; null when it can't.
const AbilityDefinition* AbilityOf(const CommandExecution& execution, const EntityKey& unit) {
    const std::string& name = std::get<Payload::UnitsAbility>(execution.Request.Payload).Ability;
    const auto entity = execution.State.TryGetLiving(unit);
    const UnitDefinition* definition = FactionCatalog::TryUnitFor(execution.State, entity);
    const AbilityDefinition* ability = definition ? AbilityDefinitions::TryGet(definition->Ability) : nullptr;
    return ability && ability->IsHaste() && (name.empty() || name == ability->Id) ? ability : nullptr;
}

}  // namespace

UnitAbilityRules::UnitAbilityRules(MatchAuthority& authority, HarvesterRules& harvesters)
    : authority_(authority), harvesters_(harvesters) {}

bool UnitAbilityRules::IsReady(const EntityKey& unit) const {
    const auto used = used_.find(unit);
    return used == used_.end() || authority_.Now() >= used->second.ReadyAt - Grace;
}

SafeRefusal UnitAbilityRules::Validate(const CommandExecution& execution) {
    SafeRefusal refusal = SafeRefusal::MissingPrerequisites;
    for (const EntityKey& unit : execution.OwnedSelection) {
        if (AbilityOf(execution, unit)) {
            if (IsReady(unit)) {
                return SafeRefusal::None;
            }
            refusal = SafeRefusal::AbilityCharging;
        }
    }
    return refusal;
}

void UnitAbilityRules::Commit(const CommandExecution& execution) {
    const double now = authority_.Now();
    for (const EntityKey& unit : execution.OwnedSelection) {
        const AbilityDefinition* ability = AbilityOf(execution, unit);
        if (!ability || !IsReady(unit)) {
            continue;
        }
        if (ability->Id == TurboEscape) {
            harvesters_.TurboEscape(unit);
        }
        used_[unit] = {.Unit = unit,
                       .Ability = ability->Id,
                       .ActiveUntil = now + ability->Duration,
                       .ReadyAt = now + ability->Cooldown,
                       .SpeedMultiplier = ability->SpeedMultiplier};
    }
}

double UnitAbilityRules::SpeedMultiplier(const EntityKey& unit) const {
    const auto used = used_.find(unit);
    return used != used_.end() && authority_.Now() < used->second.ActiveUntil ? used->second.SpeedMultiplier : 1;
}

void UnitAbilityRules::Tick() {
    // Also of those who are not there: passengers come back.
    std::erase_if(used_, [&](const auto& entry) { return authority_.Now() >= entry.second.ReadyAt; });
}

std::vector<UnitAbilitySnapshot> UnitAbilityRules::Snapshot() const {
    std::vector<UnitAbilitySnapshot> snapshots;
    for (const auto& [unit, used] : used_) {
        snapshots.push_back(used);
        snapshots.back().SpeedMultiplier = SpeedMultiplier(unit);
    }
    return snapshots;
}

}  // namespace Ordovan::Rules
