#pragma once

// How engineers get to the wrecks that they make drive again.

#include <optional>
#include <vector>

#include "Match/Ground/UnitGround.h"
#include "Rules/Battlefield/Spoils/ReclaimRules.h"
#include "Rules/Orders/Tasks/OrderBook.h"

namespace Ordovan::Rules {

using namespace Match;

class ReclaimOrders {
public:
    ReclaimOrders(const UnitGround& ground, OrderBook& book, WreckRules& wrecks)
        : ground_(ground), book_(book), wrecks_(wrecks) {}

    UnitOrder OrderFor(const WreckSnapshot& wreck, const EntityState& engineer) const {
        return {Task::Reclaim{wreck.Id}, ground_.Beside(wreck.Position, engineer.Position)};
    }
    /// The same for the wreck there; none where there is none, and for who is no engineer.
    std::optional<UnitOrder> TryOrder(const WorldPosition& place, const EntityState& unit) const;
    /// An engineer who is near enough stays there.
    void Follow(const Task::Reclaim& order, UnitRecord& record, const EntityState& engineer);
    /// Engineers at wrecks, or on their way there.
    std::vector<Reclaimer> Snapshot() const;

private:
    const UnitGround& ground_;
    OrderBook& book_;
    WreckRules& wrecks_;
};

}  // namespace Ordovan::Rules
