#pragma once

// Destroyed vehicles leave wrecks for a while. A wreck stops vehicles, covers the infantry behind it, and is worth
// something: see SalvageRules and ReclaimRules.
//
//     wrecks.OnUnitDestroyed(tank);
//     wrecks.Tick();

#include <map>
#include <vector>

#include "Core/Battlefield/Snapshots.h"
#include "Core/Battlefield/Structures/BridgeRules.h"

namespace Ordovan::Core {

struct Wreck {
    WreckSnapshot State;
    CellCoordinate Cell;
    /// Who makes it drive again; the default key when nobody does.
    EntityKey Engineer{};
    /// For each player, the seconds that his harvesters have spent beside it without a break.
    std::map<std::int64_t, double> HarvestSeconds{};

    bool IsReclaimed() const { return Engineer.IsValid(); }
};

class WreckRules {
public:
    WreckRules(MatchAuthority& authority, OccupancyGrid& grid, const BridgeRules& bridges);

    void OnUnitDestroyed(const EntityState& unit);
    /// Clears old wrecks away.
    void Tick();

    /// Of what a hit takes.
    double CoverMultiplier(const EntityState& attacker, const EntityState& victim, WeaponType weapon) const;
    /// Somebody here could take a wreck apart.
    bool IsNearSalvage(const WorldPosition& place) const;
    /// Oldest first.
    std::vector<WreckSnapshot> Snapshot() const;

    // For those who work at wrecks

    /// Oldest first. Remove and OnUnitDestroyed change the list.
    std::vector<Wreck>& All() { return wrecks_; }
    bool IsInReach(const Wreck& wreck, const WorldPosition& place) const;
    /// Lets vehicles pass until the next tick.
    void Unblock(Wreck& wreck);
    void Remove(std::int64_t id);

private:
    /// Not on bridges, and not while a vehicle is there: it would be stuck.
    bool CanBlock(const Wreck& wreck) const;

    MatchBinding match_;
    OccupancyGrid& grid_;
    const BridgeRules& bridges_;
    std::vector<Wreck> wrecks_;
    std::int64_t lastId_ = 0;
};

}  // namespace Ordovan::Core
