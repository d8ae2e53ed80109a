#include "Base/ThrownFrom.h"

#include <array>
#include <emscripten.h>

namespace Ordovan {

/// Only from where it was caught: nobody comes by here when it is thrown.
std::string ThrownFrom(const std::exception&) {
    std::array<char, 4096> text{};
    emscripten_get_callstack(EM_LOG_JS_STACK | EM_LOG_NO_PATHS, text.data(), static_cast<int>(text.size()));
    return std::string("\n") + text.data();
}

}  // namespace Ordovan
