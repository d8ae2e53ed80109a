#pragma once

#include "Definitions/UnitDefinitions.h"
#include "Rules/State/MatchState.h"

namespace Ordovan::Rules {

using namespace Match;

/// Whether a unit that is put down here would stand inside another one. Aircraft are in nobody's way.
bool IsTaken(const MatchState& state, const WorldPosition& place, const UnitDefinition& unit);

}  // namespace Ordovan::Rules
