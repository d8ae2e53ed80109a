#pragma once

#include <cstddef>
#include <utility>
#include <vector>

#include "Base/SharedList.h"
#include "Core/View/EventFilter.h"

namespace Ordovan::Hosting {

/// Remembers what one player has seen happen until their next picture, however many frames lie between two of them.
class Witness {
public:
    /// Beyond that, shots and hits are left out first, and no loss before the last of them.
    static constexpr std::size_t MaxReadouts = 448;
    static constexpr std::size_t MaxStrikes = 64;

    void See(const Core::EventFilter& filter, const std::vector<Core::CombatReadout>& combat,
             const std::vector<Core::AbilityReadout>& strikes);

    SharedList<Core::ProjectedReadout> TakeReadouts() { return ShareOrEmpty(std::exchange(readouts_, {})); }
    SharedList<Core::AbilityReadout> TakeStrikes() { return ShareOrEmpty(std::exchange(strikes_, {})); }

private:
    void Add(Core::ProjectedReadout readout);

    std::vector<Core::ProjectedReadout> readouts_;
    std::vector<Core::AbilityReadout> strikes_;
};

}  // namespace Ordovan::Hosting
