#include "Rules/Orders/Tasks/OrderHooks.h"

#include "Rules/Orders/Tasks/StructureOrders.h"

namespace Ordovan::Rules {

UnitOrder OrderHooks::ToSettleDown(const EntityKey& unit) const {
    return {Task::Deed{[this, unit] { SettleDown(unit); }, /*IsLast=*/true}};
}

bool OrderHooks::IsGarrisoned(const EntityKey& unit) const {
    return Structures && Structures->IsGarrisoned(unit);
}

bool OrderHooks::IsOnBridge(const WorldPosition& place) const {
    return Structures && Structures->IsOnBridge(place);
}

std::optional<EntityKey> OrderHooks::CarrierOf(const EntityKey& unit) const {
    return Carriers ? Carriers->CarrierOf(unit) : std::nullopt;
}

}  // namespace Ordovan::Rules
