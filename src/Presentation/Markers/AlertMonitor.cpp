/*
 * Finds out from each new picture of the match where the player was hit. Process looks up the
 * victim of each readout and keeps places and times, from which LastAlertPosition answers later;
 * both need the same clock.
 */
#include "Presentation/Markers/AlertMonitor.h"

#include <utility>

#include "Definitions/UnitDefinitions.h"
#include "Presentation/Units/Victims.h"

namespace Ordovan::Presentation {

using namespace Match;

namespace {

constexpr double BaseFirstSeconds = 10;

using Victim = BaseAlert::Victim;

/// None for soldiers and tanks: they are there to fight.
std::optional<Victim> VictimOf(const ViewEntity& entity) {
    if (entity.Key.Kind == EntityKind::Building) {
        return Victim::Base;
    }
    const bool isHarvester = UnitDefinitions::Has(entity.DefinitionId, &UnitDefinition::IsHarvester);
    return isHarvester ? std::optional(Victim::Harvester) : std::nullopt;
}

}  // namespace

std::vector<BaseAlert> AlertMonitor::Process(const std::shared_ptr<const ViewProjection>& view, double now) {
    const auto before = std::exchange(last_, view);
    if (!before) {
        return {};
    }
    // Sorted by kind, so a base comes after a harvester in the answer. try_emplace keeps the first
    // place of each kind, while latest_ ends up with the last hit.
    std::map<Victim, BaseAlert> alerts;
    for (const ProjectedReadout& event : *view->Readouts) {
        const auto victim = FindVictim(event, *view, *before);
        if (!victim || victim->Owner != owner_) {
            continue;
        }
        const WorldPosition place = event.Position.value_or(victim->Position);
        latest_ = place;
        if (const auto kind = VictimOf(*victim); kind && event.Kind == CombatReadoutKind::Hit) {
            alerts.try_emplace(*kind, BaseAlert{.Place = place, .Of = *kind});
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
    // A hit at 100 on a building or a harvester leads until just before 110; then latest_ takes
    // over.
    return latestAtBase_ && now - baseHitAt_ < BaseFirstSeconds ? latestAtBase_ : latest_;
}

}  // namespace Ordovan::Presentation
