#pragma once

#include <AL/alc.h>
#include <chrono>
#include <future>

namespace Ordovan::Engine {

/// Opens the system's sound device beside the game, since that can take long, and tries again after a while when there
/// is none. Only the mixer uses it.
///
///     if (ALCdevice* found = search.Ask()) ...    // each frame; it is yours now
class DeviceSearch {
public:
    ~DeviceSearch();

    /// Null until there is one.
    ALCdevice* Ask();

private:
    using Clock = std::chrono::steady_clock;

    std::future<ALCdevice*> opening_;
    Clock::time_point next_ = Clock::now();
    bool hasWarned_ = false;
};

}  // namespace Ordovan::Engine
