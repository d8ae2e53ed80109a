#pragma once

#include "Match/Ground/UnitGround.h"
#include "Rules/Orders/Tasks/OrderBook.h"

namespace Ordovan::Rules {

using namespace Match;

/// A unit at its turn.
struct Walker {
    UnitRecord& Record;
    EntityState Unit;
    const UnitDefinition& Definition;
    Hull Body;
};

}  // namespace Ordovan::Rules
