#pragma once

// How soldiers and their carriers find each other. Whoever is to board walks there while the carrier waits. Where a
// carrier meets enemies, its soldiers get out, fight beside it, and ride on when nobody is left.

#include <functional>
#include <map>
#include <optional>
#include <span>
#include <vector>

#include "Match/Ground/UnitGround.h"
#include "Rules/Combat/CombatRules.h"
#include "Rules/Orders/Tasks/OrderBook.h"
#include "Rules/Transport/TransportRules.h"

namespace Ordovan::Rules {

using namespace Match;

class CarrierOrders {
public:
    CarrierOrders(const MatchState& state, const UnitGround& ground, OrderBook& book, CombatRules& combat,
                  TransportRules& transports)
        : state_(state), ground_(ground), book_(book), combat_(combat), transports_(transports) {}

    /// The transport that the unit is in.
    std::optional<EntityKey> CarrierOf(const EntityKey& unit) const { return transports_.CarrierOf(unit); }

    std::span<const EntityState> PassengersOf(const EntityKey& carrier) const {
        return transports_.PassengersOf(carrier);
    }

    /// Who is aboard, or about to get in.
    std::vector<EntityState> CrewOf(const EntityState& carrier) const;

    // Getting in

    /// The order to get in, or into another carrier beside it if others take all seats; none for who can't.
    std::optional<UnitOrder> TryBoard(const EntityKey& carrier, const EntityState& unit) const;
    /// Lets a unit get in that is near enough.
    void Follow(const Task::Board& order, UnitRecord& record, const EntityState& unit);
    /// The carrier stops for these units, unless it is just coming nearer.
    void Halt(const EntityKey& carrier, std::span<const EntityKey> units);
    /// Somebody is about to get in, or fights beside the carrier until then.
    bool IsAwaited(const EntityKey& carrier) const;
    /// Its player sends the carrier elsewhere: everybody gets in, and it leaves at once if it was told so before.
    void Leave(const EntityKey& carrier);
    /// Nobody gets in any more.
    void CallOff(const EntityKey& carrier);

    // Getting out

    using Leaves = std::function<bool(const EntityState& passenger)>;
    /// Puts these passengers down, and answers who got out. It takes them a moment until they can fire.
    std::vector<EntityKey> LetOut(
        const EntityKey& carrier, const Leaves& leaves = [](const EntityState&) { return true; });

    // Errands

    /// What a unit can do at some place; none when there is nothing for it.
    using OrderFor = std::function<std::optional<UnitOrder>(const EntityState& unit)>;
    /// The order to bring the passengers to what they can do there, and let them out for it.
    std::optional<UnitOrder> TryBring(const EntityState& carrier, const OrderFor& orderFor);

    // Fights

    /// The carrier has met somebody. Its soldiers get out, unless it is only to pass, or has met a harvester that
    /// nobody has told it to attack.
    void SendIntoFight(const EntityState& carrier, const EntityState& enemy);
    /// Whom the carrier fires at, or one of its soldiers outside fights. He may just have fallen.
    std::optional<EntityKey> FightOf(const EntityKey& carrier) const;

private:
    /// For those who get out where the carrier is now.
    std::map<EntityKey, UnitOrder> ErrandsOf(const EntityState& carrier, const OrderFor& orderFor) const;
    /// One engineer is enough: the others stay aboard, and aren't left behind when the carrier drives on.
    void KeepEngineers(const EntityKey& carrier, std::map<EntityKey, UnitOrder>& errands) const;
    /// Also when all have got in who are on their way.
    bool HasSeatFor(const EntityState& unit, const EntityState& carrier) const;
    /// The nearest beside this carrier that has a seat.
    std::optional<EntityState> FindOther(const EntityState& unit, const EntityState& carrier) const;
    /// Who gets in now, or after a fight.
    std::vector<EntityKey> ThoseWhoBoard(const EntityKey& carrier) const;
    /// Whoever fights or scatters before getting in stops that.
    void TurnBack(const EntityKey& unit);
    UnitOrder WayTo(const EntityState& carrier) const;

    const MatchState& state_;
    const UnitGround& ground_;
    OrderBook& book_;
    CombatRules& combat_;
    TransportRules& transports_;
};

}  // namespace Ordovan::Rules
