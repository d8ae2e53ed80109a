#pragma once

// Some nukes leave a circle of poisoned ground. For a while it harms every enemy inside who doesn't fly.
//
//     zones.Add(owner, {300, 0, 200}, 64);
//     zones.Tick(0.5);

#include <vector>

#include "Core/Combat/CombatRules.h"
#include "Core/Match/MatchBinding.h"

namespace Ordovan::Core {

class ToxicZoneRules {
public:
    /// One more, and the oldest is gone.
    static constexpr std::size_t MaxZones = 8;

    ToxicZoneRules(MatchAuthority& authority, CombatRules& combat);

    void Add(std::int64_t owner, const WorldPosition& center, double radius);
    void Tick(double dt);

private:
    struct Zone {
        /// It spares its own.
        int Team;
        WorldPosition Center;
        double Radius;
        /// On the match clock.
        double EndsAt;
    };

    MatchBinding match_;
    CombatRules& combat_;
    /// The oldest first.
    std::vector<Zone> zones_;
};

}  // namespace Ordovan::Core
