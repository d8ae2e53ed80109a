#pragma once

#include "Core/Match/Entity.h"
#include "Core/Match/Roster.h"

namespace Ordovan::Core {

class BuildingRules;

/// Sets a mine off when an enemy on the ground stands near enough.
class IMineTrigger {
public:
    virtual ~IMineTrigger() = default;
    virtual bool TryTriggerMineHost(const MatchStamp& expected, BuildingRules& buildings, const EntityKey& mine) = 0;
};

}  // namespace Ordovan::Core
