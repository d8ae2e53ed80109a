#pragma once

// The stance of the selected units, as their player has it in mind: what they have just been told counts at once, and
// not only when the match shows it.
//
//     if (stances.Next()) ... stances.Current() ...

#include <unordered_map>

#include "Input/OrderDesk.h"

namespace Ordovan::Input {

class StanceSwitch {
public:
    StanceSwitch(const PlayerBinding& player, const SelectionState& selection, OrderDesk& orders);

    /// Of the unit that was selected first.
    Match::UnitStance Current() const;
    /// Tells them all to take the one after that. False when the match refuses it.
    bool Next();

private:
    /// What a unit has been told: it counts until the picture can have it, unless the match refuses.
    struct Expected {
        Match::UnitStance Stance{};
        /// Seconds of the match.
        double Until = 0;
    };

    void HearAnswer(const Match::CommandAnswer& answer);

    const PlayerBinding& player_;
    const SelectionState& selection_;
    OrderDesk& orders_;
    std::unordered_map<Match::EntityKey, Expected> expected_;
    Subscription answers_;
};

}  // namespace Ordovan::Input
