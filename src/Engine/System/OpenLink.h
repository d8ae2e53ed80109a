#pragma once

#include <string>

namespace Ordovan::Engine {

/// Opens a web address or a file in the program that the player uses for it. No shell reads it.
void OpenLink(const std::string& address);

}  // namespace Ordovan::Engine
