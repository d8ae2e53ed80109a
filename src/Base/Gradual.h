#pragma once

// Work that is done a piece at a time, so that the picture moves on in between.
//
//     Gradual BuildTown() {
//         LayStreets();
//         co_yield 0.3f;                                       // the share that is done
//         auto paint = Beside(MixPaint);
//         while (!IsReady(paint)) co_yield 0.3f;               // another thread is at work
//         PaintHouses(paint.get());
//     }
//
//     Gradual town = BuildTown();
//     while (!town.Advance()) ShowProgress(town.Share());

#include <coroutine>
#include <exception>
#include <utility>

#include "Base/Beside.h"

namespace Ordovan {

class [[nodiscard]] Gradual {
public:
    struct promise_type {
        Gradual get_return_object() { return Gradual(Handle::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        std::suspend_always yield_value(float share) noexcept {
            Share = share;
            return {};
        }
        void return_void() noexcept {}
        void unhandled_exception() { Error = std::current_exception(); }

        float Share = 0;
        std::exception_ptr Error;
    };

    Gradual(Gradual&& other) noexcept : work_(std::exchange(other.work_, nullptr)) {}
    Gradual& operator=(Gradual&& other) noexcept {
        std::swap(work_, other.work_);
        return *this;
    }
    ~Gradual() {
        if (work_) {
            work_.destroy();
        }
    }

    /// Does the next piece. True when all is done. Throws what the work throws.
    bool Advance() {
        if (!work_.done()) {
            work_.resume();
        }
        if (const auto error = std::exchange(work_.promise().Error, nullptr)) {
            std::rethrow_exception(error);
        }
        return work_.done();
    }
    /// The part of the work that is done, from 0 to 1.
    float Share() const { return work_.done() ? 1 : work_.promise().Share; }
    /// All that is left, for whoever has no picture to keep moving.
    void Finish() {
        while (!Advance()) {
        }
    }

private:
    using Handle = std::coroutine_handle<promise_type>;
    explicit Gradual(Handle work) : work_(work) {}

    Handle work_;
};

}  // namespace Ordovan
