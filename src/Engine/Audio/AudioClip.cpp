#include "Engine/Audio/AudioClip.h"

#include <numeric>

namespace Ordovan::Engine {

AudioSamples AudioSamples::ToMono() const {
    AudioSamples mono{.Rate = Rate, .Channels = 1, .Values = {}};
    mono.Values.reserve(Values.size() / static_cast<std::size_t>(Channels));
    for (auto frame = Values.begin(); frame != Values.end(); frame += Channels) {
        mono.Values.push_back(static_cast<std::int16_t>(std::accumulate(frame, frame + Channels, 0) / Channels));
    }
    return mono;
}

AudioClip::AudioClip(std::string name, AudioSamples samples)
    : name_(std::move(name)), seconds_(samples.Seconds()), samples_(std::move(samples)) {}

}  // namespace Ordovan::Engine
