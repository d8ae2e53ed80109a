#pragma once

// Turns what the player points at into orders for the selection, and gives them to the match.

#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

#include "Input/PlayerIntent.h"
#include "Input/Selector.h"

namespace Ordovan::Input {

/// The keys held while ordering.
struct OrderModifiers {
    bool AttackMove = false;
    bool Queue = false;
    bool Reverse = false;
    bool ForceFire = false;

    /// It depends on what is there what the order means.
    bool IsPlain() const { return !AttackMove && !Queue && !Reverse; }
};

class OrderDesk {
public:
    /// All must outlive it.
    OrderDesk(const PlayerBinding& player, SelectionState& selection, Selector& selector)
        : player_(player), selection_(selection), selector_(selector) {}

    /// Told where the selection was sent, to show it on the ground.
    std::function<void(const Match::WorldPosition&, bool attack)> GroundOrderIssued;

    /// False when the match refuses it at once. It tells the player why.
    bool Submit(Match::CommandKind kind, Match::CommandPayload payload);
    /// Tells the selection what it can do at the place, or to whoever is there.
    void OrderAt(const Engine::Vector2& pointer);
    /// The keys that are held now.
    OrderModifiers Held{};
    /// Held for the player until the next click that orders, in place of keys.
    OrderModifiers Next{};
    /// Then a left click orders too.
    bool IsNextSpecial() const { return Next.AttackMove || Next.Reverse || Next.Queue; }
    /// The selected units march there; the units of a selected producer will gather there. False when nobody does.
    bool SendTo(const Match::WorldPosition& place);
    /// Stop, Scatter, Unload and Ability, for the selected units.
    bool Carry(PlayerIntent intent);
    /// Those of the selected units that have it.
    bool UseSpecialAbility(Name ability);

private:
    /// What counts for the order that is given now.
    OrderModifiers TakeModifiers();
    std::vector<std::int64_t> SelectedIds() const;
    std::vector<Match::EntityKey> SelectedWhere(const Selector::Filter& test) const;
    /// False when nobody who is selected has to do with it: then it only stands where they are sent.
    bool TryOrderTransport(const VisibleEntity& transport);
    void OrderToGround(const Match::WorldPosition& point, const OrderModifiers& modifiers);
    void March(const Match::WorldPosition& point, const OrderModifiers& modifiers);
    bool GatherAt(const Match::WorldPosition& point);
    void SubmitToGround(Match::CommandKind kind, const Match::WorldPosition& point, bool attack);
    /// Out of transports and buildings.
    bool UnloadSelected();

    const PlayerBinding& player_;
    SelectionState& selection_;
    Selector& selector_;
};

}  // namespace Ordovan::Input
