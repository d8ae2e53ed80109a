#pragma once

// What the rules of base and economy ask of the transport and combat rules, and no more.

#include <cstdint>

#include "Core/Match/Entity.h"
#include "Core/Match/Roster.h"

namespace Ordovan::Core {

class BuildingRules;
class MatchAuthority;

/// Counts who rides along: passengers count against the limits of units.
class IPassengerCounter {
public:
    virtual ~IPassengerCounter() = default;
    virtual const MatchAuthority& Authority() const = 0;
    virtual const MatchStamp& Stamp() const = 0;
    virtual int PassengerCount(std::int64_t owner) const = 0;
};

/// Sets a mine off when an enemy on the ground stands near enough.
class IMineTrigger {
public:
    virtual ~IMineTrigger() = default;
    virtual bool TryTriggerMineHost(const MatchStamp& expected, BuildingRules& buildings, const EntityKey& mine) = 0;
};

}  // namespace Ordovan::Core
