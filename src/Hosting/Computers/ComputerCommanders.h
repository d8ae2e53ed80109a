#pragma once

#include "Core/AI/HostAiDriver.h"

namespace Ordovan::Hosting {

/// The game's own computer opponents: what MatchOptions::AiFactory is in every ordinary match.
Core::HostAiFactory ComputerCommanders();

}  // namespace Ordovan::Hosting
