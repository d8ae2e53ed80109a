#pragma once

#include <vector>

#include "Match/Picture/ViewRecords.h"

namespace Ordovan::Presentation {

/// What a picture of the match tells of one unit's own shots.
///
///     if (FpsShotFeedback::Collect(*view->Readouts, unit).Kills > 0) ...
struct FpsShotFeedback {
    int Shots = 0;
    /// That did harm.
    int Hits = 0;
    int Kills = 0;

    static FpsShotFeedback Collect(const std::vector<Match::ProjectedReadout>& readouts,
                                   const Match::EntityKey& attacker);
};

}  // namespace Ordovan::Presentation
