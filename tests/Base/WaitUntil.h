#pragma once

#include <chrono>
#include <thread>

namespace Ordovan {

/// For what other threads and programs do. False when it doesn't happen; a machine with too much to do gets its time.
template <typename Condition, typename Work = decltype([] {})>
bool WaitUntil(const Condition& happened, const Work& meanwhile = {}) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(3);
    while (!happened()) {
        if (std::chrono::steady_clock::now() > end) {
            return false;
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        meanwhile();
    }
    return true;
}

}  // namespace Ordovan
