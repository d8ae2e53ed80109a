#include "Core/Orders/OrderHooks.h"

#include "Core/Orders/StructureOrders.h"

namespace Ordovan::Core {

bool OrderHooks::IsPassive(const EntityKey& unit) const {
    bool isPassive = false;
    return Passive && (!faults_.Guard("passive units", [&] { isPassive = Passive(unit); }) || isPassive);
}

bool OrderHooks::IsGarrisoned(const EntityKey& unit) const {
    return Structures && Structures->IsGarrisoned(unit);
}

bool OrderHooks::IsImmobile(const EntityKey& unit) const {
    bool isImmobile = false;
    return Immobile && faults_.Guard("immobile units", [&] { isImmobile = Immobile(unit); }) && isImmobile;
}

double OrderHooks::SpeedMultiplier(const EntityKey& unit) const {
    double multiplier = 1;
    const bool isAnswered = Speed && faults_.Guard("speed", [&] { multiplier = Speed(unit); });
    return isAnswered && multiplier >= 1 && multiplier <= 8 ? multiplier : 1;
}

}  // namespace Ordovan::Core
