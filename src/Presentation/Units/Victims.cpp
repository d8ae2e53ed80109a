#include "Presentation/Units/Victims.h"

#include "Definitions/BuildingDefinitions.h"

namespace Ordovan::Presentation {

using namespace Match;

std::shared_ptr<const ViewEntity> FindVictim(const ProjectedReadout& event, const ViewProjection& view,
                                             const ViewProjection& before) {
    const bool isWeather = event.Kind == CombatReadoutKind::Hit && event.Cause == DamageCause::Lightning;
    if (!event.Target || event.Kind == CombatReadoutKind::Shot || isWeather) {
        return nullptr;
    }
    auto victim = before.Find(*event.Target);
    victim = victim ? victim : view.Find(*event.Target);
    const bool isMine = victim && BuildingDefinitions::Has(victim->DefinitionId, &BuildingDefinition::IsMine);
    return isMine ? nullptr : victim;
}

}  // namespace Ordovan::Presentation
