#pragma once

#include <array>

#include "Engine/Render/Resources/Mesh.h"
#include "Presentation/World/Ground/MapTerrain.h"

namespace Ordovan::Presentation {

/// How far it reaches beyond the shaped ground.
inline constexpr float WildLandReach = 1700;

/// Adds a square of the ground, as the corners of its two triangles. Mountains and cliffs are cut in faces, as rocks
/// are; there, `piece` gets corners of their own.
void AddSquare(Engine::MeshData& piece, const MapTerrain& terrain, const std::array<std::uint32_t, 6>& corners);

/// Where the corner of a square of that size lies that would be at `at`: mountains don't stand in rows.
Engine::Vector2 OffTheRow(const MapTerrain& terrain, const Engine::Vector2& at, const Engine::Vector2& size);

/// Hills and mountains around the shaped ground, until they are lost in the haze. They join its edge point by point,
/// and grow coarser outward.
std::vector<Engine::MeshData> WildLand(const MapTerrain& terrain);

}  // namespace Ordovan::Presentation
