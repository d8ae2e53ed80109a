#pragma once

// Work that is done a piece at a time, so that the picture moves on in between.
//
//     GradualOf<Paint> MixPaint(Color color) {
//         for (...) { ...; co_yield 0.5f; }                    // the share that is done
//         co_return paint;
//     }
//     Gradual BuildTown() {
//         LayStreets();
//         co_yield 0.3f;
//         PaintHouses(co_await MixPaint(Red));                 // its pieces are pieces of this
//     }
//
//     Gradual town = BuildTown();
//     while (!town.Advance()) ShowProgress(town.Share());

#include <chrono>
#include <coroutine>
#include <exception>
#include <optional>
#include <utility>

namespace Ordovan {

/// Of works with any result.
struct GradualProgress {
    /// Does the next piece. True when all is done.
    bool Step() {
        if (Awaited && !Awaited->Step()) {
            return false;
        }
        Awaited = nullptr;
        Work.resume();
        return Work.done();
    }

    float Share = 0;
    std::exception_ptr Error;
    std::coroutine_handle<> Work;
    GradualProgress* Awaited = nullptr;
};

template <typename Result>
struct GradualResult {
    void return_value(Result result) { Value = std::move(result); }
    Result Take() { return std::move(*Value); }

    std::optional<Result> Value;
};
template <>
struct GradualResult<void> {
    void return_void() noexcept {}
    void Take() {}
};

template <typename Result>
class [[nodiscard]] GradualOf {
public:
    struct promise_type : GradualProgress, GradualResult<Result> {
        GradualOf get_return_object() {
            const auto work = Handle::from_promise(*this);
            Work = work;
            return GradualOf(work);
        }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        std::suspend_always yield_value(float share) noexcept {
            Share = share;
            return {};
        }
        void unhandled_exception() { Error = std::current_exception(); }
    };

    GradualOf(GradualOf&& other) noexcept : work_(std::exchange(other.work_, nullptr)) {}
    GradualOf& operator=(GradualOf&& other) noexcept {
        std::swap(work_, other.work_);
        return *this;
    }
    ~GradualOf() {
        if (work_) {
            work_.destroy();
        }
    }

    /// Does the next piece. True when all is done. Throws what the work throws.
    bool Advance() {
        const bool isDone = work_.done() || work_.promise().Step();
        ThrowError();
        return isDone;
    }
    /// As many pieces as fit into so many seconds, but at least one. True when all is done.
    bool AdvanceFor(double seconds) {
        using Clock = std::chrono::steady_clock;
        const Clock::time_point start = Clock::now();
        while (!Advance()) {
            if (std::chrono::duration<double>(Clock::now() - start).count() >= seconds) {
                return false;
            }
        }
        return true;
    }
    /// The part of the work that is done, from 0 to 1.
    float Share() const { return work_.done() ? 1 : work_.promise().Share; }
    /// All that is left, for whoever has no picture to keep moving.
    Result Finish() {
        while (!Advance()) {
        }
        return work_.promise().Take();
    }

    // For co_await.
    bool await_ready() const noexcept { return false; }
    template <typename Promise>
    void await_suspend(std::coroutine_handle<Promise> outer) noexcept {
        outer.promise().Awaited = &work_.promise();
    }
    Result await_resume() {
        ThrowError();
        return work_.promise().Take();
    }

private:
    using Handle = std::coroutine_handle<promise_type>;
    explicit GradualOf(Handle work) : work_(work) {}

    void ThrowError() {
        if (const auto error = std::exchange(work_.promise().Error, nullptr)) {
            std::rethrow_exception(error);
        }
    }

    Handle work_;
};

using Gradual = GradualOf<void>;

}  // namespace Ordovan
