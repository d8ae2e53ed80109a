#pragma once

#include "Engine/Render/Resources/Texture.h"

namespace Ordovan::Presentation {

/// Billows of smoke for surfaces of that role, in so many rows and columns.
inline constexpr int SmokeSheet = 3;
Engine::Texture& SmokePictures();

}  // namespace Ordovan::Presentation
