#pragma once

// Where other rules have a say in what units do. Each function may be left empty. Set them when the match is built:
//
//     orders.Hooks.Immobile = [&](const EntityKey& unit) { return supply.IsImmobile(unit); };

#include <functional>

#include "Base/Faults.h"
#include "Core/Match/Entity.h"

namespace Ordovan::Core {
class HarvesterRules;
}

namespace Ordovan::Core {

class StructureOrders;

class OrderHooks {
public:
    /// Units that take no orders and never fight by themselves: somebody steers them, or they are practice targets.
    std::function<bool(const EntityKey& unit)> Passive;
    /// Units that can't move now. Their orders end.
    std::function<bool(const EntityKey& unit)> Immobile;
    /// 1 to 8; anything else counts as 1.
    std::function<double(const EntityKey& unit)> Speed;
    /// Told when a player sends one of its harvesters somewhere.
    HarvesterRules* Harvesters = nullptr;
    /// Without it, units find nothing to do at bridges and in buildings.
    StructureOrders* Structures = nullptr;

    // The answers, with errors caught and counted: then a unit is passive, mobile and no faster than usual.
    bool IsPassive(const EntityKey& unit) const;
    bool IsGarrisoned(const EntityKey& unit) const;
    /// Neither passive nor in a building, where units stay until they are told to come out.
    bool TakesOrders(const EntityKey& unit) const { return !IsPassive(unit) && !IsGarrisoned(unit); }
    bool IsImmobile(const EntityKey& unit) const;
    double SpeedMultiplier(const EntityKey& unit) const;

    std::int64_t FaultCount() const { return faults_.Count(); }

private:
    mutable Faults faults_{"OV Orders"};
};

}  // namespace Ordovan::Core
