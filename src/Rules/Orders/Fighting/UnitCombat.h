#pragma once

// Has every armed unit and every defence fight: as ordered, as it finds enemies, or in answer to a shot. Whether and
// how a weapon fires is up to the combat rules.
//
//     combat.Tick(buildings.SnapshotBuildings());

#include <cstdint>
#include <optional>
#include <vector>

#include "Match/Ground/UnitGround.h"
#include "Rules/Combat/CombatRules.h"
#include "Rules/Construction/BuildingRules.h"
#include "Rules/Harvesting/FireAlarm.h"
#include "Rules/Orders/Fighting/Approach.h"
#include "Rules/Orders/Fighting/Gunfire.h"
#include "Rules/Orders/Fighting/Withdrawal.h"
#include "Rules/Orders/Tasks/OrderBook.h"
#include "Rules/Orders/Tasks/OrderHooks.h"

namespace Ordovan::Rules {

using namespace Match;

/// A part of all fighters, so that large battles spread over many steps.
struct FightShare {
    std::uint32_t Part = 0;
    std::uint32_t Parts = 1;

    /// Every army is spread evenly, also where each of its units is the fourth or fifth that somebody trains: multiples
    /// of the golden ratio never bunch.
    bool Has(const EntityKey& fighter, int team) const {
        constexpr std::uint32_t golden = 0x9E3779B9u;
        // Of two equal armies, neither is to have most of the first shots: the same unit of the next player, who has
        // the next id, comes half a round later.
        const std::uint32_t later = team % 2 == 0 ? 0x80000000u - golden : 0;
        const std::uint32_t place = static_cast<std::uint32_t>(fighter.Id) * golden + later;
        return std::uint64_t{place} * Parts >> 32 == Part;
    }
};

class UnitCombat {
public:
    UnitCombat(const MatchState& state, const UnitGround& ground, CombatRules& combat, Crowd& crowd, OrderBook& book,
               const OrderHooks& hooks)
        : state_(state), ground_(ground), combat_(combat), crowd_(crowd), book_(book), hooks_(hooks) {}

    /// Everybody is to have a turn twice a second.
    void Tick(const std::vector<BuildingSnapshot>& buildings, const FightShare& share = {});

    /// Whom a unit attacks, or a defence has just fired at.
    std::optional<EntityKey> GetTarget(const EntityKey& attacker) const;
    /// Sends comrades, if they are strong enough, to drive off whoever could shoot at a harvester at that place.
    /// Answers how bad it is there now; none when its side doesn't see the place.
    std::optional<Threat> Secure(EntityState harvester, const WorldPosition& place);
    /// An engineer of that team is about to take the building: none of them shoots at it by himself.
    void Spare(const EntityKey& building, int team) { lookout_.NoteTakeover(building, team); }
    /// Where unarmed units are out of harm's way.
    const Rules::Withdrawal& Withdrawal() const { return withdrawal_; }

private:
    void TakeTurn(const EntityState& unit);
    /// Comrades come as if those enemies were shooting at the harvester.
    void CallHelp(const EntityState& harvester, const std::vector<Shooter>& enemies);
    /// Nobody turns his back on comrades who are still fighting, though they may not need him.
    void StayWithFighters(const Shooter& shooter);

    // Whom a unit fights. Most of these answer whether somebody was engaged.

    bool Fight(const Shooter& shooter);
    bool LookForFight(const Shooter& shooter);
    /// The building that it was sent to attack may be in sight by now.
    void GoForHiddenGoal(const Shooter& shooter);
    /// A soldier who has got out of a carrier to fight helps it, and gets back in when nobody is left.
    bool FightBeside(const EntityKey& carrier, const Shooter& soldier);
    /// Whoever was sent into a base and has nobody to fight goes for what is left of it.
    void GoOnThroughBase(const Shooter& shooter);

    // How it carries that out.

    bool FollowAttack(const Shooter& shooter);
    /// Whoever chose his target himself looks for a better one each time.
    std::optional<EntityState> Reconsider(Task::Attack& attack, const Shooter& shooter,
                                          std::optional<EntityState> target);
    bool ShootAt(UnitRecord& record, const Shooter& shooter, const EntityState& target);
    /// Tells those who were sent along when the building stands where the unit was sent.
    void NoteBase(const UnitRecord& record, const EntityState& building) const;
    /// The target is out of reach.
    bool GoAfter(UnitRecord& record, const Shooter& shooter, const EntityState& target);
    /// Turns on the building that shuts off where the unit is sent, once that is in range.
    bool BreakThrough(const Shooter& shooter);
    /// Whoever is sent to attack somebody defends itself on its way there, and doesn't stop for it.
    bool FireInPassing(const UnitRecord& record, const Shooter& shooter);
    bool FireAhead(const Shooter& shooter, const GroundVector& way);
    /// The others have shot its target before it got there: it still comes if somebody fights them.
    bool TryJoinOthers(const UnitRecord& record, const Shooter& shooter);
    void EndAttack(const EntityKey& unit);
    bool FollowBridgeAttack(const Shooter& shooter);

    const MatchState& state_;
    const UnitGround& ground_;
    CombatRules& combat_;
    Crowd& crowd_;
    OrderBook& book_;
    const OrderHooks& hooks_;
    Assaults assaults_{state_, crowd_};
    Pursuits pursuits_{state_, combat_, crowd_, assaults_, book_, hooks_};
    Lookout lookout_{state_, ground_, combat_, crowd_, pursuits_, book_, hooks_};
    Retaliation retaliation_{state_, combat_, lookout_, book_, hooks_};
    Approach approach_{state_, ground_, book_};
    Gunfire gunfire_{state_, combat_, assaults_, lookout_, retaliation_, book_};
    Rules::Withdrawal withdrawal_{state_, ground_, combat_, crowd_, assaults_, book_, hooks_};
};

}  // namespace Ordovan::Rules
