#pragma once

// Some nukes leave a circle of poisoned ground. For a while it harms every enemy inside who doesn't fly. Whoever has
// nothing to do there drives or walks out until it is clean, and ways lead around it.
//
//     zones.IsFree = [&](const EntityKey& unit) { return MayLeave(unit, Urge::Poison, book, hooks); };
//     zones.Send = [&](const EntityKey& unit, const WorldPosition& place) { ... };
//     zones.Add(owner, {300, 0, 200}, 64);
//     zones.Tick(0.5);

#include <functional>
#include <optional>
#include <vector>

#include "Match/Ground/OccupancyGrid.h"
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

    ToxicZoneRules(MatchAuthority& authority, OccupancyGrid& grid, CombatRules& combat);

    /// Whether the unit may leave its place by itself.
    std::function<bool(const EntityKey& unit)> IsFree = [](const EntityKey&) { return false; };
    std::function<void(const EntityKey& unit, const WorldPosition& place)> Send;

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

    /// A unit that has nothing to do where it stood.
    struct Refugee {
        EntityKey Unit;
        WorldPosition Home;
        WorldPosition Shelter;
    };

    /// Who goes somewhere, learns of the poison from the ground.
    void Spread();
    /// The one that harms this team there, of several the oldest; null where none is within `distance`.
    const Zone* Find(const WorldPosition& place, int team, double distance = 0) const;
    void Flee(const EntityState& unit, const WorldPosition& shelter);
    /// Those whose places are clean again go home, unless they have been sent elsewhere.
    void BringBack();
    /// The nearest clean ground that the unit gets to through the poison.
    std::optional<WorldPosition> FindWayOut(const EntityState& unit, int team) const;

    MatchAuthority& authority_;
    OccupancyGrid& grid_;
    CombatRules& combat_;
    /// The oldest first.
    std::vector<Zone> zones_;
    std::vector<Refugee> refugees_;
};

}  // namespace Ordovan::Rules
