#pragma once

#include <cstddef>
#include <utility>
#include <vector>

#include "Base/SharedList.h"
#include "Match/Picture/ViewLimits.h"
#include "Rules/View/EventFilter.h"

namespace Ordovan::Hosting {

/// Remembers what one player has seen happen until their next picture, however many frames lie between two of them.
class Witness {
public:
    /// Beyond that, shots and hits are left out first, and no loss before the last of them.
    static constexpr std::size_t MaxReadouts = Match::ViewLimits::Readouts;
    static constexpr std::size_t MaxStrikes = Match::ViewLimits::Strikes;

    void See(const Rules::EventFilter& filter, const std::vector<Match::CombatReadout>& combat,
             const std::vector<Match::AbilityReadout>& strikes);
    /// Whoever comes back needs only the losses: hundreds of shots beside a whole picture would be too much.
    void ForgetShots();

    SharedList<Match::ProjectedReadout> TakeReadouts() { return ShareOrEmpty(std::exchange(readouts_, {})); }
    SharedList<Match::AbilityReadout> TakeStrikes() { return ShareOrEmpty(std::exchange(strikes_, {})); }

private:
    void Add(Match::ProjectedReadout readout);

    std::vector<Match::ProjectedReadout> readouts_;
    std::vector<Match::AbilityReadout> strikes_;
};

}  // namespace Ordovan::Hosting
