#pragma once

#include <exception>
#include <string>

namespace Ordovan {

/// The calls that led to the error, to be put behind what it says: each on a new line, the innermost first, such as
/// "\n  at ordovan+0x1f2a40". `addr2line -Cfie ordovan 0x1f2a40` tells where that is. No names of folders.
std::string ThrownFrom(const std::exception& error);

}  // namespace Ordovan
