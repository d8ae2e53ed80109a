#pragma once

#include <cstdint>

#include "Match/Picture/ViewProjection.h"
#include "Networking/Wire/Fields.h"

namespace Ordovan::Networking {

/// What just happened, what lies about, and what `owner`'s units are doing.
template <Way W>
void DescribeGameplay(JsonFields<W>& fields, RecordFor<W, Match::ViewProjection>& view, std::int64_t owner);

/// Storm, wrecks, buildings of the landscape, bridges, control points and supply trucks.
template <Way W>
void DescribeBattlefield(JsonFields<W>& fields, RecordFor<W, Match::ViewProjection>& view);

/// Where the player's units are going, and which of them go to wrecks.
template <Way W>
void DescribeOrders(JsonFields<W>& fields, RecordFor<W, Match::ViewProjection>& view);

}  // namespace Ordovan::Networking
