#include "Rules/Orders/Tasks/OrderHooks.h"

#include "Rules/Orders/Tasks/StructureOrders.h"

namespace Ordovan::Rules {

bool OrderHooks::IsGarrisoned(const EntityKey& unit) const {
    return Garrisons->IsGarrisoned(unit);
}

bool OrderHooks::IsOnBridge(const WorldPosition& place) const {
    return Bridges->IsOnBridge(place);
}

std::optional<EntityKey> OrderHooks::CarrierOf(const EntityKey& unit) const {
    return Carriers->CarrierOf(unit);
}

}  // namespace Ordovan::Rules
