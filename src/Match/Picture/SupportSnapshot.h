#pragma once

#include <cstdint>
#include <optional>

#include "Match/Entities/Entity.h"

namespace Ordovan::Match {

/// A unit or building that is being healed or repaired.
struct SupportSnapshot {
    EntityKey Recipient;
    /// Who owns the recipient, and the provider too.
    std::int64_t Owner = 0;
    /// The unit or building that does it; none for a repair that was paid for.
    std::optional<EntityKey> Provider{};
    /// Whether a medic heals the recipient; everything else is a repair.
    bool IsHealing = false;
    /// Seconds until the recipient is whole, at this pace.
    double RemainingSeconds = 0;

    bool IsRepairing() const { return !IsHealing; }
    bool operator==(const SupportSnapshot&) const = default;
};

}  // namespace Ordovan::Match
