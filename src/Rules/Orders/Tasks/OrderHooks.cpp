#include "Rules/Orders/Tasks/OrderHooks.h"

#include "Rules/Orders/Tasks/StructureOrders.h"

namespace Ordovan::Rules {

bool OrderHooks::IsGarrisoned(const EntityKey& unit) const {
    return Structures && Structures->IsGarrisoned(unit);
}

}  // namespace Ordovan::Rules
