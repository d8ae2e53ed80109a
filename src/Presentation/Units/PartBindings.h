#pragma once

#include <string>

#include "Base/Name.h"
#include "Engine/Scene/Node.h"

namespace Ordovan::Presentation::PartBindings {

/// What keeps the game from moving a placed model of this type as it should; empty when nothing does. MovingParts goes
/// by the names of parts, so a mistake in one only makes it stiff.
///
///     if (const std::string fault = PartBindings::Validate("MediumTank", tank); !fault.empty()) Log::Warning(...);
std::string Validate(Name type, const Engine::Node& model);

}  // namespace Ordovan::Presentation::PartBindings
