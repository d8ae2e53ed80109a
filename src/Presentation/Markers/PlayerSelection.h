#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "Core/Match/Entity.h"

namespace Ordovan::Presentation {

/// Who plays at this machine, and what they have selected.
struct PlayerSelection {
    std::int64_t Owner = 0;
    /// 0 without one.
    int Team = 0;
    std::vector<Core::EntityKey> Units{};
    std::optional<Core::EntityKey> Building{};
};

/// Asked each frame; none while nobody plays.
using SelectionSource = std::function<std::optional<PlayerSelection>()>;

}  // namespace Ordovan::Presentation
