#pragma once

// Decides for each armed unit and each defence whom it fights: as ordered, as it finds enemies, or in answer to a shot.
// Whether and how a weapon fires is up to the combat rules.
//
//     combat.Tick(buildings.SnapshotBuildings());

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "Base/Event.h"
#include "Match/Ground/UnitGround.h"
#include "Rules/Combat/CombatRules.h"
#include "Rules/Construction/BuildingRules.h"
#include "Rules/Orders/Marching/Crowd.h"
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
    /// `shutOut` is that of UnitMovement.
    UnitCombat(MatchAuthority& authority, const UnitGround& ground, CombatRules& combat, Crowd& crowd, OrderBook& book,
               const OrderHooks& hooks, const Event<const EntityState&>& shutOut)
        : authority_(authority),
          ground_(ground),
          combat_(combat),
          crowd_(crowd),
          book_(book),
          hooks_(hooks),
          shutOut_(shutOut) {}

    /// Everybody is to have a turn twice a second.
    void Tick(const std::vector<BuildingSnapshot>& buildings, const FightShare& share = {});

    /// Whoever a unit has shot at turns on it, if free to. Towers get no answer.
    void Answer(const EntityKey& attacker, const CombatFireReceipt& shots);

    /// Whom a unit attacks, or a defence has just fired at.
    std::optional<EntityKey> GetTarget(const EntityKey& attacker) const;

private:
    /// An answer to a bomb that is still falling.
    struct PendingRetaliation {
        EntityKey Victim;
        EntityKey Attacker;
        double HitPointsAtFire = 0;
        /// When the bomb lands, in seconds of the match clock.
        double Deadline = 0;
    };

    /// These answer whether somebody was engaged.
    bool Fight(const Shooter& shooter, double now);
    bool LookForFight(const Shooter& shooter, double now);
    bool FollowAttack(const Shooter& shooter, double now);
    /// Whom a player has told the unit to attack. None while buildings bar the way there: it fights through them first.
    std::optional<EntityKey> FindSought(const Shooter& shooter, const UnitOrder& attackMove) const;
    /// Whom it shoots first when it has chosen a building or harvester. That stays the target: else whoever passes by
    /// would draw a whole army off.
    std::optional<EntityKey> FindIntruder(const Shooter& shooter, const EntityState& target) const;
    bool FollowBridgeAttack(const Shooter& shooter);
    bool Defend(const Shooter& building);

    /// The enemies within `radius`; of more than 256, the nearest. Nobody attacks neutral buildings without being told.
    std::vector<EntityKey> EnemiesNear(const Shooter& shooter, double radius) const;
    /// Those of them who can shoot back.
    std::vector<EntityKey> DangersNear(const Shooter& shooter, double radius) const;

    /// Where an enemy will be at the next look: dogs would never catch whoever runs away from them.
    WorldPosition NextPlaceOf(const EntityState& enemy) const;
    /// False when it can get no nearer.
    bool TrySendTo(UnitRecord& record, const EntityState& unit, const WorldPosition& place);
    /// Where it goes when the target is too near for its weapon.
    static std::optional<WorldPosition> RetreatFrom(const WorldPosition& target, const Shooter& shooter);

    void Retaliate(const EntityKey& victim, const EntityKey& attacker, double hitPointsBefore, double now);
    void ProcessPendingRetaliations(double now);

    MatchAuthority& authority_;
    const UnitGround& ground_;
    CombatRules& combat_;
    Crowd& crowd_;
    OrderBook& book_;
    const OrderHooks& hooks_;
    const Event<const EntityState&>& shutOut_;
    std::vector<PendingRetaliation> pendingRetaliations_;
    /// Whom each defence has fired at in its latest turn.
    std::map<EntityKey, EntityKey> defenseTargets_;
};

}  // namespace Ordovan::Rules
