#pragma once

// The bridges of one match. Explosions wear them down. One that falls takes along whoever stands on it, and nobody gets
// across until an engineer has rebuilt it.
//
//     BridgeRules bridges(authority, grid, combat);
//     bridges.OnImpact(place, WeaponType::Cannon, splash, damage);
//     bridges.Tick();    // twice a second
//
//     if (Bridge* bridge = bridges.Find(place, 4)) bridge->TakeHit(90);

#include <vector>

#include "Rules/Battlefield/Structures/Bridge.h"
#include "Rules/Combat/CombatRules.h"
#include "Rules/State/MatchAuthority.h"

namespace Ordovan::Rules {

using namespace Match;

class BridgeRules {
public:
    BridgeRules(MatchAuthority& authority, OccupancyGrid& grid, CombatRules& combat);

    /// The one whose deck is at most `tolerance` away, of several the one with the nearest middle. Good for the whole
    /// match.
    Bridge* Find(const WorldPosition& place, double tolerance);
    bool IsOnDeck(const WorldPosition& place) const;

    /// Something exploded.
    void OnImpact(const WorldPosition& center, WeaponType weapon, double splash, double rawDamage);
    void Tick();

    /// Whether the unit could rebuild the bridge: a living engineer, of whatever side, and a bridge that is down.
    bool CanRepair(const EntityState& unit, const Bridge& bridge) const;
    /// Rebuilds the bridge and uses the engineer up. False when the engineer can't, or is too far away.
    bool TryRepair(const EntityKey& engineer, Bridge& bridge);

    std::vector<BridgeSnapshot> Snapshot() const;

private:
    void DropThoseOn(const Bridge& bridge);

    MatchAuthority& authority_;
    CombatRules& combat_;
    /// All bridges of the map. The list never changes its size.
    std::vector<Bridge> bridges_;
};

}  // namespace Ordovan::Rules
