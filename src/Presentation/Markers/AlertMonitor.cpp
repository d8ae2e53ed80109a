#include "Presentation/Markers/AlertMonitor.h"

#include <utility>

#include "Definitions/UnitDefinitions.h"

namespace Ordovan::Presentation {

using namespace Match;

namespace {

constexpr double BaseFirstSeconds = 10;

using Victim = BaseAlert::Victim;

/// None for soldiers and tanks: they are there to fight.
std::optional<Victim> VictimOf(const ViewEntity& entity, std::int64_t viewer, int team) {
    const bool isHarvester = UnitDefinitions::Has(entity.DefinitionId, &UnitDefinition::IsHarvester);
    if (entity.Key.Kind != EntityKind::Building && !isHarvester) {
        return std::nullopt;
    }
    if (entity.Owner != viewer) {
        return entity.Team == team ? std::optional(Victim::Ally) : std::nullopt;
    }
    return isHarvester ? Victim::Harvester : Victim::Base;
}

}  // namespace

std::vector<BaseAlert> AlertMonitor::Process(const std::shared_ptr<const ViewProjection>& view, double now) {
    const auto before = std::exchange(last_, view);
    if (!before) {
        return {};
    }
    std::map<Victim, BaseAlert> alerts;
    for (const ProjectedReadout& event : *view->Readouts) {
        if (!event.Target || event.Kind == CombatReadoutKind::Shot) {
            continue;
        }
        auto victim = before->Find(*event.Target);
        victim = victim ? victim : view->Find(*event.Target);
        if (!victim) {
            continue;
        }
        const WorldPosition place = event.Position.value_or(victim->Position);
        const auto kind = VictimOf(*victim, owner_, view->ViewerTeam);
        if (kind || victim->Owner == owner_) {
            latest_ = place;
        }
        if (kind) {
            alerts.try_emplace(*kind, BaseAlert{.Place = place, .Of = *kind, .Owner = victim->Owner});
        }
        if (kind && kind != Victim::Ally) {
            latestAtBase_ = place;
            baseHitAt_ = now;
        }
    }
    std::vector<BaseAlert> found;
    for (const auto& [kind, alert] : alerts) {
        found.push_back(alert);
    }
    return found;
}

std::optional<WorldPosition> AlertMonitor::LastAlertPosition(double now) const {
    return latestAtBase_ && now - baseHitAt_ < BaseFirstSeconds ? latestAtBase_ : latest_;
}

}  // namespace Ordovan::Presentation
