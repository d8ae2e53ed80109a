#pragma once

// Where the enemy's base is taken to be: what is in sight, else where the enemy started. Who finds nobody there looks
// at one part of the map after the other; else, a player who has moved could never be beaten.

#include <optional>

#include "Rules/Computers/AiWorldView.h"

namespace Ordovan::Commanders {

using namespace Match;
using namespace Rules;

class EnemySearch {
public:
    /// `now` is the match clock.
    std::optional<WorldPosition> Tick(const AiWorldView& world, double now);

private:
    bool hasLeftStart_ = false;
    /// Where it is looked for now.
    int part_ = 0;
    /// Not every part can be reached.
    double nextPartAt_ = 0;
};

}  // namespace Ordovan::Commanders
