#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "Match/Entities/Entity.h"

namespace Ordovan::Presentation {

/// Who plays at this machine, and what they have selected.
struct PlayerSelection {
    std::int64_t Owner = 0;
    /// 0 without one.
    int Team = 0;
    std::vector<Match::EntityKey> Units{};
    std::optional<Match::EntityKey> Building{};
};

/// Asked each frame; none while nobody plays.
using SelectionSource = std::function<std::optional<PlayerSelection>()>;

}  // namespace Ordovan::Presentation
