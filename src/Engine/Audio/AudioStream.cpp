#include "Engine/Audio/AudioStream.h"

#include "Base/Faults.h"

namespace Ordovan::Engine {

namespace {

constexpr double PartSeconds = 0.5;

}  // namespace

AudioStream::AudioStream(const std::filesystem::path& file, double start) {
    Faults("OV Audio").Guard("streaming", [&] {
        file_.emplace(file);
        if (start > 0) {
            file_->Seek(start);
        }
    });
}

std::optional<AudioSamples> AudioStream::TryTake() {
    if (!file_) {
        return std::nullopt;
    }
    AudioSamples part = file_->Read(PartSeconds);
    if (part.Values.empty()) {
        file_.reset();
        return std::nullopt;
    }
    return part;
}

}  // namespace Ordovan::Engine
