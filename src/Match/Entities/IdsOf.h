#pragma once

#include <algorithm>
#include <iterator>
#include <vector>

#include "Match/Entities/Entity.h"

namespace Ordovan::Match {

/// As a command names a selection.
inline std::vector<std::int64_t> IdsOf(const std::vector<EntityKey>& units) {
    std::vector<std::int64_t> ids;
    std::ranges::transform(units, std::back_inserter(ids), &EntityKey::Id);
    return ids;
}

}  // namespace Ordovan::Match
