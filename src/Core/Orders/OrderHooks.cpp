/*
 * Answers whether a unit is in a building; without Structures, none is.
 */
#include "Core/Orders/OrderHooks.h"

#include "Core/Orders/StructureOrders.h"

namespace Ordovan::Core {

bool OrderHooks::IsGarrisoned(const EntityKey& unit) const {
    return Structures && Structures->IsGarrisoned(unit);
}

}  // namespace Ordovan::Core
