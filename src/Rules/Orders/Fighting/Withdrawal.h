#pragma once

// Gets units out of the fire of those whom they can't fight: who shoots from too far away, where no way leads to, or
// what their weapon does nothing to. They come back once it is over.
//
//     withdrawal.Consider(tank, shooter);

#include <optional>
#include <vector>

#include "Match/Ground/UnitGround.h"
#include "Rules/Combat/CombatRules.h"
#include "Rules/Orders/Fighting/Assaults.h"
#include "Rules/Orders/Tasks/OrderBook.h"
#include "Rules/Orders/Tasks/OrderHooks.h"

namespace Ordovan::Rules {

using namespace Match;

class Withdrawal {
public:
    Withdrawal(const MatchState& state, const UnitGround& ground, const CombatRules& combat, const Crowd& crowd,
               const Assaults& assaults, OrderBook& book, const OrderHooks& hooks)
        : state_(state),
          ground_(ground),
          combat_(combat),
          crowd_(crowd),
          assaults_(assaults),
          book_(book),
          hooks_(hooks) {}

    /// An idle fighter gets away from a defence that would shoot it down long before it falls, whatever else it could
    /// shoot there. False when it stays.
    bool TryEscape(const Shooter& shooter);
    /// For a unit that is shooting at nobody. `shooter` is the unit itself if it is armed.
    void Consider(const EntityState& unit, const std::optional<Shooter>& shooter);

    /// The nearest place for an unarmed unit that none of those reaches who fire at its side; none when nobody reaches
    /// the unit.
    std::optional<WorldPosition> FindShelter(const EntityState& unit) const;
    /// The enemies who can shoot at an unarmed unit, or nearly so; none when its side doesn't see the place.
    std::optional<std::vector<Shooter>> FindThreats(const EntityState& unit, double nearly = Distrust) const;

private:
    /// Whoever is nearer than this to reaching its post, or where a harvester works, keeps it away from there.
    static constexpr double Distrust = 20;

    /// Those of them on the ground who can shoot at the unit.
    std::vector<Shooter> FindShooters(const EntityState& unit, const std::vector<EntityKey>& attackers) const;
    /// The unit and those around it wouldn't live until the defence is down. On the ground, they leave only what they
    /// hardly scratch.
    bool IsOutgunned(const Shooter& shooter, const Shooter& enemy) const;
    /// Those in whose reach the unit is, and it can do nothing about them.
    std::vector<Shooter> FindUnanswerable(const EntityState& unit, const std::optional<Shooter>& shooter) const;
    /// The enemy who drove it from its post no longer reaches it there, or has had time enough to leave.
    bool IsOver(const Task::TakeCover& cover, const EntityState& unit) const;
    /// The nearest place that none of them reaches, not far from its post.
    std::optional<WorldPosition> FindShelter(const EntityState& unit, const std::vector<Shooter>& threats) const;

    const MatchState& state_;
    const UnitGround& ground_;
    const CombatRules& combat_;
    const Crowd& crowd_;
    const Assaults& assaults_;
    OrderBook& book_;
    const OrderHooks& hooks_;
};

}  // namespace Ordovan::Rules
