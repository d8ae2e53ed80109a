#pragma once

#include "Base/Event.h"
#include "Core/Economy/ProductionRules.h"

namespace Ordovan::Hosting {

struct MatchRules;

/// Puts units to work that have just come into the match.
class UnitArrivals final : public Core::IProductionSpawnSink {
public:
    explicit UnitArrivals(MatchRules& rules) : rules_(rules) {}

    /// Puts a new unit down, at `place` or beside it. None when the owner's faction has no such unit, when the match
    /// holds no more, or when there is no room.
    std::optional<Core::EntityKey> TrySpawn(std::int64_t owner, Name type, const Core::WorldPosition& place);
    /// Raised for each unit that leaves the building where it was produced.
    Event<const Core::EntityKey&, const Core::EntityKey&> Produced;
    void OnUnitSpawned(const Core::EntityKey& unit, const Core::EntityKey& producer,
                       const Core::WorldPosition& rally) override;

private:
    MatchRules& rules_;
};

}  // namespace Ordovan::Hosting
