#pragma once

// What combat remembers of each who fought: when its weapon is ready again, and its kills.

#include <array>
#include <vector>

#include "Base/Enums.h"
#include "Match/Entities/Entity.h"

namespace Ordovan::Rules {

using namespace Match;

/// When the next shot is due. Time spent engaged counts in full, so that a fast weapon loses no shot between two
/// visits.
class WeaponClock {
public:
    /// Comes up to `now` and takes the shots that are due, up to `most`; what is still owed then is forgotten.
    int TakeShots(double now, double interval, int most);
    /// Comes up to `now` without a target. What was owed is forgotten.
    void Idle(double now);

private:
    double last_ = 0;
    /// Below 0 when shots are owed.
    double remaining_ = 0;
    bool isEngaged_ = false;
};

struct Fighter {
    WeaponClock Clock;
    int Kills = 0;

    int Rank() const { return Kills >= 5 ? 2 : Kills >= 2 ? 1 : 0; }
};

class Fighters {
public:
    /// Null only for who never fought.
    const Fighter* Find(const EntityKey& key) const;
    Fighter& Of(const EntityKey& key);

private:
    /// For each kind, by id: no id is given twice, and everybody's rank is asked for in every picture.
    std::array<std::vector<Fighter>, CountOf<EntityKind>> fighters_;
};

}  // namespace Ordovan::Rules
