#pragma once

// The players of a match who steer a unit in first person, each with the driver that carries out what they do.
//
//     if (drivers.Begin(owner, unit) == PossessionRefusal::None) ...
//     drivers.Find(owner)->Submit(input);
//     drivers.Step(dt);            // every frame, before all else that moves
//     drivers.End(owner);

#include <map>
#include <memory>

#include "Rules/Possession/PossessionDriver.h"
#include "Rules/Possession/PossessionRules.h"

namespace Ordovan::Rules {

using namespace Match;

class PossessionDrivers {
public:
    PossessionDrivers(SteeringRules rules, PossessionRules& possession)
        : rules_(std::move(rules)), possession_(possession) {}
    PossessionDrivers(const PossessionDrivers&) = delete;
    PossessionDrivers& operator=(const PossessionDrivers&) = delete;

    /// From now on, the unit heeds its player alone. Answers why not, or None.
    PossessionRefusal Begin(std::int64_t owner, const EntityKey& unit);
    /// The unit that takes orders again; none when there was none.
    std::optional<EntityKey> End(std::int64_t owner);
    void Step(double dt);

    /// Null for a player who steers no unit.
    PossessionDriver* Find(std::int64_t owner) const;
    /// Null for a unit that nobody steers.
    const PossessionDriver* DriverOf(const EntityKey& unit) const;

private:
    /// Units die, board and change hands.
    void DismissLost();

    SteeringRules rules_;
    PossessionRules& possession_;
    std::map<std::int64_t, std::unique_ptr<PossessionDriver>> drivers_;
};

}  // namespace Ordovan::Rules
