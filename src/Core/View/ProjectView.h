#pragma once

#include <memory>

#include "Core/Match/MatchState.h"
#include "Core/View/ViewFeedSources.h"
#include "Core/View/ViewProjection.h"
#include "Core/Vision/TeamVisibility.h"

namespace Ordovan::Core {

/// Makes the picture that `viewerTeam` may have of a match. Secrets are kept here, and in EventFilter
/// for what just happened: whatever the team must not know is left out or disguised, and nobody filters again.
///
/// Hand in the team's picture before this one, and whatever did not change is taken from it.
std::shared_ptr<const ViewProjection> ProjectView(const MatchState& state, const TeamVisibility& visibility,
                                                  int viewerTeam, double serverTime, ViewFeedSources sources,
                                                  const std::shared_ptr<const ViewProjection>& previous = {});

}  // namespace Ordovan::Core
