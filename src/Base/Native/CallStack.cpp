#include "Base/CallStack.h"

#include <array>
#include <charconv>
#include <dlfcn.h>
#include <execinfo.h>
#include <span>
#include <string_view>

namespace Ordovan {

std::string CallStack() {
    std::array<void*, 32> calls{};
    const auto depth = static_cast<std::size_t>(backtrace(calls.data(), static_cast<int>(calls.size())));
    std::string text;
    // The first is this function.
    for (void* const call : std::span(calls).first(depth).subspan(1)) {
        Dl_info place{};
        if (!dladdr(call, &place)) {
            continue;
        }
        const std::string_view file = place.dli_fname;
        std::array<char, 16> offset{};
        const auto [end, error] =
            std::to_chars(offset.begin(), offset.end(),
                          static_cast<const char*>(call) - static_cast<const char*>(place.dli_fbase), 16);
        text.append(text.empty() ? "" : "\n").append(file.substr(file.rfind('/') + 1)).append("+0x");
        text.append(offset.begin(), end);
    }
    return text;
}

}  // namespace Ordovan
