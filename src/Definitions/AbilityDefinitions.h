#pragma once

// What units can do besides marching and fighting. A new ability is a row here and its two texts, a unit that names it
// in UnitDefinitions.cpp, and the rule that registers it in Rules/MatchRules.Connections.cpp.

#include <string_view>
#include <vector>

#include "Base/Name.h"

namespace Ordovan {

/// Times in seconds, money in credits.
struct AbilityDefinition {
    /// What orders call it.
    Name Id{};
    /// The text that explains its button. It may speak of the cost as {0}, of a construction yard as {1}.
    std::string_view Hint{};
    /// The text that names it to whoever steers the unit; only a unit's first ability needs one.
    std::string_view Word{};
    double Cost = 0;

    // Haste: the unit is faster for a while

    double SpeedMultiplier = 1;
    double Duration = 0;
    /// Counted from its use.
    double Cooldown = 0;

    bool IsHaste() const { return SpeedMultiplier != 1; }
};

namespace AbilityDefinitions {

/// Null when unknown.
const AbilityDefinition* TryGet(std::string_view id);
/// Throws KeyNotFoundError when unknown.
const AbilityDefinition& Get(std::string_view id);
/// The most special one comes first.
const std::vector<AbilityDefinition>& All();

}  // namespace AbilityDefinitions

}  // namespace Ordovan
