#pragma once

// Work beside the game: on another thread, or between two frames where there is only one (a browser).
//
//     Coming<Paint> paint = Beside(MixPaint(Red));             // a GradualOf<Paint>, or any function and its arguments
//     ...
//     if (IsReady(paint)) PaintHouses(paint.get());
//     PaintHouses(co_await Ready(paint));                      // in a work of pieces

#include <chrono>
#include <concepts>
#include <functional>

#include "Base/Gradual.h"

#ifndef __EMSCRIPTEN__

#include <future>

namespace Ordovan {

template <typename Result>
using Coming = std::future<Result>;

template <typename Work, typename... Arguments>
requires std::invocable<Work, Arguments...>
auto Beside(Work&& work, Arguments&&... arguments) {
    return std::async(std::launch::async, std::forward<Work>(work), std::forward<Arguments>(arguments)...);
}

template <typename Result>
Coming<Result> Beside(GradualOf<Result> work) {
    return Beside([](GradualOf<Result> all) { return all.Finish(); }, std::move(work));
}

/// Waits for a moment at most.
template <typename Result>
bool IsReady(const std::future<Result>& result) {
    return result.wait_for(std::chrono::milliseconds(1)) == std::future_status::ready;
}

}  // namespace Ordovan

#else

namespace Ordovan {

template <typename Result>
class Coming {
public:
    Coming() = default;
    explicit Coming(GradualOf<Result> work) : work_(std::move(work)) {}

    bool valid() const { return work_.has_value(); }
    Result get() {
        GradualOf<Result> work = *std::exchange(work_, std::nullopt);
        return work.Finish();
    }
    /// As many pieces as leave room for the rest of a frame.
    bool Advance() { return work_->AdvanceFor(0.01); }

private:
    std::optional<GradualOf<Result> > work_;
};

template <typename Result>
Coming<Result> Beside(GradualOf<Result> work) {
    return Coming<Result>(std::move(work));
}

template <typename Work, typename... Arguments>
requires std::invocable<Work, Arguments...>
auto Beside(Work work, Arguments... arguments) {
    using Result = std::invoke_result_t<Work, Arguments...>;
    const auto whole = [](Work all, Arguments... each) -> GradualOf<Result> { co_return all(std::move(each)...); };
    return Beside(whole(std::move(work), std::move(arguments)...));
}

template <typename Result>
bool IsReady(Coming<Result>& result) {
    return result.Advance();
}

}  // namespace Ordovan

#endif

namespace Ordovan {

template <typename Result>
GradualOf<Result> Ready(Coming<Result>& result) {
    while (!IsReady(result)) {
        co_yield 0;
    }
    co_return result.get();
}

}  // namespace Ordovan
