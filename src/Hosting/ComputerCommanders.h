#pragma once

#include "Hosting/HostAiDriver.h"

namespace Ordovan::Hosting {

using namespace Core;

/// The game's own computer opponents: what LocalMatchOptions::AiFactory is in every ordinary match.
HostAiFactory ComputerCommanders();

}  // namespace Ordovan::Hosting
