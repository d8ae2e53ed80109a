#pragma once

// Wrecks bring credits: engineers take one apart as soon as they are there, harvesters need a few seconds.
//
//     salvage.Tick(0.5);

#include <cstdint>
#include <vector>

#include "Base/Event.h"
#include "Rules/Battlefield/Spoils/ReclaimRules.h"

namespace Ordovan::Rules {

using namespace Match;

/// A wreck has been taken apart.
struct WreckRecycle {
    /// The unit that did it, and its owner.
    EntityKey Recycler;
    std::int64_t Owner = 0;
    double Credits = 0;

    bool operator==(const WreckRecycle&) const = default;
};

class SalvageRules {
public:
    /// Engineers who repair wrecks don't take them apart.
    SalvageRules(EconomyRules& economy, WreckRules& wrecks, const ReclaimRules& reclaiming);

    void Tick(double dt);
    Event<const WreckRecycle&> Recycled;

private:
    /// Those who could take wrecks apart, by id.
    struct Workers {
        std::vector<EntityState> Engineers;
        std::vector<EntityState> Harvesters;
    };

    Workers FindWorkers() const;
    /// Lets everybody beside the wreck work for `dt` seconds. Answers who is done with it, if anybody.
    const EntityState* Work(Wreck& wreck, const Workers& workers, double dt) const;
    /// Syndicate's harvesters are faster at it, and get more.
    bool IsScavenger(const EntityState& recycler) const;
    double RewardFor(const Wreck& wreck, const EntityState& recycler) const;

    MatchAuthority& authority_;
    EconomyRules& economy_;
    WreckRules& wrecks_;
    const ReclaimRules& reclaiming_;
};

}  // namespace Ordovan::Rules
