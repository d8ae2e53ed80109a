#pragma once

// The pictures that lights and marks on the ground are drawn with. They are painted by code when they are first
// asked for, and live as long as the application.

#include "Engine/Math.h"
#include "Engine/Render/Resources/Texture.h"

namespace Ordovan::Presentation {

/// What lies on the ground, in the places below.
Engine::Texture& MarkPictures();

/// It stops short of the tracks beside it, which would show along its edge.
inline constexpr Engine::Rectangle CraterPicture{0, 0, 0.5f, 0.484f};
inline constexpr Engine::Rectangle ScorchPicture{0.5f, 0, 0.5f, 0.5f};
/// The print of two tracks or rows of wheels; one piece joins the next along its height.
inline constexpr Engine::Rectangle TrackPicture{0, 0.5f, 0.5f, 0.5f};
/// A ring of dust or light.
inline constexpr Engine::Rectangle RingPicture{0.5f, 0.5f, 0.5f, 0.5f};

/// Land that a strike has burnt.
Engine::Texture& CharPicture();
/// Where embers are left in such land.
Engine::Texture& EmbersPicture();
/// Grain for both, seen from near: cakes of ash, and the cracks between them, which is where embers glow.
Engine::Texture& AshPicture();
Engine::Texture& CracksPicture();

/// A soft spot of light.
Engine::Texture& GlowPicture();

/// Blades that turn too fast to be seen: a thin veil with brighter sweeps in it.
Engine::Texture& RotorPicture();

/// A beam that opens on its way, from its lower edge up.
Engine::Texture& BeamPicture();

/// Light of guns and fires, in the places below.
Engine::Texture& FirePictures();

/// A flame that leaves a muzzle along x.
inline constexpr Engine::Rectangle TonguePicture{0, 0, 0.5f, 0.5f};
/// A shot in flight: its head is at x = 1.
inline constexpr Engine::Rectangle StreakPicture{0.5f, 0, 0.5f, 0.5f};
/// The flash of a muzzle toward the eye.
inline constexpr Engine::Rectangle StarPicture{0, 0.5f, 0.5f, 0.5f};

}  // namespace Ordovan::Presentation
