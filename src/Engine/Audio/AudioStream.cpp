#include "Engine/Audio/AudioStream.h"

#include "Base/Faults.h"
#include "Engine/Audio/VorbisFile.h"

namespace Ordovan::Engine {

namespace {

constexpr double PartSeconds = 0.5;
constexpr std::size_t PartsAhead = 6;

}  // namespace

AudioStream::AudioStream(std::filesystem::path file)
    : file_(std::move(file)), worker_([this](const std::stop_token& stop) { Decode(stop); }) {}

void AudioStream::Decode(const std::stop_token& stop) {
    Faults("OV Audio").Guard("streaming", [&] {
        VorbisFile file(file_);
        for (AudioSamples part = file.Read(PartSeconds); !part.Values.empty(); part = file.Read(PartSeconds)) {
            if (!Hand(std::move(part), stop)) {
                return;
            }
        }
    });
    const std::lock_guard lock(mutex_);
    decoded_ = true;
}

bool AudioStream::Hand(AudioSamples part, const std::stop_token& stop) {
    std::unique_lock lock(mutex_);
    if (!taken_.wait(lock, stop, [this] { return parts_.size() < PartsAhead; })) {
        return false;
    }
    parts_.push_back(std::move(part));
    return true;
}

std::optional<AudioSamples> AudioStream::TryTake() {
    const std::lock_guard lock(mutex_);
    if (parts_.empty()) {
        return std::nullopt;
    }
    AudioSamples part = std::move(parts_.front());
    parts_.pop_front();
    taken_.notify_one();
    return part;
}

bool AudioStream::IsFinished() const {
    const std::lock_guard lock(mutex_);
    return decoded_ && parts_.empty();
}

}  // namespace Ordovan::Engine
