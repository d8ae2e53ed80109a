#pragma once

// Wrecks bring credits: a harvester beside one takes it apart in a few seconds.
//
//     salvage.Tick(0.5);

#include <cstdint>
#include <vector>

#include "Base/Event.h"
#include "Rules/Battlefield/Spoils/WreckRules.h"
#include "Rules/Economy/EconomyRules.h"

namespace Ordovan::Rules {

using namespace Match;

/// A wreck has been taken apart.
struct WreckRecycle {
    /// Whose unit did it.
    std::int64_t Owner = 0;
    double Credits = 0;

    bool operator==(const WreckRecycle&) const = default;
};

class SalvageRules {
public:
    SalvageRules(EconomyRules& economy, WreckRules& wrecks);

    void Tick(double dt);
    Event<const WreckRecycle&> Recycled;

private:
    /// By id.
    std::vector<EntityState> FindHarvesters() const;
    /// Lets everybody beside the wreck work for `dt` seconds. Answers who is done with it, if anybody.
    const EntityState* Work(Wreck& wreck, const std::vector<EntityState>& harvesters, double dt) const;
    /// Syndicate's harvesters are faster at it, and get more.
    bool IsScavenger(const EntityState& recycler) const;
    double RewardFor(const Wreck& wreck, const EntityState& recycler) const;

    MatchAuthority& authority_;
    EconomyRules& economy_;
    WreckRules& wrecks_;
};

}  // namespace Ordovan::Rules
