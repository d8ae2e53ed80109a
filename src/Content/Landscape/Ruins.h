#pragma once

// What war has left standing in the landscape, in world units. The front looks along -z.

#include <cstdint>

#include "Engine/Render/Resources/Mesh.h"

namespace Ordovan::Content {

/// 15 x 15 and 11 high.
Engine::MeshData House(std::uint32_t seed);
/// The same, snowed in or sooty.
Engine::MeshData SnowHouse(std::uint32_t seed);
Engine::MeshData BurntHouse(std::uint32_t seed);
/// Of mud, with flat roofs at several heights.
Engine::MeshData Adobe(std::uint32_t seed);
Engine::MeshData RuinedHouse(std::uint32_t seed);
/// 18 x 18 and 12 high.
Engine::MeshData Garrison(std::uint32_t seed);
Engine::MeshData RuinedGarrison(std::uint32_t seed);
Engine::MeshData WatchTower(bool ruined);
Engine::MeshData Bunker(bool ruined);
Engine::MeshData Hangar(bool ruined);
Engine::MeshData ControlTower(bool ruined);
Engine::MeshData RadarDish();
Engine::MeshData Generator();
Engine::MeshData Tent();
/// Longer than the old ones, with a parapet of sandbags.
Engine::MeshData Trench(std::uint32_t seed, const Engine::Color& earth);
Engine::MeshData SandbagWall();
/// So low that vehicles drive over them, 6 units along x.
Engine::MeshData Sandbags();
Engine::MeshData TankWreck(std::uint32_t seed);
Engine::MeshData PlaneWreck();

}  // namespace Ordovan::Content
