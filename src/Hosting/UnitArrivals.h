#pragma once

#include "Core/Economy/ProductionRules.h"

namespace Ordovan::Hosting {

using namespace Core;

struct MatchRules;

/// Puts units to work that have just come into the match.
class UnitArrivals final : public IProductionSpawnSink {
public:
    explicit UnitArrivals(MatchRules& rules) : rules_(rules) {}

    void OnUnitSpawned(const EntityKey& unit, const EntityKey& producer, const WorldPosition& rally) override;

private:
    MatchRules& rules_;
};

}  // namespace Ordovan::Hosting
