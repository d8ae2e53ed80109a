#include "Engine/Audio/DeviceSearch.h"

#include <utility>

#include "Base/Log.h"

namespace Ordovan::Engine {

namespace {

constexpr std::chrono::seconds Pause{3};

}  // namespace

DeviceSearch::~DeviceSearch() {
    if (ALCdevice* const unused = opening_.valid() ? opening_.get() : nullptr) {
        alcCloseDevice(unused);
    }
}

ALCdevice* DeviceSearch::Ask() {
    if (!opening_.valid()) {
        if (Clock::now() >= next_) {
            opening_ = std::async(std::launch::async, [] { return alcOpenDevice(nullptr); });
        }
        return nullptr;
    }
    if (opening_.wait_for(std::chrono::seconds(0)) != std::future_status::ready) {
        return nullptr;
    }
    ALCdevice* const found = opening_.get();
    next_ = Clock::now() + Pause;
    if (!found && !std::exchange(hasWarned_, true)) {
        Log::Warning("OV Audio", "There is no sound device; the game goes on in silence.");
    }
    return found;
}

}  // namespace Ordovan::Engine
