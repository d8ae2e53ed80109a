#pragma once

#include <cstdint>

namespace Ordovan::Bootstrap {

/// How often this thread has asked for memory so far. The leak checker counts for itself; with it, this stays 0.
std::int64_t AllocationsSoFar();

}  // namespace Ordovan::Bootstrap
