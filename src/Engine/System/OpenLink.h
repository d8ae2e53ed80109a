#pragma once

#include <string>

namespace Ordovan::Engine {

/// Opens a web address in the player's browser. No shell reads it. Throws IoError when the system refuses.
void OpenLink(const std::string& address);

}  // namespace Ordovan::Engine
