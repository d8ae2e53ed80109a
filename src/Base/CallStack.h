#pragma once

#include <string>

namespace Ordovan {

/// The calls that the thread is in, one a line and the innermost first, such as "ordovan+0x1f2a40". addr2line tells
/// where that is. No names of folders.
std::string CallStack();

}  // namespace Ordovan
