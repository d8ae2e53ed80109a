#pragma once

// Engineers make wrecks drive again. Each works at his wreck for a few seconds, is used up, and leaves a battered
// vehicle behind.
//
//     ReclaimRules reclaiming(economy, wrecks);
//     reclaiming.TrySpawn = ...;
//     reclaiming.Tick(structureOrders.Reclaimers(), 0.5);

#include <functional>
#include <optional>
#include <vector>

#include "Base/Event.h"
#include "Match/Commands/Commands.h"
#include "Rules/Battlefield/Spoils/WreckRules.h"
#include "Rules/Economy/EconomyRules.h"

namespace Ordovan::Rules {

using namespace Match;

/// An engineer who is told to make this wreck drive again.
struct Reclaimer {
    EntityKey Engineer;
    std::int64_t Wreck = 0;
};

/// An engineer has ended its work.
struct WreckReclaim {
    /// The engineer, who has left the match if the work succeeded.
    EntityKey Engineer;
    std::int64_t Owner = 0;
    /// Why there is no new vehicle; None when there is one.
    SafeRefusal Reason = SafeRefusal::None;
    EntityKey Vehicle{};

    bool operator==(const WreckReclaim&) const = default;
};

class ReclaimRules {
public:
    ReclaimRules(EconomyRules& economy, WreckRules& wrecks)
        : authority_(economy.Authority()), economy_(economy), wrecks_(wrecks) {}

    /// Puts a new unit into the match; none when that isn't possible. Nothing succeeds without it.
    std::function<std::optional<EntityKey>(std::int64_t owner, Name type, const WorldPosition& place)> TrySpawn;

    /// Lets one work at each wreck, of those who are beside it. Whoever goes away or stops has to begin anew.
    void Tick(const std::vector<Reclaimer>& reclaimers, double dt);
    Event<const WreckReclaim&> Ended;

private:
    /// The engineer who has begun, or else the first; the default key when nobody is there.
    EntityKey FindWorker(const Wreck& wreck, const std::vector<Reclaimer>& reclaimers) const;
    WreckReclaim Finish(Wreck& wreck, const EntityState& engineer);

    MatchAuthority& authority_;
    EconomyRules& economy_;
    WreckRules& wrecks_;
};

}  // namespace Ordovan::Rules
