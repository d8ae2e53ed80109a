#include "Engine/Audio/DeviceSearch.h"

#include <utility>

#include "Base/Log.h"
#include "Engine/System/Host.h"

namespace Ordovan::Engine {

namespace {

constexpr std::chrono::seconds Pause{3};

}  // namespace

DeviceSearch::DeviceSearch(int voiceCount) : voiceCount_(voiceCount) {
    Host::HushSoundLibraries();
}

std::unique_ptr<AudioDevice> DeviceSearch::Ask() {
    if (!opening_.valid()) {
        if (Clock::now() >= next_) {
            opening_ =
                Beside([count = voiceCount_] { return std::make_unique<AudioDevice>(alcOpenDevice(nullptr), count); });
        }
        return nullptr;
    }
    if (!IsReady(opening_)) {
        return nullptr;
    }
    next_ = Clock::now() + Pause;
    auto found = opening_.get();
    if (found->IsUsable()) {
        hasWarned_ = false;
        return found;
    }
    if (!std::exchange(hasWarned_, true)) {
        Log::Warning("OV Audio", "There is no sound device; the game goes on in silence.");
    }
    return nullptr;
}

}  // namespace Ordovan::Engine
