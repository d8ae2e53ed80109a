/*
 * Sells a building for half its cost, rounded down. Validate and Commit resolve the target through
 * the same lookup, and Commit dereferences its answer, so it must run only on an execution that
 * Validate has just accepted.
 */
#include "Core/Economy/Construction/SellRules.h"

#include <cmath>

#include "Core/Economy/Construction/McvConfig.h"
#include "Core/Match/FactionCatalog.h"

namespace Ordovan::Core {
namespace {

constexpr double RefundFraction = 0.5;

}  // namespace

double SellRules::RefundFor(const BuildingDefinition& building) {
    // A cost of 75 gives 37.5, so 37 is paid back.
    return std::floor(building.Cost * RefundFraction);
}

const BuildingDefinition* SellRules::TryGetSold(const CommandExecution& execution) const {
    const auto building =
        buildings_.TryGetBuildingSnapshot(std::get<Payload::Entity>(execution.Request.Payload).Target);
    return building && building->DefinitionId != McvConfig::YardId
               ? FactionCatalog::TryBuildingFor(execution.State, building->Owner, building->DefinitionId)
               : nullptr;
}

SafeRefusal SellRules::Validate(const CommandExecution& execution) {
    return TryGetSold(execution) ? SafeRefusal::None : SafeRefusal::InvalidPlacement;
}

void SellRules::Commit(const CommandExecution& execution) {
    // Looked up before the building is destroyed, because the lookup starts from the building's
    // snapshot.
    const BuildingDefinition& sold = *TryGetSold(execution);
    buildings_.DestroyBuilding(std::get<Payload::Entity>(execution.Request.Payload).Target);
    economy_.Refund(execution.Actor->Owner(), RefundFor(sold));
}

}  // namespace Ordovan::Core
