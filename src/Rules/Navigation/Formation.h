#pragma once

#include <span>
#include <vector>

#include "Match/Entities/Entity.h"

namespace Ordovan::Rules {

using namespace Match;

/// Where one unit of a group order goes.
struct FormationSlot {
    EntityKey Key;
    WorldPosition Goal;

    bool operator==(const FormationSlot&) const = default;
};

/// Spreads up to 30 units of one match over a square block around `center`, in the order of their keys. Throws
/// ArgumentError when a unit is named twice or a slot would leave the world.
std::vector<FormationSlot> CreateFormation(std::span<const EntityKey> keys, const WorldPosition& center, double spacing,
                                           double headingRadians = 0);

}  // namespace Ordovan::Rules
