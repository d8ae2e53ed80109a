#pragma once

// Heights above the ground plane of everything that lies flat on it, so that nothing flickers or hides another. Units
// and buildings stand at 0.

namespace Ordovan::Presentation::GroundLevels {

/// The top of the concrete under a base.
inline constexpr float Apron = 0.12f;
/// Craters, scorch and tracks.
inline constexpr float Decals = 0.16f;
/// What glows in burnt land, over all marks.
inline constexpr float Embers = 0.2f;
/// Soot on the floors of ruins.
inline constexpr float Floors = 0.71f;
/// Selection rings, order markers and all else that players must see: above the kerb of every foundation.
inline constexpr float Markers = 0.75f;

}  // namespace Ordovan::Presentation::GroundLevels
