/*
 * Gathers what the filter lets one player know over many calls of See, until the Take methods hand
 * both lists out and empty them. Both are capped, but in different ways: strikes keep the
 * earliest, while the combat list can trade an older entry for a loss.
 */
#include "Hosting/Players/Witness.h"

#include <algorithm>

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

bool IsLoss(const ProjectedReadout& readout) {
    return readout.Kind == CombatReadoutKind::Destroyed;
}

}  // namespace

void Witness::See(const EventFilter& filter, const std::vector<CombatReadout>& combat,
                  const std::vector<AbilityReadout>& strikes) {
    for (const CombatReadout& readout : combat) {
        if (auto told = filter.Tell(readout)) {
            Add(std::move(*told));
        }
    }
    for (const AbilityReadout& strike : strikes) {
        if (auto told = filter.Tell(strike); told && strikes_.size() < MaxStrikes) {
            strikes_.push_back(std::move(*told));
        }
    }
}

void Witness::ForgetShots() {
    std::erase_if(readouts_, [](const ProjectedReadout& readout) { return !IsLoss(readout); });
}

void Witness::Add(ProjectedReadout readout) {
    if (readouts_.size() == MaxReadouts) {
        // A full list gives up its oldest shot or hit for a loss. A new shot is dropped instead,
        // as is a loss once the list holds nothing but losses.
        const auto lesser = IsLoss(readout) ? std::ranges::find_if_not(readouts_, IsLoss) : readouts_.end();
        if (lesser == readouts_.end()) {
            return;
        }
        readouts_.erase(lesser);
    }
    readouts_.push_back(std::move(readout));
}

}  // namespace Ordovan::Hosting
