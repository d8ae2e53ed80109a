#include "Rules/MatchRemovals.h"

#include "Base/ScopedFlag.h"
#include "Rules/MatchRules.h"

namespace Ordovan::Rules {

void MatchRemovals::OnDestroyed(const EntityState& destroyed) {
    if (inDestroyed_) {
        rules_.Faults.Record("destruction", "Something was destroyed while the rules dealt with another loss.");
        return;
    }
    const ScopedFlag destroying(inDestroyed_);
    if (destroyed.Key.Kind == EntityKind::Unit) {
        OnUnitDestroyed(destroyed);
    } else if (destroyed.Key.Kind == EntityKind::Building) {
        OnBuildingDestroyed(destroyed.Key);
    }
}

void MatchRemovals::OnUnitDestroyed(const EntityState& unit) {
    rules_.Faults.Guard("lost trucks", [&] { rules_.Supply.OnUnitDestroyed(unit); });
    if (!UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::IsDecoy)) {
        rules_.Faults.Guard("wrecks", [&] { rules_.Wrecks.OnUnitDestroyed(unit); });
    }
    ForgetUnit(unit.Key);
}

void MatchRemovals::OnBuildingDestroyed(const EntityKey& building) {
    rules_.Faults.Guard("lost buildings", [&] {
        if (!rules_.Buildings.DestroyBuilding(building)) {
            rules_.Buildings.Reconcile();
        }
        rules_.Production.Forget(building);
    });
}

void MatchRemovals::ForgetUnit(const EntityKey& unit) {
    rules_.Faults.Guard("orders of lost units", [&] { rules_.Orders.Book.Forget(unit); });
    for (const EntityState& passenger : rules_.Transports.Forget(unit)) {
        ForgetUnit(passenger.Key);
    }
    if (rules_.Sandbox) {
        rules_.Sandbox->Forget(unit);
    }
}

}  // namespace Ordovan::Rules
