#pragma once

// Carries out what players tell their units. A command for many units skips those that can't obey and serves the rest.

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "Match/Ground/UnitGround.h"
#include "Rules/Combat/CombatRules.h"
#include "Rules/Commands/CommandHandler.h"
#include "Rules/Orders/Marching/Company.h"
#include "Rules/Orders/Tasks/OrderBook.h"
#include "Rules/Orders/Tasks/OrderHooks.h"

namespace Ordovan::Rules {

using namespace Match;

class OrderCommands final : public ICommandHandler {
public:
    OrderCommands(MatchAuthority& authority, const UnitGround& ground, const CombatRules& combat, OrderBook& book,
                  const OrderHooks& hooks)
        : authority_(authority), ground_(ground), combat_(combat), book_(book), hooks_(hooks) {}

    /// Refuses only what nobody of them could do.
    SafeRefusal Validate(const CommandExecution& execution) override;
    void Commit(const CommandExecution& execution) override;

    /// Sends one unit alone, such as a new one to its place at the rally point. It fights on its way if it can; an
    /// engineer takes over what stands at the rally point itself, and soldiers hold it.
    void SendTo(const EntityKey& unit, const WorldPosition& place,
                const std::optional<WorldPosition>& rallyPoint = std::nullopt);

private:
    /// A unit that obeys.
    struct Member {
        EntityState Unit;
        const UnitDefinition& Definition;
        Hull Body;
        /// The unit's own place in the group, and where its player is shown that it goes.
        WorldPosition Goal{};
        WorldPosition Shown{};
    };

    /// What they all do together.
    struct Mission {
        const CommandExecution& Command;
        /// Those of them who can fight.
        std::shared_ptr<Rules::Company> Company;
        /// Where they meet, if they are sent to a place.
        WorldPosition Meeting{};

        CommandKind Kind() const { return Command.Request.Kind; }
        bool IsAfterRest() const { return Match::IsAfterRest(Command.Request.Payload); }
        int Team() const { return Command.Actor->Team(); }
        /// What their player has clicked on.
        const WorldPosition& Place() const { return std::get<Payload::UnitsAt>(Command.Request.Payload).Position; }
    };

    std::optional<Member> TryMember(const EntityKey& unit) const;
    bool CanObey(const Member& member, const CommandExecution& execution) const;
    /// Whoever is to attack a structure shoots a bridge down, or goes for the building that was last seen there.
    bool IsForBridge(const CommandExecution& execution) const;
    bool FindsNoRoom(const Member& member, const CommandExecution& execution) const;
    std::vector<Member> MembersOf(std::span<const EntityKey> selection) const;
    /// Nobody marches around a river because of a click on its water, or on a bridge that is down: where the group
    /// meets instead.
    WorldPosition OnThisSide(const WorldPosition& place, const std::vector<Member>& group) const;
    /// Gives each its place around `center`; on the ground, only what hangs together with `groupGoal` will do.
    void Gather(std::vector<Member>& group, const WorldPosition& center, const WorldPosition& groupGoal) const;

    void Leave(std::span<const EntityKey> selection);
    /// They are sent to where their side has a building: whoever is there first helps, and waits for nobody.
    bool IsForDefence(const CommandExecution& execution) const;
    static std::shared_ptr<Company> FormCompany(const std::vector<Member>& group);
    /// Soldiers come out of their buildings, and trucks pack up, when they are to go somewhere.
    void GetReady(const CommandExecution& execution);
    void SetStance(const CommandExecution& execution);
    /// False when there is nothing for it to do at a structure.
    bool TrySendToStructure(const Member& member, const Mission& mission);
    /// `number` is the unit's own in the group.
    void Obey(const Member& member, const Mission& mission, std::ptrdiff_t number);
    void Stop(const Member& member, const Mission& mission);
    void Move(const Member& member, const Mission& mission);
    void AttackMove(const Member& member, const Mission& mission);
    /// It has chosen somebody to shoot at, and reaches them.
    bool IsInFight(const EntityKey& unit) const;
    /// Each to another side.
    void Scatter(const Member& member, std::ptrdiff_t number);
    /// Whoever can't fight stays behind those who do.
    void ComeBehind(const Member& member, const Mission& mission, Task::Escort escort);
    void Attack(const Member& member, const Mission& mission);
    /// A dog, for the soldiers around an enemy whom only the others can hurt.
    void ComeAlong(const Member& member, const Mission& mission, const WorldPosition& enemy);
    /// Where the unit is to go before it attacks, it gets with those who are to attack with it.
    void MarchTogether(const Member& member, const std::shared_ptr<Company>& company);
    /// Gives the unit an order, in place of what it was doing or after the rest, as the player has asked.
    void Send(const Member& member, const Mission& mission, UnitOrder order);

    MatchAuthority& authority_;
    const UnitGround& ground_;
    const CombatRules& combat_;
    OrderBook& book_;
    const OrderHooks& hooks_;
};

}  // namespace Ordovan::Rules
