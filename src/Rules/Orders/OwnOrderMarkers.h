#pragma once

#include <cstddef>
#include <cstdint>
#include <map>

#include "Base/SharedList.h"
#include "Match/Picture/OwnOrderSnapshot.h"
#include "Match/Picture/ViewLimits.h"
#include "Rules/State/MatchState.h"

namespace Ordovan::Rules {

using namespace Match;

class OrderBook;

/// Shows players where their own units are going.
class OwnOrderMarkers {
public:
    /// The most markers that are shown: those of the units with the lowest ids.
    static constexpr std::size_t MaxMarkers = ViewLimits::Orders;

    OwnOrderMarkers(const MatchState& state, const OrderBook& book) : state_(state), book_(book) {}

    /// The markers of one player. The same list as long as nothing in it has changed.
    SharedList<OwnOrderSnapshot> Snapshot(std::int64_t owner);

private:
    const MatchState& state_;
    const OrderBook& book_;
    std::map<std::int64_t, SharedList<OwnOrderSnapshot>> latest_;
};

}  // namespace Ordovan::Rules
