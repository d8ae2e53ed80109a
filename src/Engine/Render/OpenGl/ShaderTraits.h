#pragma once

#include <cstdint>
#include <string>

#include "Engine/Render/RenderFrame.h"

namespace Ordovan::Engine {

/// What a material and the moment ask of the world's shader, as bits: each set of them is a program of its own.
/// `develops` when the target can't hold more than a screen shows.
std::uint32_t TraitsOf(const RenderFrame& frame, const DrawBatch& batch, bool develops);

/// The lines that give a shader these traits.
std::string DefinesFor(std::uint32_t traits);

}  // namespace Ordovan::Engine
