#pragma once

// Which unit each player steers in first person: one at a time, and nobody else's.
//
//     if (possession.TryBeginPossession(owner, unit, false, now) == PossessionRefusal::None) ...
//     possession.TryEndPossession(owner, now);

#include <cstdint>
#include <map>
#include <optional>

#include "Match/Entities/Entity.h"
#include "Match/Steering/PossessionRefusal.h"

namespace Ordovan::Rules {

using namespace Match;

class PossessionRules {
public:
    /// Seconds after which a player who has left a unit may take the next.
    static constexpr double MinReentryInterval = 0.5;

    bool IsPossessed(const EntityKey& unit) const;
    std::optional<EntityKey> TryGetPossessed(std::int64_t owner) const;

    PossessionRefusal TryBeginPossession(std::int64_t owner, const EntityState& unit, bool isGarrisoned, double now);
    /// The unit that is free again; none when there was none.
    std::optional<EntityKey> TryEndPossession(std::int64_t owner, double now);

private:
    struct Player {
        std::optional<EntityKey> Unit;
        std::optional<double> LeftAt;
    };

    std::map<std::int64_t, Player> players_;
};

}  // namespace Ordovan::Rules
