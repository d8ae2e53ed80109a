#pragma once

#include "Engine/Render/Components/ParticleEmitter.h"
#include "Presentation/Effects/Kit/Puffs.h"

namespace Ordovan::Presentation {

/// How each kind of puff flies and what becomes of it, for one of size 1. Change it in PuffSettings.cpp.
Engine::ParticleSettings SettingsOf(Puff kind);

/// Sparks and flashes, which only shine; the others are billows.
constexpr bool IsLight(Puff kind) {
    return kind <= Puff::Healing;
}

}  // namespace Ordovan::Presentation
