#pragma once

// Engineers make wrecks drive again. Their player tells them to with the unit ability "Reclaim"; from then on, each
// works at the nearest wreck that it comes to, is used up, and leaves a battered vehicle behind.
//
//     ReclaimRules reclaiming(economy, wrecks);
//     reclaiming.TrySpawn = ...;
//     reclaiming.Tick(0.5);

#include <functional>
#include <optional>
#include <set>
#include <vector>

#include "Base/Event.h"
#include "Rules/Battlefield/Spoils/WreckRules.h"
#include "Rules/Commands/CommandHandler.h"
#include "Rules/Economy/EconomyRules.h"

namespace Ordovan::Rules {

using namespace Match;

/// An engineer has ended its work.
struct WreckReclaim {
    /// The engineer, who has left the match if the work succeeded.
    EntityKey Engineer;
    std::int64_t Owner = 0;
    /// Why there is no new vehicle; None when there is one.
    SafeRefusal Reason = SafeRefusal::None;

    bool operator==(const WreckReclaim&) const = default;
};

class ReclaimRules final : public ICommandHandler {
public:
    ReclaimRules(EconomyRules& economy, WreckRules& wrecks);

    /// Puts a new unit into the match; none when that isn't possible. Nothing succeeds without it.
    std::function<std::optional<EntityKey>(std::int64_t owner, Name type, const WorldPosition& place)> TrySpawn;

    SafeRefusal Validate(const CommandExecution& execution) override;
    /// All selected engineers begin, or stop if all of them had begun.
    void Commit(const CommandExecution& execution) override;

    void Tick(double dt);
    Event<const WreckReclaim&> Ended;

    /// Whether the engineer was told to reclaim wrecks.
    bool IsArmed(const EntityKey& engineer) const { return armed_.contains(engineer); }
    /// All engineers who were told to reclaim wrecks, by id.
    std::vector<EntityKey> Armed() const { return {armed_.begin(), armed_.end()}; }

private:
    std::vector<EntityKey> EngineersOf(const CommandExecution& execution) const;
    void LetGoOfWrecks();
    /// The wreck that the engineer has begun, or else the nearest that nobody works at.
    Wreck* FindWork(const EntityState& engineer);
    SafeRefusal Finish(Wreck& wreck, const EntityState& engineer);

    MatchAuthority& authority_;
    EconomyRules& economy_;
    WreckRules& wrecks_;
    std::set<EntityKey> armed_;
};

}  // namespace Ordovan::Rules
