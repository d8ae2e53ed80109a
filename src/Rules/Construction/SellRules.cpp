#include "Rules/Construction/SellRules.h"

#include "Match/Economy/BuildingPrices.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {

const BuildingDefinition* SellRules::TryGetSold(const CommandExecution& execution) const {
    const auto building =
        buildings_.TryGetBuildingSnapshot(std::get<Payload::Entity>(execution.Request.Payload).Target);
    const BuildingDefinition* definition =
        building ? FactionCatalog::TryBuildingFor(execution.State, building->Owner, building->DefinitionId) : nullptr;
    return definition && IsForSale(*definition) ? definition : nullptr;
}

SafeRefusal SellRules::Validate(const CommandExecution& execution) {
    return TryGetSold(execution) ? SafeRefusal::None : SafeRefusal::InvalidPlacement;
}

void SellRules::Commit(const CommandExecution& execution) {
    const BuildingDefinition& sold = *TryGetSold(execution);
    buildings_.DestroyBuilding(std::get<Payload::Entity>(execution.Request.Payload).Target);
    economy_.Refund(execution.Actor->Owner(), RefundFor(sold));
}

}  // namespace Ordovan::Rules
