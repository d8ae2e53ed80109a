#pragma once

#include <cstdint>

#include "Rules/State/MatchState.h"

namespace Ordovan::Rules {

/// So many more players fight against the owner's team than in it; 0 when there are no more.
int OutnumberedBy(const MatchState& state, std::int64_t owner);

}  // namespace Ordovan::Rules
