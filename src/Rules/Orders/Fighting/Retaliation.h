#pragma once

// Whoever is hit turns on who has fired, unless he has something better to do.
//
//     retaliation.Note(victim, attacker, landsAt);    // somebody has fired
//     retaliation.Follow();                         // in each step, once bombs have landed

#include <optional>
#include <vector>

#include "Rules/Orders/Fighting/Lookout.h"

namespace Ordovan::Rules {

using namespace Match;

class Retaliation {
public:
    Retaliation(const MatchState& state, const CombatRules& combat, const Lookout& lookout, OrderBook& book,
                const OrderHooks& hooks)
        : state_(state), combat_(combat), lookout_(lookout), book_(book), hooks_(hooks) {}

    /// `victim` is the unit as it was before the shot; `landsAt` is when its last bomb lands, none when it has hit at
    /// once; in seconds of the match clock.
    void Note(const EntityState& victim, const EntityKey& attacker, std::optional<double> landsAt);
    /// Answers the bombs that have landed by now.
    void Follow();

private:
    /// An answer to a bomb that is still falling.
    struct Pending {
        EntityState Victim;
        EntityKey Attacker;
        double LandsAt = 0;
    };

    void Answer(const EntityState& before, const EntityKey& attacker);
    bool IsMoreUrgent(const Shooter& shooter, const EntityState& enemy, const EntityKey& current) const;

    const MatchState& state_;
    const CombatRules& combat_;
    const Lookout& lookout_;
    OrderBook& book_;
    const OrderHooks& hooks_;
    std::vector<Pending> pending_;
};

}  // namespace Ordovan::Rules
