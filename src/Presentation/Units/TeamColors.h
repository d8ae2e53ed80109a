#pragma once

#include "Engine/Math.h"

namespace Ordovan::Presentation {

// One colour for the viewer's team, one for all others, and grey for teams below 1, which are nobody's.

/// Of models, under the light of the battlefield.
Engine::Color PaintOfTeam(int team, int viewerTeam);
/// Of small marks and names.
Engine::Color SignOfTeam(int team, int viewerTeam);

}  // namespace Ordovan::Presentation
