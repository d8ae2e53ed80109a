#pragma once

namespace Ordovan::Rules {

struct MatchRules;

/// Puts down what the players will fight over, once their bases stand: oil derricks that belong to nobody, and control
/// points. Throws InvalidOperationError when a sandbox has no room for its derricks.
void PlaceObjectives(MatchRules& rules);

}  // namespace Ordovan::Rules
