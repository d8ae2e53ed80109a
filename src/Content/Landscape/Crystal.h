#pragma once

#include "Engine/Render/Resources/Mesh.h"

namespace Ordovan::Content {

// A cluster of crystal, four units high, in the middle of its cell.

/// Light at the tips.
Engine::MeshData CrystalSpires();
/// The dark rock that they break through.
Engine::MeshData CrystalBed();

}  // namespace Ordovan::Content
