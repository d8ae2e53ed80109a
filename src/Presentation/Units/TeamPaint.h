#pragma once

#include "Engine/Math.h"

namespace Ordovan::Presentation {

/// What everything of a team is painted with, as its viewer sees friend and foe. Teams below 1 are nobody's.
inline Engine::Color PaintOfTeam(int team, int viewerTeam) {
    constexpr Engine::Color Friendly{0.15f, 0.35f, 0.62f};
    constexpr Engine::Color Hostile{0.68f, 0.15f, 0.11f};
    constexpr Engine::Color Neutral{0.6f, 0.6f, 0.6f};
    return team <= 0 ? Neutral : team == viewerTeam ? Friendly : Hostile;
}

}  // namespace Ordovan::Presentation
