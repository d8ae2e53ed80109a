#pragma once

// Work beside the game: on another thread, or in one go between two frames where there is only one (a browser).
//
//     Coming<Paint> paint = Beside(MixPaint, colour);
//     while (!IsReady(paint)) co_yield 0.3f;
//     PaintHouses(paint.get());

#ifndef __EMSCRIPTEN__

#include <chrono>
#include <future>
#include <mutex>

namespace Ordovan {

using Mutex = std::mutex;
using Lock = std::lock_guard<std::mutex>;

template <typename Result>
using Coming = std::future<Result>;

template <typename Work, typename... Arguments>
auto Beside(Work&& work, Arguments&&... arguments) {
    return std::async(std::launch::async, std::forward<Work>(work), std::forward<Arguments>(arguments)...);
}

/// Waits for a moment at most.
template <typename Result>
bool IsReady(const std::future<Result>& result) {
    return result.wait_for(std::chrono::milliseconds(1)) == std::future_status::ready;
}

}  // namespace Ordovan

#else

#include <functional>
#include <type_traits>
#include <utility>

namespace Ordovan {

struct Mutex {};
struct Lock {
    explicit Lock(Mutex&) {}
    ~Lock() {}
};

template <typename Result>
class Coming {
public:
    Coming() = default;
    explicit Coming(std::function<Result()> work) : work_(std::move(work)) {}

    bool valid() const { return static_cast<bool>(work_); }
    Result get() { return std::exchange(work_, nullptr)(); }
    /// Not at once: what tells the player to wait must be drawn first.
    bool IsDue() { return std::exchange(asked_, true); }

private:
    std::function<Result()> work_;
    bool asked_ = false;
};

template <typename Work, typename... Arguments>
auto Beside(Work work, Arguments... arguments) {
    using Result = std::invoke_result_t<Work, Arguments...>;
    return Coming<Result>([work, arguments...] { return work(arguments...); });
}

template <typename Result>
bool IsReady(Coming<Result>& result) {
    return result.IsDue();
}

}  // namespace Ordovan

#endif
