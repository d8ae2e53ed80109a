#pragma once

#include <cstdint>

#include "Engine/Render/Resources/Mesh.h"

namespace Ordovan::Content {

enum class CrystalKind : std::uint8_t {
    /// Stout spikes that lean out on all sides, like a thistle.
    Toxic,
    /// Slender columns, close together, with cut tips.
    Blue
};

// Crystal as it breaks through the ground. A grown cluster is some four units high; no two of a kind look alike.

inline constexpr int CrystalShapes = 3;

Engine::MeshData CrystalCluster(CrystalKind kind, int shape);
/// The dark rock that they lift.
Engine::MeshData CrystalBed(int shape);

/// One of them, broken off: what harvesters bring home. It stands on the ground; no two numbers look alike.
Engine::MeshData CrystalSpike(CrystalKind kind, int number, float height, float width);

}  // namespace Ordovan::Content
