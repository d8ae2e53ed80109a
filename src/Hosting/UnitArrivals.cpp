/*
 * Offers each newly produced unit to the harvester rules, then sends it to the rally point, under
 * one fault guard.
 */
#include "Hosting/UnitArrivals.h"

#include "Hosting/MatchRules.h"

namespace Ordovan::Hosting {

void UnitArrivals::OnUnitSpawned(const EntityKey& unit, const EntityKey&, const WorldPosition& rally) {
    rules_.Faults.Guard("new units", [&] {
        rules_.Harvesters.TryRegisterHarvester(unit);
        rules_.Orders.Commands.SendTo(unit, rally);
    });
}

}  // namespace Ordovan::Hosting
