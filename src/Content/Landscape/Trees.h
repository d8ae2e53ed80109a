#pragma once

// What grows on a battlefield. All stand on their origin; a grown tree is five to eight units tall.

#include <cstdint>

#include "Engine/Render/Resources/Mesh.h"

namespace Ordovan::Content {

struct Leaves {
    /// Where they are in shadow, and where the light falls on them.
    Engine::Color Low;
    Engine::Color High;
};

Engine::MeshData Pine(std::uint32_t seed,
                      const Leaves& needles = {Engine::Color::Hex(0x2F5238), Engine::Color::Hex(0x5C8A4C)});
Engine::MeshData Oak(std::uint32_t seed,
                     const Leaves& leaves = {Engine::Color::Hex(0x48692F), Engine::Color::Hex(0x93A94E)});
/// Slender, with a white stem.
Engine::MeshData Birch(std::uint32_t seed);
Engine::MeshData Palm(std::uint32_t seed);
Engine::MeshData Cactus(std::uint32_t seed);
/// Bare branches.
Engine::MeshData DeadTree(std::uint32_t seed, const Engine::Color& bark);
Engine::MeshData Bush(std::uint32_t seed, const Leaves& leaves);
/// Stiff twigs on all sides, where it rarely rains.
Engine::MeshData Scrub(std::uint32_t seed, const Leaves& leaves);
/// A tuft with blossoms on top.
Engine::MeshData Flowers(const Leaves& blades, const Engine::Color& petals);
/// A tuft of upright blades.
Engine::MeshData Grass(const Leaves& blades, float height);

}  // namespace Ordovan::Content
