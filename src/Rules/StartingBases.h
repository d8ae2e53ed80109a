#pragma once

namespace Ordovan::Rules {

struct MatchRules;

/// Gives each player a construction yard, a power plant, a refinery and a harvester. Throws InvalidOperationError when
/// the map has no room for them.
void PlaceStartingBases(MatchRules& rules);

}  // namespace Ordovan::Rules
