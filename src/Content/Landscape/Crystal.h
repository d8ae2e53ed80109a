#pragma once

#include "Engine/Render/Resources/Mesh.h"

namespace Ordovan::Content {

// Crystal as it breaks through the ground. A grown cluster is some four units high; no two of a kind look alike.

inline constexpr int CrystalShapes = 3;

/// Stout spikes that lean out on all sides, like a thistle.
Engine::MeshData ToxicCrystal(int shape);
/// Slender columns, close together, with cut tips.
Engine::MeshData BlueCrystal(int shape);
/// The dark rock that they lift.
Engine::MeshData CrystalBed(int shape);

}  // namespace Ordovan::Content
