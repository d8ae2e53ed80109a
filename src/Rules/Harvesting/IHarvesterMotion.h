#pragma once

#include <optional>

#include "Match/Entities/Entity.h"

namespace Ordovan::Rules {

using namespace Match;

/// How harvesters get around: the unit orders move them.
class IHarvesterMotion {
public:
    virtual ~IHarvesterMotion() = default;
    /// Whether the unit is on its way somewhere. False once it has arrived, given up or been stopped.
    virtual bool HasMoveTarget(const EntityKey& unit) const = 0;
    virtual void RequestMove(const EntityKey& unit, const WorldPosition& target) = 0;
    virtual void Stop(const EntityKey& unit) = 0;
    /// Where the unit is to go once it has done its work here; none when that is nowhere else.
    virtual std::optional<WorldPosition> NextPlace(const EntityKey& unit) const = 0;
    /// Sends it there, and answers where that is.
    virtual WorldPosition GoOn(const EntityKey& unit) = 0;
    /// For how many seconds the unit has tried to move and made no progress.
    virtual double StuckSeconds(const EntityKey& unit) const = 0;
    /// Whether there is a way between the two places. None when nobody knows, which counts as yes.
    virtual std::optional<bool> IsReachable(const WorldPosition& from, const WorldPosition& to) const = 0;
};

}  // namespace Ordovan::Rules
