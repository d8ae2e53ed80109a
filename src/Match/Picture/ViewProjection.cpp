/*
 * Looks up an entity by binary search, which needs Entities sorted by key; a missing key gives
 * null.
 */
#include "Match/Picture/ViewProjection.h"

#include <algorithm>

namespace Ordovan::Match {

std::shared_ptr<const ViewEntity> ViewProjection::Find(const EntityKey& key) const {
    const auto found = std::ranges::lower_bound(*Entities, key, {}, [](const auto& entity) { return entity->Key; });
    return found != Entities->end() && (*found)->Key == key ? *found : nullptr;
}

}  // namespace Ordovan::Match
