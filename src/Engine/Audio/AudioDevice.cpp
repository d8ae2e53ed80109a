#include "Engine/Audio/AudioDevice.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>
#include <algorithm>
#include <array>
#include <cmath>

#include "Engine/System/Host.h"

namespace Ordovan::Engine {

namespace {

/// Of a stream, at once with the device.
constexpr std::size_t PartCount = 4;

void Fill(ALuint buffer, const AudioSamples& samples) {
    alBufferData(buffer, samples.Channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.Values.data(),
                 static_cast<ALsizei>(samples.Values.size() * sizeof(samples.Values[0])), samples.Rate);
}

ALint Ask(ALuint voice, ALenum what) {
    ALint answer = 0;
    alGetSourcei(voice, what, &answer);
    return answer;
}

}  // namespace

AudioDevice::AudioDevice(ALCdevice* output, int voiceCount, const ALCint* attributes)
    : output_(output), context_(output ? alcCreateContext(output, attributes) : nullptr) {
    if (!context_ || !alcMakeContextCurrent(context_)) {
        return;
    }
    // The game has its own curve over the distance, and nothing moves fast enough to change its pitch.
    alDistanceModel(AL_NONE);
    alDopplerFactor(0);
    // Each sound is placed as the ears see it, so these stay. A browser's look nowhere before they are told.
    constexpr std::array<float, 6> ForwardAndUp{0, 0, -1, 0, 1, 0};
    alListenerfv(AL_ORIENTATION, ForwardAndUp.data());
    ALCint knowsEars = ALC_FALSE;
    alcGetIntegerv(output_, ALC_HRTF_SOFT, 1, &knowsEars);
    hasHeadphones_ = knowsEars == ALC_TRUE;
    voices_.resize(static_cast<std::size_t>(voiceCount));
    for (Voice& voice : voices_) {
        alGenSources(1, &voice.Name);
    }
}

AudioDevice::~AudioDevice() {
    for (Voice& voice : voices_) {
        Release(voice);
        alDeleteSources(1, &voice.Name);
    }
    for (const Buffer& buffer : buffers_) {
        alDeleteBuffers(1, &buffer.Name);
    }
    alcMakeContextCurrent(nullptr);
    if (context_) {
        alcDestroyContext(context_);
    }
    if (output_) {
        alcCloseDevice(output_);
    }
}

bool AudioDevice::IsConnected() const {
    ALCint connected = ALC_TRUE;
    alcGetIntegerv(output_, ALC_CONNECTED, 1, &connected);
    return connected == ALC_TRUE;
}

std::vector<float> AudioDevice::Render(int frames) const {
    std::vector<float> samples(static_cast<std::size_t>(frames) * 2);
    alcRenderSamplesSOFT(output_, samples.data(), frames);
    return samples;
}

bool AudioDevice::Play(AudioSource& source, double fromSecond) {
    const auto free = std::ranges::find(voices_, nullptr, [](const Voice& voice) { return voice.User.Get(); });
    if (free == voices_.end()) {
        return false;
    }
    free->User = source;
    source.voice_ = static_cast<int>(free - voices_.begin());
    free->Streams = source.stream_ != nullptr;
    if (free->Streams) {
        free->FreeParts.resize(PartCount);
        alGenBuffers(PartCount, free->FreeParts.data());
        return true;
    }
    alSourcei(free->Name, AL_BUFFER, static_cast<ALint>(BufferOf(*source.playing_)));
    alSourcef(free->Name, AL_SEC_OFFSET, static_cast<float>(fromSecond));
    return true;
}

void AudioDevice::Stop(AudioSource& source) {
    Release(VoiceOf(source));
}

void AudioDevice::Release(Voice& voice) {
    alSourceStop(voice.Name);
    TakeBackParts(voice);
    alSourceRewind(voice.Name);
    alSourcei(voice.Name, AL_BUFFER, 0);
    alDeleteBuffers(static_cast<ALsizei>(voice.FreeParts.size()), voice.FreeParts.data());
    voice.FreeParts.clear();
    if (voice.User) {
        voice.User->voice_ = -1;
    }
    voice.User = {};
}

bool AudioDevice::IsPlaying(const AudioSource& source) const {
    return Ask(voices_[static_cast<std::size_t>(source.voice_)].Name, AL_SOURCE_STATE) == AL_PLAYING;
}

void AudioDevice::Refresh(AudioSource& source, const Node* listener) {
    Voice& voice = VoiceOf(source);
    const bool hasPlace = source.Placed && listener;
    Vector3 place = hasPlace ? listener->ToLocal(source.GetNode().Position()) : Vector3(0);
    const float gain = hasPlace && source.Distance ? source.Distance->At(glm::length(place)) : 1;
    float radius = hasPlace ? source.Radius : 0;
    // Speakers would give what is small and far at the side to one ear only. In browsers, sounds have no size: there,
    // they come from ahead, too.
    if (Host::Kind() == PlatformKind::Browser) {
        place.z = std::abs(place.z) + 0.7f * std::abs(place.x) + radius;
    } else if (!hasHeadphones_) {
        radius = std::max(radius, glm::length(place));
    }
    alSource3f(voice.Name, AL_POSITION, place.x, place.y, -place.z);  // OpenAL is right-handed
    alSourcef(voice.Name, AL_SOURCE_RADIUS, radius);
    alSourcef(voice.Name, AL_PITCH, source.Pitch);
    alSourcef(voice.Name, AL_GAIN, gain * source.Volume);
    if (voice.Streams) {
        Feed(voice, *source.stream_);
    } else {
        alSourcei(voice.Name, AL_LOOPING, source.Loop ? AL_TRUE : AL_FALSE);
    }
    // A new one starts, and a stream that a long frame has let run dry goes on.
    const ALint state = Ask(voice.Name, AL_SOURCE_STATE);
    if (state == AL_INITIAL || (voice.Streams && state != AL_PLAYING && voice.FreeParts.size() < PartCount)) {
        alSourcePlay(voice.Name);
    }
}

ALuint AudioDevice::BufferOf(AudioClip& clip) {
    for (const Buffer& buffer : buffers_) {
        if (buffer.Clip.Get() == &clip) {
            return buffer.Name;
        }
    }
    Buffer buffer{0, clip};
    alGenBuffers(1, &buffer.Name);
    Fill(buffer.Name, clip.samples_);
    return buffers_.emplace_back(buffer).Name;
}

void AudioDevice::ForgetLostClips() {
    std::erase_if(buffers_, [](const Buffer& buffer) {
        if (!buffer.Clip) {
            alDeleteBuffers(1, &buffer.Name);
        }
        return !buffer.Clip;
    });
}

void AudioDevice::TakeBackParts(Voice& voice) {
    for (ALint heard = voice.Streams ? Ask(voice.Name, AL_BUFFERS_PROCESSED) : 0; heard > 0; --heard) {
        alSourceUnqueueBuffers(voice.Name, 1, &voice.FreeParts.emplace_back());
    }
}

void AudioDevice::Feed(Voice& voice, AudioStream& stream) {
    TakeBackParts(voice);
    while (!voice.FreeParts.empty()) {
        const auto part = stream.TryTake();
        if (!part) {
            return;
        }
        Fill(voice.FreeParts.back(), *part);
        alSourceQueueBuffers(voice.Name, 1, &voice.FreeParts.back());
        voice.FreeParts.pop_back();
    }
}

}  // namespace Ordovan::Engine
