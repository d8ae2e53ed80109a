#include "Engine/Audio/AudioMixer.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <algorithm>
#include <array>

#include "Base/Log.h"

namespace Ordovan::Engine {

namespace {

constexpr std::string_view LogTag = "OV Audio";

/// OpenAL is right-handed.
std::array<float, 3> ToOpenAl(const Vector3& vector) {
    return {vector.x, vector.y, -vector.z};
}

void SetListenerPose(const Node& listener) {
    const auto forward = ToOpenAl(listener.Forward());
    const auto up = ToOpenAl(listener.Up());
    const std::array<float, 6> axes{forward[0], forward[1], forward[2], up[0], up[1], up[2]};
    alListenerfv(AL_POSITION, ToOpenAl(listener.Position()).data());
    alListenerfv(AL_ORIENTATION, axes.data());
}

}  // namespace

/// The open device with its voices and the clips that it holds.
struct AudioMixer::Device {
    struct Voice {
        ALuint Name = 0;
        Handle<AudioSource> User;
    };
    struct Buffer {
        ALuint Name = 0;
        Handle<AudioClip> Clip;
    };

    ALCdevice* Output = nullptr;
    ALCcontext* Context = nullptr;
    std::vector<Voice> Voices;
    std::vector<Buffer> Buffers;

    Device(ALCdevice* output, const ALCint* attributes)
        : Output(output), Context(output ? alcCreateContext(output, attributes) : nullptr) {
        if (!Context || !alcMakeContextCurrent(Context)) {
            return;
        }
        // The game has its own curve over the distance, and nothing moves fast enough to change its pitch.
        alDistanceModel(AL_NONE);
        alDopplerFactor(0);
        Voices.resize(VoiceCount);
        for (Voice& voice : Voices) {
            alGenSources(1, &voice.Name);
        }
    }
    ~Device() {
        for (const Voice& voice : Voices) {
            alDeleteSources(1, &voice.Name);
        }
        for (const Buffer& buffer : Buffers) {
            alDeleteBuffers(1, &buffer.Name);
        }
        alcMakeContextCurrent(nullptr);
        if (Context) {
            alcDestroyContext(Context);
        }
        if (Output) {
            alcCloseDevice(Output);
        }
    }
    Device(const Device&) = delete;
    Device& operator=(const Device&) = delete;

    void Release(Voice& voice) {
        alSourceStop(voice.Name);
        alSourcei(voice.Name, AL_BUFFER, 0);
        if (voice.User) {
            voice.User->voice_ = -1;
        }
        voice.User = {};
    }

    void ReleaseFinished() {
        for (Voice& voice : Voices) {
            if (voice.User && !voice.User->IsPlaying()) {
                Release(voice);
            }
        }
    }

    /// After the voices that played them were released.
    void FreeLostBuffers() {
        std::erase_if(Buffers, [](const Buffer& buffer) {
            if (!buffer.Clip) {
                alDeleteBuffers(1, &buffer.Name);
            }
            return !buffer.Clip;
        });
    }
};

AudioMixer::AudioMixer() = default;
AudioMixer::~AudioMixer() = default;

bool AudioMixer::Open() {
    device_ = std::make_unique<Device>(alcOpenDevice(nullptr), nullptr);
    if (device_->Voices.empty()) {
        Log::Warning(LogTag, "There is no sound device; the game goes on in silence.");
        device_.reset();
    }
    return device_ != nullptr;
}

bool AudioMixer::OpenOffline(int rate) {
    const std::array<ALCint, 7> attributes{
        ALC_FREQUENCY, rate, ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, 0};
    device_ = std::make_unique<Device>(alcLoopbackOpenDeviceSOFT(nullptr), attributes.data());
    if (device_->Voices.empty()) {
        device_.reset();
    }
    return device_ != nullptr;
}

std::vector<float> AudioMixer::Render(int frames) {
    std::vector<float> samples(static_cast<std::size_t>(frames) * 2);
    alcRenderSamplesSOFT(device_->Output, samples.data(), frames);
    return samples;
}

unsigned AudioMixer::BufferOf(AudioClip& clip) {
    for (const Device::Buffer& buffer : device_->Buffers) {
        if (buffer.Clip.Get() == &clip) {
            return buffer.Name;
        }
    }
    AudioSamples& samples = clip.samples_;
    Device::Buffer buffer{0, clip};
    alGenBuffers(1, &buffer.Name);
    alBufferData(buffer.Name, clip.IsMono() ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.Values.data(),
                 static_cast<ALsizei>(samples.Values.size() * sizeof(samples.Values[0])), samples.Rate);
    samples.Values = {};
    return device_->Buffers.emplace_back(buffer).Name;
}

void AudioMixer::Start(AudioSource& source) {
    if (!device_) {
        return;
    }
    device_->ReleaseFinished();
    const auto free = std::ranges::find(device_->Voices, nullptr, [](const auto& voice) { return voice.User.Get(); });
    if (free == device_->Voices.end()) {
        return;
    }
    if (source.Placed && !source.Clip->IsMono()) {
        Log::Warning(LogTag, source.Clip->Name() + " has two channels and can't be heard from a place.");
    }
    free->User = source;
    source.voice_ = static_cast<int>(free - device_->Voices.begin());
    alSourcei(free->Name, AL_BUFFER, static_cast<ALint>(BufferOf(*source.Clip)));
    Apply(source);
    alSourcePlay(free->Name);
}

void AudioMixer::Stop(AudioSource& source) {
    if (device_ && source.voice_ >= 0) {
        device_->Release(device_->Voices[static_cast<std::size_t>(source.voice_)]);
    }
}

bool AudioMixer::IsHeard(const AudioSource& source) const {
    if (!device_ || source.voice_ < 0) {
        return false;
    }
    ALint state = 0;
    alGetSourcei(device_->Voices[static_cast<std::size_t>(source.voice_)].Name, AL_SOURCE_STATE, &state);
    return state == AL_PLAYING;
}

void AudioMixer::Apply(const AudioSource& source) const {
    const ALuint voice = device_->Voices[static_cast<std::size_t>(source.voice_)].Name;
    const Vector3 position = source.Placed ? source.GetNode().Position() : Vector3(0);
    const bool fades = source.Placed && source.Distance && listener_;
    const float gain = fades ? source.Distance->At(glm::distance(position, listener_->Position())) : 1;
    alSourcei(voice, AL_SOURCE_RELATIVE, source.Placed ? AL_FALSE : AL_TRUE);
    alSourcefv(voice, AL_POSITION, ToOpenAl(position).data());
    alSourcei(voice, AL_LOOPING, source.Loop ? AL_TRUE : AL_FALSE);
    alSourcef(voice, AL_PITCH, source.Pitch);
    alSourcef(voice, AL_GAIN, gain * source.Volume);
}

void AudioMixer::Update() {
    if (!device_) {
        return;
    }
    device_->ReleaseFinished();
    device_->FreeLostBuffers();
    if (listener_) {
        SetListenerPose(*listener_);
    }
    for (const Device::Voice& voice : device_->Voices) {
        if (voice.User) {
            Apply(*voice.User);
        }
    }
}

}  // namespace Ordovan::Engine
