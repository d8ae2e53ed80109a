#pragma once

// What lies about where everything has burnt.

#include <cstdint>

#include "Engine/Render/Resources/Mesh.h"

namespace Ordovan::Content {

/// A car, a van or a lorry, burnt out and rusted; some 6 units along x.
Engine::MeshData CarWreck(std::uint32_t seed);
/// A car that a tank has driven over: flat enough for the next one.
Engine::MeshData CrushedCar(std::uint32_t seed);
/// Carried a power line along x, 22 units up; of some only the lower half stands.
Engine::MeshData Pylon(bool broken);
/// A puddle of sulphur in its crust, some 9 units wide, and flat.
Engine::MeshData SulphurPool(std::uint32_t seed);

}  // namespace Ordovan::Content
