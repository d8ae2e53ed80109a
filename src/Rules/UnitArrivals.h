#pragma once

#include "Base/Event.h"
#include "Rules/Production/ProductionRules.h"

namespace Ordovan::Rules {

using namespace Match;

struct MatchRules;

/// Puts units to work that have just come into the match.
class UnitArrivals final : public IProductionSpawnSink {
public:
    explicit UnitArrivals(MatchRules& rules) : rules_(rules) {}

    /// Puts a new unit down, at `place` or beside it. None when the owner's faction has no such unit, when the match
    /// holds no more, or when there is no room.
    std::optional<EntityKey> TrySpawn(std::int64_t owner, Name type, const WorldPosition& place);
    /// Raised for each unit that leaves the building where it was produced.
    Event<const EntityKey&, const EntityKey&> Produced;
    void OnUnitSpawned(const EntityKey& unit, const EntityKey& producer, const WorldPosition& rally) override;

private:
    /// Where a new harvester works: at the rally point of the refinery that it comes from, or of the nearest that has
    /// one when it comes from a factory.
    std::optional<WorldPosition> FindWorkplace(const EntityKey& producer) const;

    MatchRules& rules_;
};

}  // namespace Ordovan::Rules
