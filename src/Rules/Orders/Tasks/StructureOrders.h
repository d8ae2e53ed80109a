#pragma once

// What units do with what stands in the landscape or belongs to others: bridges, buildings, wrecks and transports. It
// makes a command into an order, and once the order has brought the unit there, lets it act. Each of those has rules of
// its own, which it asks.

#include <optional>
#include <span>

#include "Rules/Orders/Tasks/BridgeOrders.h"
#include "Rules/Orders/Tasks/CaptureOrders.h"
#include "Rules/Orders/Tasks/CarrierOrders.h"
#include "Rules/Orders/Tasks/GarrisonOrders.h"
#include "Rules/Orders/Tasks/ReclaimOrders.h"

namespace Ordovan::Rules {

using namespace Match;

class StructureOrders {
public:
    StructureOrders(BridgeOrders& bridges, GarrisonOrders& garrisons, ReclaimOrders& wrecks, CarrierOrders& carriers,
                    CaptureOrders& captures)
        : bridges_(bridges), garrisons_(garrisons), wrecks_(wrecks), carriers_(carriers), captures_(captures) {}

    /// What this unit can do there; none when there is nothing for it, and it just goes.
    std::optional<UnitOrder> TryOrder(const CommandExecution& command, const EntityState& unit);
    /// What it can do to the building, bridge or wreck there. `group` is who has been told to, together.
    std::optional<UnitOrder> TryEnter(const WorldPosition& place, std::span<const EntityKey> group,
                                      const EntityState& unit);
    /// Lets a unit act that is near enough. False when that has used it up.
    bool Follow(UnitRecord& record, const EntityState& unit);

private:
    BridgeOrders& bridges_;
    GarrisonOrders& garrisons_;
    ReclaimOrders& wrecks_;
    CarrierOrders& carriers_;
    CaptureOrders& captures_;
};

}  // namespace Ordovan::Rules
