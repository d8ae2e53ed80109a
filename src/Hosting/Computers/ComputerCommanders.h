#pragma once

#include "Hosting/Computers/HostAiDriver.h"

namespace Ordovan::Hosting {

/// The game's own computer opponents: what MatchOptions::AiFactory is in every ordinary match.
HostAiFactory ComputerCommanders();

}  // namespace Ordovan::Hosting
