#include "Engine/Audio/AudioMixer.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>
#include <array>
#include <cmath>

#include "Base/Log.h"
#include "Engine/Audio/AudioDevice.h"
#include "Engine/Audio/DeviceSearch.h"

namespace Ordovan::Engine {

AudioMixer::AudioMixer() = default;
AudioMixer::~AudioMixer() = default;

void AudioMixer::Open() {
    search_ = std::make_unique<DeviceSearch>(VoiceCount);
}

bool AudioMixer::OpenOffline(int rate) {
    const std::array<ALCint, 7> attributes{
        ALC_FREQUENCY, rate, ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, 0};
    // There is one at a time.
    device_.reset();
    device_ = std::make_unique<AudioDevice>(alcLoopbackOpenDeviceSOFT(nullptr), VoiceCount, attributes.data());
    if (!device_->IsUsable()) {
        device_.reset();
    }
    return device_ != nullptr;
}

std::vector<float> AudioMixer::Render(int frames) {
    return device_->Render(frames);
}

void AudioMixer::Start(AudioSource& source) {
    playing_.emplace_back(source);
    if (source.Placed && source.playing_ && !source.playing_->IsMono()) {
        Log::Warning("OV Audio", source.playing_->Name() + " has two channels and can't be heard from a place.");
    }
    if (device_) {
        ReleaseFinished();
        GiveVoice(source);
    }
}

void AudioMixer::GiveVoice(AudioSource& source) {
    const double second = source.Loop ? std::fmod(source.PlayedSeconds(), source.playing_->Seconds()) : 0;
    if (device_->Play(source, second)) {
        device_->Refresh(source, listener_.Get());
    }
}

void AudioMixer::Stop(AudioSource& source) {
    std::erase(playing_, Handle(source));
    if (source.voice_ >= 0) {
        device_->Stop(source);
    }
}

bool AudioMixer::IsHeard(const AudioSource& source) const {
    return source.voice_ >= 0 && device_->IsPlaying(source);
}

void AudioMixer::ReleaseFinished() {
    std::erase_if(playing_, [this](const Handle<AudioSource>& source) {
        const bool plays = source && source->IsPlaying();
        if (source && !plays && source->voice_ >= 0) {
            device_->Stop(*source);
        }
        return !plays;
    });
}

void AudioMixer::LookAfterDevice() {
    if (device_ && !device_->IsConnected()) {
        Log::Warning("OV Audio", "The sound device is gone; the game goes on in silence.");
        device_.reset();
    }
    if (!device_ && search_) {
        device_ = search_->Ask();
    }
}

void AudioMixer::Update() {
    LookAfterDevice();
    ReleaseFinished();
    if (!device_) {
        return;
    }
    device_->ForgetLostClips();
    for (const Handle<AudioSource>& source : playing_) {
        if (source->voice_ >= 0) {
            device_->Refresh(*source, listener_.Get());
        } else if (source->Lasts()) {
            GiveVoice(*source);
        }
    }
}

}  // namespace Ordovan::Engine
