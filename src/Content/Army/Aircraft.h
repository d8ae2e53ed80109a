#pragma once

#include "Content/Model.h"

namespace Ordovan::Content {

// What flies. "Rotor" and "TailRotor" spin.

std::vector<ModelPart> Fighter();
std::vector<ModelPart> Gunship();
std::vector<ModelPart> Bomber();

}  // namespace Ordovan::Content
