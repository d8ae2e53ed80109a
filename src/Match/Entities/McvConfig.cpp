#include "Match/Entities/McvConfig.h"

#include <algorithm>

namespace Ordovan::Match {

bool McvConfig::HasYardOrMcv(const std::vector<EntityState>& entities, std::int64_t owner) {
    return std::ranges::any_of(entities, [owner](const EntityState& entity) {
        const std::string_view wanted = entity.Key.Kind == EntityKind::Building ? YardId : McvId;
        return entity.Owner == owner && entity.IsAlive() && entity.DefinitionId == wanted;
    });
}

}  // namespace Ordovan::Match
