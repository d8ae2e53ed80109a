#pragma once

// Tells each unit of a group its own part of their mission.
//
//     briefing.Tell(member, mission, number);

#include <cstddef>

#include "Rules/Combat/CombatRules.h"
#include "Rules/Orders/Mission.h"
#include "Rules/Orders/Tasks/OrderBook.h"
#include "Rules/Orders/Tasks/OrderHooks.h"

namespace Ordovan::Rules {

using namespace Match;

class Briefing {
public:
    Briefing(const MatchState& state, const UnitGround& ground, const CombatRules& combat, OrderBook& book,
             const OrderHooks& hooks)
        : state_(state), ground_(ground), combat_(combat), book_(book), hooks_(hooks) {}

    /// False when there is nothing for it to do at a structure.
    bool TrySendToStructure(const Member& member, const Mission& mission);
    /// `number` is the unit's own in the group.
    void Tell(const Member& member, const Mission& mission, std::ptrdiff_t number);
    /// Where the unit is to go before it attacks, it gets with those who are to attack with it.
    void MarchTogether(const Member& member, const std::shared_ptr<Company>& company);

private:
    /// For whoever can't ride.
    void ComeToCarrier(const Member& member, const Mission& mission);
    void Stop(const Member& member, const Mission& mission);
    void Move(const Member& member, const Mission& mission);
    /// Whom a medic or repair vehicle is sent to; none for who is only to be there.
    std::optional<EntityKey> FindPatient(const Member& member, const Mission& mission) const;
    void AttackMove(const Member& member, const Mission& mission);
    /// It has chosen somebody to shoot at, and reaches them.
    bool IsInFight(const EntityKey& unit) const;
    /// Each to another side.
    void Scatter(const Member& member, std::ptrdiff_t number);
    /// Whoever can't fight stays behind those who do.
    void ComeBehind(const Member& member, const Mission& mission, Task::Escort escort,
                    const std::optional<WorldPosition>& buildingAt = std::nullopt);
    void Attack(const Member& member, const Mission& mission);
    /// A dog, for the soldiers around an enemy whom only the others can hurt.
    void ComeAlong(const Member& member, const Mission& mission, const WorldPosition& enemy);
    /// Gives the unit an order, in place of what it was doing or after the rest, as the player has asked.
    void Send(const Member& member, const Mission& mission, UnitOrder order);

    const MatchState& state_;
    const UnitGround& ground_;
    const CombatRules& combat_;
    OrderBook& book_;
    const OrderHooks& hooks_;
};

}  // namespace Ordovan::Rules
