#pragma once

#include "Rules/Computers/HostAiDriver.h"

namespace Ordovan::Commanders {

/// The game's own computer opponents: what MatchOptions::AiFactory is in every ordinary match.
Rules::HostAiFactory ComputerCommanders();

}  // namespace Ordovan::Commanders
