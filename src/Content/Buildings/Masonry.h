#pragma once

#include <initializer_list>

#include "Content/Paints.h"

namespace Ordovan::Content {

// What the buildings of a base have in common.

inline constexpr Paint Plaster{Engine::Color::Hex(0xD9CDB2)};
inline constexpr Paint DarkPlaster{Engine::Color::Hex(0xB5A88D)};
inline constexpr Paint Zinc{.Tone = Engine::Color::Hex(0x848D92), .Material = "MetalRoof"};
inline constexpr Paint DarkZinc{.Tone = Engine::Color::Hex(0x646D73), .Material = "MetalRoof"};
inline constexpr Paint Asphalt{Engine::Color::Hex(0x55585A)};

/// The top of every foundation: where a building's floor is.
inline constexpr float Floor = 0.5f;

/// Begins the building: worn concrete over so many cells, with kerbs on all sides but the front.
ModelBuilder Foundation(int cellsX, int cellsZ);

/// The walls of a hall on their footing, with pillars in front.
void AddWalls(ModelBuilder& house, const Paint& paint, const Engine::Vector3& size, const Engine::Vector3& at);
/// A rib of a vault, or a band around a tower: what it lies on fills it.
void AddHoop(ModelBuilder& house, const Paint& paint, const Engine::Vector3& size, const Engine::Vector3& at,
             const Engine::Vector3& angles, int sides);
/// Tar between parapets in the colour of the owner.
void AddFlatRoof(ModelBuilder& house, const Engine::Vector3& size, const Engine::Vector3& at);
/// Windows in a wall that looks toward -z, from `at` to both sides.
void AddWindows(ModelBuilder& house, int count, float step, const Engine::Vector2& size, const Engine::Vector3& at);
/// Glass in a frame, lying on a roof: by night players see from above that somebody is in.
void AddSkylight(ModelBuilder& house, const Engine::Vector2& size, const Engine::Vector3& at,
                 const Engine::Vector3& angles = Engine::Vector3(0));

// These move, so each begins a part: they come last.

/// Gates that roll up, and the lit hall behind them. Each place is the middle of an upper edge, in a wall that looks
/// to -z.
void AddGates(ModelBuilder& house, const Engine::Vector2& size, std::initializer_list<Engine::Vector3> places);
/// Fans in a roof, all 2 wide.
void AddFans(ModelBuilder& house, std::initializer_list<Engine::Vector3> places);
/// A red lamp that blinks.
void AddBeacon(ModelBuilder& house, const Engine::Vector3& at);

/// Black and yellow, along x.
void AddWarning(ModelBuilder& house, float length, float width, const Engine::Vector3& at);
/// A black and yellow edge around a refinery: harvesters unload on whichever side they arrive.
void AddUnloadingEdge(ModelBuilder& house, float length, float distance);
/// Harvested crystal, poured out: the heap is highest in its middle.
void AddCrystalHeap(ModelBuilder& house, const Engine::Vector3& size, const Engine::Vector3& foot);
/// Four legs that lean in, with braces: `foot` and `top` are the sides of its squares.
void AddLattice(ModelBuilder& house, const Paint& paint, float foot, float top, float height,
                const Engine::Vector3& at);

}  // namespace Ordovan::Content
