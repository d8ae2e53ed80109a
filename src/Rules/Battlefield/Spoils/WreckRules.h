#pragma once

// Destroyed vehicles leave wrecks for a while. A wreck stops vehicles, covers the infantry behind it, and is worth
// something: see SalvageRules and ReclaimRules.
//
//     wrecks.OnUnitDestroyed(tank);
//     wrecks.Tick();

#include <map>
#include <vector>

#include "Match/Picture/Snapshots.h"
#include "Rules/Battlefield/Structures/BridgeRules.h"

namespace Ordovan::Rules {

using namespace Match;

struct Wreck {
    WreckSnapshot State;
    CellCoordinate Cell;
    /// The engineer who makes the wreck drive again; the default key when nobody does.
    EntityKey Engineer{};
    /// For each player, the seconds that their harvesters have spent beside the wreck without a break.
    std::map<std::int64_t, double> HarvestSeconds{};

    bool IsReclaimed() const { return Engineer.IsValid(); }
};

class WreckRules {
public:
    WreckRules(MatchAuthority& authority, OccupancyGrid& grid, const BridgeRules& bridges);

    void OnUnitDestroyed(const EntityState& unit);
    /// Clears old wrecks away.
    void Tick();

    /// The part of a hit's damage that gets past the wrecks in front of the victim.
    double CoverMultiplier(const EntityState& attacker, const EntityState& victim, WeaponType weapon) const;
    /// Whether somebody at this place could take a wreck apart.
    bool IsNearSalvage(const WorldPosition& place) const;
    /// All wrecks, the oldest first.
    std::vector<WreckSnapshot> Snapshot() const;

    // For those who work at wrecks

    /// All wrecks, the oldest first. Remove and OnUnitDestroyed change the list.
    std::vector<Wreck>& All() { return wrecks_; }
    bool IsInReach(const Wreck& wreck, const WorldPosition& place) const;
    /// Lets vehicles pass until the next tick.
    void Unblock(Wreck& wreck);
    void Remove(std::int64_t id);

private:
    /// Whether the wreck may stop vehicles: not on bridges, not where it would shut a narrow way, and not while a
    /// vehicle is there, which would be stuck.
    bool CanBlock(const Wreck& wreck) const;

    MatchAuthority& authority_;
    OccupancyGrid& grid_;
    const BridgeRules& bridges_;
    std::vector<Wreck> wrecks_;
    std::int64_t lastId_ = 0;
};

}  // namespace Ordovan::Rules
