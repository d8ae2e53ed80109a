/*
 * Sells an owner's building for half its price: Validate and Commit put each request through the
 * same Check, which finds the definition that the refund is worked out from.
 */
#include "Core/Economy/SellRules.h"

#include <cmath>

#include "Core/Economy/FactionCatalog.h"
#include "Core/Economy/McvConfig.h"

namespace Ordovan::Core {
namespace {

constexpr double RefundFraction = 0.5;

}  // namespace

SellRules::SellRules(EconomyRules& economy) : match_(economy.Authority()), economy_(economy) {
    RequireSameMatch(match_.Stamp(), economy.Stamp(), "EconomyRules", "economy");
}

// Rounds down to whole credits: a price of 325 gives 162.5, so 162 is paid.
double SellRules::RefundFor(const BuildingDefinition& building) {
    return std::floor(building.Cost * RefundFraction);
}

const BuildingDefinition* SellRules::Check(const CommandExecution& execution) const {
    if (!match_.Accepts(execution) || !match_.IsBeforeDeadline() || !economy_.IsValid() ||
        execution.Request.Kind != CommandKind::SellBuilding) {
        return nullptr;
    }
    const std::int64_t owner = execution.Actor->Owner();
    const auto building = economy_.Buildings().TryGetBuildingSnapshot(execution.Request.Payload.Target);
    // The building that McvConfig names as YardId can't be sold, even by its owner.
    if (!building || building->Owner != owner || building->DefinitionId == McvConfig::YardId) {
        return nullptr;
    }
    return FactionCatalog::TryBuildingFor(match_.State(), owner, building->DefinitionId);
}

SafeRefusal SellRules::Validate(const CommandExecution& execution) {
    return Check(execution) ? SafeRefusal::None : SafeRefusal::InvalidPlacement;
}

void SellRules::Commit(const CommandExecution& execution) {
    const BuildingDefinition* sold = Check(execution);
    // The definition is fetched while the building still stands, and credits are paid only once
    // DestroyBuilding has answered true, so a failed removal pays nothing.
    if (sold && economy_.Buildings().DestroyBuilding(execution.Request.Payload.Target)) {
        economy_.AddCredits(execution.Actor->Owner(), RefundFor(*sold));
    }
}

}  // namespace Ordovan::Core
