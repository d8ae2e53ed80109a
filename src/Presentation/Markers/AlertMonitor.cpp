#include "Presentation/Markers/AlertMonitor.h"

#include <array>
#include <utility>

#include "Definitions/UnitDefinitions.h"

namespace Ordovan::Presentation {

using namespace Core;

namespace {

constexpr double BaseFirstSeconds = 10;

enum class Victim { Building, Harvester, Other };

Victim VictimOf(const ViewEntity& entity) {
    if (entity.Key.Kind == EntityKind::Building) {
        return Victim::Building;
    }
    const UnitDefinition* unit = UnitDefinitions::TryGet(entity.DefinitionId);
    return unit && unit->IsHarvester ? Victim::Harvester : Victim::Other;
}

}  // namespace

std::vector<BaseAlert> AlertMonitor::Process(const std::shared_ptr<const ViewProjection>& view, double now) {
    const auto before = std::exchange(last_, view);
    if (!before) {
        return {};
    }
    std::array<std::optional<WorldPosition>, 2> alerts;
    for (const ProjectedReadout& event : *view->Readouts) {
        if (!event.Target || event.Kind == CombatReadoutKind::Shot) {
            continue;
        }
        auto victim = before->Find(*event.Target);
        victim = victim ? victim : view->Find(*event.Target);
        if (!victim || victim->Owner != owner_) {
            continue;
        }
        const Victim kind = VictimOf(*victim);
        latest_ = event.Position.value_or(victim->Position);
        if (kind != Victim::Other) {
            latestAtBase_ = latest_;
            baseHitAt_ = now;
            auto& alert = alerts[static_cast<std::size_t>(kind)];
            alert = alert ? alert : latest_;
        }
    }
    std::vector<BaseAlert> found;
    for (const Victim kind : {Victim::Building, Victim::Harvester}) {
        if (const auto& place = alerts[static_cast<std::size_t>(kind)]) {
            found.push_back({*place, kind == Victim::Harvester});
        }
    }
    return found;
}

std::optional<WorldPosition> AlertMonitor::LastAlertPosition(double now) const {
    return latestAtBase_ && now - baseHitAt_ < BaseFirstSeconds ? latestAtBase_ : latest_;
}

}  // namespace Ordovan::Presentation
