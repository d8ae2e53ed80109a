#pragma once

#include "Content/Model.h"

namespace Ordovan::Content {

// What flies. "Rotor" and "TailRotor" spin.

std::vector<ModelPart> Fighter();
std::vector<ModelPart> Gunship();
std::vector<ModelPart> Bomber();

/// Out of its silo: it stands on its engine, its nose up.
std::vector<ModelPart> Missile();
/// Above the one who hangs on it.
std::vector<ModelPart> Parachute();

}  // namespace Ordovan::Content
