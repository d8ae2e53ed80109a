#pragma once

// How long the lists of a view can get. The rules keep to it, and nobody believes a server that tells of more: each
// item costs those who show it something.

#include <cstddef>

namespace Ordovan::Match::ViewLimits {

/// Shots, hits and losses between two pictures.
inline constexpr std::size_t Readouts = 448;
inline constexpr std::size_t Strikes = 32;
inline constexpr std::size_t Crates = 6;
inline constexpr std::size_t ToxicZones = 8;
inline constexpr std::size_t Orders = 64;
inline constexpr std::size_t Waypoints = 16;
/// Of any other list, but for those of entities and of the player's own buildings.
inline constexpr std::size_t Items = 256;
/// What belongs to one of them: those inside a building, or the places where a bridge is repaired.
inline constexpr std::size_t Parts = 16;

}  // namespace Ordovan::Match::ViewLimits
