/*
 * Looks for a living yard or vehicle of one owner, stopping at the first; an empty list gives
 * false.
 */
#include "Match/Entities/McvConfig.h"

#include <algorithm>

namespace Ordovan::Match {

bool McvConfig::HasYardOrMcv(const std::vector<EntityState>& entities, std::int64_t owner) {
    return std::ranges::any_of(entities, [owner](const EntityState& entity) {
        return entity.Owner == owner && entity.IsAlive() && IsYardOrMcv(entity.DefinitionId);
    });
}

}  // namespace Ordovan::Match
