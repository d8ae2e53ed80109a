#pragma once

// Whom a fighter attacks though nobody has told it whom: enemies near it, and those who attack its comrades.
//
//     if (const auto enemy = lookout.FindFight(tank)) ...

#include <limits>
#include <optional>
#include <vector>

#include "Match/Entities/GroundVector.h"
#include "Match/Ground/UnitGround.h"
#include "Rules/Combat/CombatRules.h"
#include "Rules/Orders/Fighting/Pursuits.h"

namespace Ordovan::Rules {

using namespace Match;

class Lookout {
public:
    Lookout(const MatchState& state, const UnitGround& ground, const CombatRules& combat, const Crowd& crowd,
            const Pursuits& pursuits, const OrderBook& book, const OrderHooks& hooks)
        : state_(state),
          ground_(ground),
          combat_(combat),
          crowd_(crowd),
          pursuits_(pursuits),
          book_(book),
          hooks_(hooks) {}

    /// Nobody shoots by himself at a building that one of his side's engineers is on his way to take.
    void NoteTakeover(const EntityKey& building, int team);
    void ForgetTakeovers();
    bool IsBeingTaken(const Shooter& shooter, const EntityKey& building) const;

    /// For who fights nobody: whom it turns on now.
    std::optional<EntityState> FindFight(const Shooter& shooter) const;
    /// For who stays where it is: the best target in its reach, of equals the one that it has shot at before.
    std::optional<EntityState> FindInReach(const Shooter& shooter, const std::optional<EntityKey>& before = {}) const;
    /// For who marches along `way`: somebody in its reach whom it hasn't passed yet.
    std::optional<EntityState> FindAhead(const Shooter& shooter, const GroundVector& way) const;
    /// For who chose its target itself: whom it had better shoot.
    std::optional<EntityState> FindMoreUrgent(const Shooter& shooter, const std::optional<EntityState>& current,
                                              bool canAttack) const;
    /// Whom the shooter had better fight for now, since it can only scratch its target, and comrades see to that: for
    /// fighters, whoever comes for their bombers.
    std::optional<EntityState> FindRival(const Shooter& shooter, const EntityState& target) const;
    /// Who attacks comrades. Whoever has a target already doesn't leave it for an enemy whom he only scratches, or who
    /// is no more urgent.
    std::optional<EntityState> FindAssailant(const Shooter& shooter, const std::optional<EntityState>& target) const;
    /// Of the buildings within `radius` of a place, the one to go for.
    std::optional<EntityState> FindBuildingAt(const Shooter& shooter, const WorldPosition& place, double radius) const;
    /// The building that the shooter was sent to attack before anybody saw it.
    std::optional<EntityState> FindHiddenGoal(const Shooter& shooter) const;

    /// Somebody dangerous is at a place that the shooter is still too far from to see them itself.
    bool IsFightAt(const Shooter& shooter, const WorldPosition& place) const;
    /// Nobody shoots at that enemy without being told: a truck that would take comrades along, or a building that keeps
    /// the shooter from its army.
    bool IsLeftAlone(const Shooter& shooter, const EntityState& enemy) const;

private:
    /// A harmless building that an engineer of that team takes.
    struct Takeover {
        EntityKey Building;
        int Team = 0;
        /// When others have forgotten it, in seconds of the match clock.
        double Until = 0;
    };

    /// The enemies within `radius`; of more than 256, the nearest. Nobody attacks neutral buildings without being told.
    std::vector<EntityKey> EnemiesNear(const Shooter& shooter, double radius) const;
    /// The best of them that the shooter reaches. It spares those whom it can't shoot without harm to its own side, if
    /// there is another.
    std::optional<EntityState> FindTarget(const Shooter& shooter, const std::vector<EntityKey>& enemies,
                                          const std::optional<EntityKey>& current = {}) const;
    /// The most urgent enemy that the shooter could go for, of equals the nearest.
    std::optional<EntityState> FindQuarry(const Shooter& shooter, const std::vector<EntityKey>& enemies,
                                          double radius = std::numeric_limits<double>::infinity()) const;
    /// Whatever blows up with the target takes some of the shooter's side along.
    bool WouldHarmComrades(const Shooter& shooter, const EntityState& target) const;
    /// Whoever goes for another building, or only back to its post, isn't held up by one that harms nobody.
    bool IsPassedBy(const Shooter& shooter, const EntityState& enemy) const;
    /// The unit and its comrades have somewhere to go, and would stand there for minutes before somebody who harms
    /// nobody.
    bool WouldDetain(const Shooter& shooter, const EntityState& enemy) const;

    const MatchState& state_;
    const UnitGround& ground_;
    const CombatRules& combat_;
    const Crowd& crowd_;
    const Pursuits& pursuits_;
    const OrderBook& book_;
    const OrderHooks& hooks_;
    std::vector<Takeover> takeovers_;
};

}  // namespace Ordovan::Rules
