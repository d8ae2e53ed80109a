// By the time that somebody catches an error, the calls that led to it are gone. So whoever throws, in our code or in
// the standard library, comes through here first.

#include "Base/ThrownFrom.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cstdint>
#include <cstdlib>
#include <dlfcn.h>
#include <execinfo.h>
#include <mutex>
#include <span>
#include <string_view>

namespace {

struct Throw {
    /// Where the thrown object lies.
    const void* Thrown = nullptr;
    /// Where it was thrown. Before it, the calls below begin with those that keep them.
    void* From = nullptr;
    std::array<void*, 32> Calls{};
    int Depth = 0;
};

/// The last ones of all threads: an error may be caught on another than it was thrown on.
std::mutex guard;
std::array<Throw, 16> throws;
std::size_t next = 0;

}  // namespace

/// What the compiler calls for each `throw`. This one stands before the library's own. It has that name only for the
/// linker: a header that throws has made the compiler declare it by itself, with types of its choice.
extern "C" [[noreturn]] void NoteThrow(void* thrown, void* type, void (*destroy)(void*)) __asm__("__cxa_throw");

void NoteThrow(void* thrown, void* type, void (*destroy)(void*)) {
    using Function = void (*)(void*, void*, void (*)(void*));
    static const auto throwOn = reinterpret_cast<Function>(dlsym(RTLD_NEXT, "__cxa_throw"));
    {
        const std::lock_guard lock(guard);
        Throw& last = throws[next++ % throws.size()];
        last.Thrown = thrown;
        last.From = __builtin_return_address(0);
        last.Depth = backtrace(last.Calls.data(), static_cast<int>(last.Calls.size()));
    }
    throwOn(thrown, type, destroy);
    std::abort();
}

namespace Ordovan {
namespace {

Throw Find(const void* thrown) {
    const std::lock_guard lock(guard);
    // The newest first: memory is used again.
    for (std::size_t ago = 1; ago <= std::min(next, throws.size()); ++ago) {
        if (const Throw& each = throws[(next - ago) % throws.size()]; each.Thrown == thrown) {
            return each;
        }
    }
    return {};
}

}  // namespace

std::string ThrownFrom(const std::exception& error) {
    const Throw found = Find(dynamic_cast<const void*>(&error));
    const auto calls = std::span(found.Calls).first(static_cast<std::size_t>(found.Depth));
    std::string text;
    for (void* const following : std::ranges::subrange(std::ranges::find(calls, found.From), calls.end())) {
        // The call itself: what follows a throw may be another function already.
        const char* const call = static_cast<const char*>(following) - 1;
        Dl_info place{};
        if (!dladdr(call, &place)) {
            continue;
        }
        const std::string_view file = place.dli_fname;
        std::array<char, 16> offset{};
        const auto [end, fault] =
            std::to_chars(offset.begin(), offset.end(), call - static_cast<const char*>(place.dli_fbase), 16);
        text.append("\n  at ").append(file.substr(file.rfind('/') + 1)).append("+0x");
        text.append(offset.begin(), end);
    }
    return text;
}

}  // namespace Ordovan
