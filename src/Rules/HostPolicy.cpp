#include "Rules/HostPolicy.h"

#include "Definitions/BuildingDefinitions.h"
#include "Definitions/UnitDefinitions.h"
#include "Rules/MatchRules.h"

namespace Ordovan::Rules {

bool HostPolicy::HasDefinition(EntityKind kind, std::string_view definitionId) {
    switch (kind) {
        case EntityKind::Unit:
            return UnitDefinitions::TryGet(definitionId) != nullptr;
        case EntityKind::Building:
            return BuildingDefinitions::TryGet(definitionId) != nullptr;
        default:
            return false;
    }
}

bool HostPolicy::IsTargetVisible(const ActorContext& actor, const EntityState& target) {
    return IsVisible(actor.Team(), target) || rules_.Visibility.LastSeen(actor.Team(), target.Key);
}

bool HostPolicy::IsVisible(int team, const EntityState& target) {
    return rules_.Visibility.IsVisible(team, target);
}

CombatOperation HostPolicy::Operation(const EntityState& attacker) {
    if (attacker.Key.Kind == EntityKind::Unit) {
        return {.Enabled = true};
    }
    if (!rules_.Buildings.IsFinished(attacker.Key)) {
        return {};
    }
    return {.Enabled = true, .EnergyMultiplier = rules_.Economy.GetEnergyMultiplier(attacker.Owner)};
}

void HostPolicy::OnDestroyed(const EntityState& destroyed, std::int64_t byOwner) {
    rules_.Scores.OnDestroyed(destroyed, byOwner);
    for (const EntityState& passenger : rules_.Transports.Aboard(destroyed.Key)) {
        rules_.Scores.OnDestroyed(passenger, byOwner);
    }
    rules_.Removals.OnDestroyed(destroyed);
}

}  // namespace Ordovan::Rules
