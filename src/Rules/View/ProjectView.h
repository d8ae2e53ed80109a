#pragma once

#include <memory>

#include "Match/Picture/ViewProjection.h"
#include "Rules/State/MatchState.h"
#include "Rules/View/ViewFeedSources.h"
#include "Rules/Vision/TeamVisibility.h"

namespace Ordovan::Rules {

using namespace Match;

/// Makes the picture that `viewerTeam` may have of a match. Secrets are kept here, and in EventFilter
/// for what just happened: whatever the team must not know is left out or disguised, and nobody filters again.
///
/// Hand in the team's picture before this one, and whatever did not change is taken from it.
std::shared_ptr<const ViewProjection> ProjectView(const MatchState& state, const TeamVisibility& visibility,
                                                  int viewerTeam, double serverTime, ViewFeedSources sources,
                                                  const std::shared_ptr<const ViewProjection>& previous = {});

}  // namespace Ordovan::Rules
