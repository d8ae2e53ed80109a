#pragma once

// Which enemies units go for though nobody has told them to, how many go, and how far.
//
//     for (const EntityKey& enemy : pursuits.FindAssailants(tank)) ...
//     if (pursuits.GivesUp(record, tank)) ...

#include <optional>
#include <vector>

#include "Rules/Combat/CombatRules.h"
#include "Rules/Orders/Fighting/Assaults.h"
#include "Rules/Orders/Tasks/OrderBook.h"
#include "Rules/Orders/Tasks/OrderHooks.h"

namespace Ordovan::Rules {

using namespace Match;

class Pursuits {
public:
    /// Idle units go for enemies this much beyond their range.
    static constexpr double AcquisitionFactor = 1.5;

    Pursuits(const MatchState& state, const CombatRules& combat, const Crowd& crowd, const Assaults& assaults,
             const OrderBook& book, const OrderHooks& hooks)
        : state_(state), combat_(combat), crowd_(crowd), assaults_(assaults), book_(book), hooks_(hooks) {}

    /// Those who attack the shooter's side, so near that it can drive them off and return to its post.
    std::vector<EntityKey> FindAssailants(const Shooter& shooter) const;
    /// Somebody attacks its side so near that it would help if it were needed.
    bool IsFightNear(const Shooter& shooter) const;
    /// Those who stand idle around the victim are worth as much as the enemies there. New tanks would else go one by
    /// one into a whole army that waits at a field.
    bool CanDriveOff(const Shooter& enemy, const EntityState& victim) const;
    /// The unit goes for enemies that are out of its reach. Whoever has only chosen a power plant to shoot at does,
    /// too.
    bool IsFree(const EntityKey& unit) const;
    /// Whoever shoots at this enemy can help comrades first: he harms nobody, or nobody who flies, as the shooter does.
    bool CanWait(const Shooter& shooter, const EntityState& enemy) const;
    /// The unit is attacking somebody out of its reach, and had better let them go.
    bool GivesUp(UnitRecord& record, const Shooter& shooter) const;
    /// The unit goes on after the enemy at whom it is shooting: an engineer on his way to a building, or one who backs
    /// off to shoot from farther away. Whoever stops for each shot falls behind.
    bool FollowsClosely(UnitRecord& record, const Shooter& shooter, const EntityState& enemy) const;

private:
    /// What comrades know of an enemy before they go for him.
    struct Fight {
        const EntityState& Enemy;
        /// Where he is, or comes to take a building, and where those belong whom he attacks.
        WorldPosition Place;
        WorldPosition Scene;
        bool IsForBase = false;
    };

    /// Those whom it may concern, before anybody asks whether they are worth it.
    std::vector<EntityKey> AssailantsAround(const Shooter& shooter) const;
    /// A defence whose fire the shooter isn't in, or won't be at its post: nobody need run into it.
    bool CanBeAvoided(const EntityKey& attacker, const Shooter& shooter) const;
    /// The shooter as if it were where it belongs.
    Shooter AtHome(Shooter shooter) const;
    /// The unit stands near enough to help against this attacker.
    bool IsInReach(const Shooter& shooter, const EntityKey& attacker) const;
    /// Enemies who are about to shoot at the unit from where it can't answer.
    std::vector<EntityKey> FindSharpshooters(const Shooter& shooter) const;
    /// The unit is badly hurt, or still being repaired, and the enemy can't shoot at it where it stands: its player may
    /// have pulled it out of that fight. The base is everybody's business.
    bool StaysOut(EntityState unit, const EntityKey& attacker) const;
    /// Enough of its comrades who are nearer to this enemy go for it, or will: a lone dog lures no army away.
    bool IsLeftToOthers(const Shooter& shooter, const EntityKey& enemy) const;
    /// The comrade as a fighter, if it goes for the enemy or will.
    std::optional<Shooter> TryHelper(const SpatialBody& comrade, const Fight& fight) const;
    /// How many such fighters the enemy shoots down before they can fire at it, if it reaches farther than they do.
    double LossesOnTheWay(const Shooter& shooter, const Shooter& enemy) const;
    /// One or two enemies draw a unit from its post.
    bool IsLure(const UnitRecord& record, const EntityState& enemy) const;
    /// It hasn't gone too far from its post, or from the last one whom the enemy has attacked.
    bool StaysNear(UnitRecord& record, const Shooter& shooter) const;

    const MatchState& state_;
    const CombatRules& combat_;
    const Crowd& crowd_;
    const Assaults& assaults_;
    const OrderBook& book_;
    const OrderHooks& hooks_;
};

}  // namespace Ordovan::Rules
