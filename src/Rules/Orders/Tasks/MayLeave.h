#pragma once

// Whether a unit may leave its place though nobody has told it to.
//
//     if (MayLeave(tank, Urge::Fight, book, hooks)) ...

#include <functional>

#include "Rules/Orders/Tasks/OrderBook.h"
#include "Rules/Orders/Tasks/OrderHooks.h"

namespace Ordovan::Rules {

using namespace Match;

/// What it would leave for. The more it matters, the more can wait.
enum class Urge {
    /// A friend needs its help: only who has nothing else to do goes, now or later.
    Help,
    /// There is an enemy to go for. Whoever is sent somewhere to fight turns aside, too, and whoever has chosen another
    /// enemy.
    Fight,
    /// It is in harm's way. So are those who fight by themselves; whoever marches is soon elsewhere.
    Danger,
    /// The ground that it stands on kills it for certain: also who holds its place, waits for repairs, or looks after
    /// others.
    Poison,
};

/// Nobody goes who is steered or sits in a building, and hardly who holds its place. Whoever has settled down only
/// leaves in danger: it has to pack up first.
bool MayLeave(const EntityKey& unit, Urge urge, const OrderBook& book, const OrderHooks& hooks);

/// For a unit that is to leave and come back: `give` gives it its orders. Whoever has settled down packs up first, and
/// settles down again after all of them. Nothing happens to who can't move at all.
void LeaveForNow(const EntityKey& unit, OrderBook& book, const OrderHooks& hooks, const std::function<void()>& give);

}  // namespace Ordovan::Rules
