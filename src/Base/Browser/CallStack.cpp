#include "Base/CallStack.h"

#include <array>
#include <emscripten.h>

namespace Ordovan {

std::string CallStack() {
    std::array<char, 4096> text{};
    emscripten_get_callstack(EM_LOG_JS_STACK | EM_LOG_NO_PATHS, text.data(), static_cast<int>(text.size()));
    return text.data();
}

}  // namespace Ordovan
