#pragma once

#include <chrono>
#include <memory>

#include "Base/Beside.h"
#include "Engine/Audio/AudioDevice.h"

namespace Ordovan::Engine {

/// Opens the system's sound device beside the game, since that can take long, and tries again after a while when there
/// is none. Only the mixer uses it.
///
///     if (auto found = search.Ask()) ...      // each frame
class DeviceSearch {
public:
    explicit DeviceSearch(int voiceCount);

    /// Null until there is one.
    std::unique_ptr<AudioDevice> Ask();

private:
    using Clock = std::chrono::steady_clock;

    int voiceCount_;
    Coming<std::unique_ptr<AudioDevice>> opening_;
    Clock::time_point next_ = Clock::now();
    bool hasWarned_ = false;
};

}  // namespace Ordovan::Engine
