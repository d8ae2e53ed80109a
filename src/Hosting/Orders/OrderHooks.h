#pragma once

// Where other rules have a say in what units do. Each may be left empty. Set them when the match is built:
//
//     orders.Hooks.IsImmobile = [&](const EntityKey& unit) { return supply.IsImmobile(unit); };

#include <functional>

#include "Core/Match/Entity.h"

namespace Ordovan::Core {
class HarvesterRules;
}

namespace Ordovan::Hosting {

using namespace Core;

struct OrderHooks {
    /// Takes no orders and never fights by itself: somebody steers it, or it is a practice target.
    std::function<bool(const EntityKey& unit)> IsPassive;
    /// Can't move now; its orders end.
    std::function<bool(const EntityKey& unit)> IsImmobile;
    /// 1 to 8; anything else counts as 1.
    std::function<double(const EntityKey& unit)> SpeedMultiplier;
    /// Told when a player sends one of its harvesters somewhere.
    HarvesterRules* Harvesters = nullptr;
};

}  // namespace Ordovan::Hosting
