#pragma once

#include <vector>

#include "Rules/State/MatchAuthority.h"
#include "Rules/Support/SupplyTruck.h"

namespace Ordovan::Rules {

using namespace Match;

/// What trucks with supplies do for the units of their team on the ground around them.
class SupplyAura {
public:
    /// A unit that fires faster, and the truck that pays for it.
    struct Buff {
        EntityKey Unit;
        EntityKey Truck;
        double FireRate = 1;
    };

    explicit SupplyAura(MatchAuthority& authority) : authority_(authority) {}

    /// Finds out who is near a truck now, and repairs those near a deployed one for `dt` seconds.
    void Update(const SupplyTrucks& trucks, double dt);
    /// Null for a unit that no truck helps.
    const Buff* Find(const EntityKey& unit) const;

private:
    struct Provider {
        EntityKey Key;
        WorldPosition Position;
        int Team = 0;
        const SupplyTruck* Truck = nullptr;
    };

    std::vector<Provider> FindProviders(const SupplyTrucks& trucks) const;

    MatchAuthority& authority_;
    /// Everybody whom a truck helps, by unit.
    std::vector<Buff> buffs_;
};

}  // namespace Ordovan::Rules
