#include "Engine/Audio/AudioSource.h"

#include <algorithm>
#include <cmath>

#include "Engine/Audio/AudioMixer.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Engine {

float Rolloff::At(float distance) const {
    const float place = std::clamp(distance / MaxDistance, 0.0f, 1.0f) * static_cast<float>(Gains.size() - 1);
    const auto before = static_cast<std::size_t>(place);
    const auto after = std::min(before + 1, Gains.size() - 1);
    return glm::mix(Gains[before], Gains[after], glm::smoothstep(0.0f, 1.0f, place - std::floor(place)));
}

void AudioSource::Play() {
    Stop();
    if (Clip && IsRunning()) {
        playing_ = Clip;
        startedAt_ = GetScene().Time().UnscaledNow;
        GetScene().Shared<AudioMixer>().Start(*this);
    }
}

void AudioSource::Play(std::unique_ptr<AudioStream> stream) {
    Stop();
    if (IsRunning()) {
        stream_ = std::move(stream);
        GetScene().Shared<AudioMixer>().Start(*this);
    }
}

void AudioSource::Stop() {
    GetScene().Shared<AudioMixer>().Stop(*this);
    playing_ = {};
    stream_.reset();
}

bool AudioSource::IsPlaying() const {
    if (stream_) {
        return !stream_->IsFinished() || GetScene().Shared<AudioMixer>().IsHeard(*this);
    }
    return playing_ &&
           (Loop || PlayedSeconds() < playing_->Seconds() || GetScene().Shared<AudioMixer>().IsHeard(*this));
}

double AudioSource::PlayedSeconds() const {
    return (GetScene().Time().UnscaledNow - startedAt_) * Pitch;
}

void AudioSource::CloneTo(Node& copy, const CloneMap&) const {
    auto& source = copy.Add<AudioSource>();
    source.Clip = Clip;
    source.Loop = Loop;
    source.Volume = Volume;
    source.Pitch = Pitch;
    source.Placed = Placed;
    source.Distance = Distance;
    source.Radius = Radius;
}

void AudioListener::Enabled() {
    GetScene().Shared<AudioMixer>().SetListener(GetNode());
}

}  // namespace Ordovan::Engine
