#pragma once

// Some nukes leave a circle of poisoned ground. For a while it harms every enemy inside who doesn't fly.
//
//     zones.Add(owner, {300, 0, 200}, 64);
//     zones.Tick(0.5);

#include <vector>

#include "Match/Picture/Snapshots.h"
#include "Match/Picture/ViewLimits.h"
#include "Rules/Combat/CombatRules.h"
#include "Rules/State/MatchAuthority.h"

namespace Ordovan::Rules {

using namespace Match;

class ToxicZoneRules {
public:
    /// The most zones at a time: with one more, the oldest is gone.
    static constexpr std::size_t MaxZones = ViewLimits::ToxicZones;
    /// How long the ground stays poisoned.
    static constexpr double Seconds = 45;

    ToxicZoneRules(MatchAuthority& authority, CombatRules& combat);

    void Add(std::int64_t owner, const WorldPosition& center, double radius);
    void Tick(double dt);
    /// The oldest first.
    std::vector<ToxicZoneSnapshot> Snapshot() const;

private:
    struct Zone {
        /// The team of who has poisoned the ground: it is spared.
        int Team;
        ToxicZoneSnapshot Ground;
    };

    MatchAuthority& authority_;
    CombatRules& combat_;
    /// The oldest first.
    std::vector<Zone> zones_;
};

}  // namespace Ordovan::Rules
