/*
 * Keeps the fixed table of unit abilities and finds rows in it by id. Both lookups go through the
 * same linear search and differ in how they answer an unknown id: TryGet with null, Get with an
 * exception.
 */
#include "Definitions/AbilityDefinitions.h"

#include <algorithm>

#include "Base/Errors.h"

namespace Ordovan::AbilityDefinitions {

// Built at the first call and deliberately not freed, so pointers and references to its rows hold
// until the program ends, even while other statics are destroyed.
const std::vector<AbilityDefinition>& All() {
    // clang-format off
    static const auto& rows = *new std::vector<AbilityDefinition>{
        {.Id = "LoadDecoy",    .Hint = "order_loadDecoy",      .Cost = 75},
        {.Id = "DeployMcv",    .Hint = "order_deployBase"},
        {.Id = "Reclaim",      .Hint = "order_reclaim"},
        {.Id = "SupplyDeploy", .Hint = "order_abilitySupport", .Word = "supportBtn"},
        {.Id = "Sprint",       .Hint = "order_abilitySprint",  .Word = "sprintBtn",
         .SpeedMultiplier = 1.6, .Duration = 6, .Cooldown = 20},
        {.Id = "TurboEscape",  .Hint = "order_abilityTurbo",   .Word = "turboBtn",
         .SpeedMultiplier = 2.2, .Duration = 5, .Cooldown = 45},
    };
    // clang-format on
    return rows;
}

const AbilityDefinition* TryGet(std::string_view id) {
    const auto row = std::ranges::find_if(All(), [id](const AbilityDefinition& ability) { return ability.Id == id; });
    return row == All().end() ? nullptr : &*row;
}

const AbilityDefinition& Get(std::string_view id) {
    if (const AbilityDefinition* row = TryGet(id)) {
        return *row;
    }
    throw KeyNotFoundError("Ability definition not found: " + std::string(id));
}

}  // namespace Ordovan::AbilityDefinitions
