#pragma once

#include <AL/al.h>
#include <AL/alc.h>
#include <vector>

#include "Engine/Audio/AudioSource.h"

namespace Ordovan::Engine {

/// An open device of OpenAL with its voices, and its copies of the clips. Only the mixer uses it, which decides who is
/// heard.
class AudioDevice {
public:
    /// Takes over the output, which may be null. Check IsUsable.
    AudioDevice(ALCdevice* output, int voiceCount, const ALCint* attributes = nullptr);
    ~AudioDevice();
    AudioDevice(const AudioDevice&) = delete;
    AudioDevice& operator=(const AudioDevice&) = delete;

    bool IsUsable() const { return !voices_.empty(); }
    /// False once the system has taken it away.
    bool IsConnected() const;
    /// What is heard next, left and right in turn. Only for a device without speakers.
    std::vector<float> Render(int frames) const;

    /// Plays the source from this second of its clip. False when all voices are taken.
    bool Play(AudioSource& source, double fromSecond);
    /// Only for a source that has a voice, as the rest.
    void Stop(AudioSource& source);
    bool IsPlaying(const AudioSource& source) const;
    void Refresh(AudioSource& source, const Node* listener);

    void ForgetLostClips();

private:
    struct Voice {
        ALuint Name = 0;
        Handle<AudioSource> User{};
        /// Buffers of a stream that are neither heard nor wait for it.
        std::vector<ALuint> FreeParts{};
        bool Streams = false;
    };
    struct Buffer {
        ALuint Name = 0;
        Handle<AudioClip> Clip;
    };

    Voice& VoiceOf(const AudioSource& source) { return voices_[static_cast<std::size_t>(source.voice_)]; }
    void Release(Voice& voice);
    /// Made when the clip is first played.
    ALuint BufferOf(AudioClip& clip);
    /// Gives the voice the parts of its stream that are ready.
    static void Feed(Voice& voice, AudioStream& stream);
    static void TakeBackParts(Voice& voice);

    ALCdevice* output_;
    ALCcontext* context_;
    /// OpenAL brings each sound to both ears, as in nature.
    bool hasHeadphones_ = false;
    std::vector<Voice> voices_;
    std::vector<Buffer> buffers_;
};

}  // namespace Ordovan::Engine
