#include "Rules/Orders/Tasks/OrderHooks.h"

#include "Rules/Orders/Tasks/StructureOrders.h"

namespace Ordovan::Rules {

bool OrderHooks::IsGarrisoned(const EntityKey& unit) const {
    return Structures && Structures->IsGarrisoned(unit);
}

std::optional<EntityKey> OrderHooks::CarrierOf(const EntityKey& unit) const {
    return Carriers ? Carriers->CarrierOf(unit) : std::nullopt;
}

}  // namespace Ordovan::Rules
