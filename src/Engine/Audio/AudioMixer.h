#pragma once

#include <memory>
#include <vector>

#include "Engine/Audio/AudioSource.h"

namespace Ordovan::Engine {

/// Brings the sources of a scene to the speakers, with a fixed number of voices. Without a device everything goes on
/// as if it were heard.
///
///     auto& mixer = scene.Shared<AudioMixer>();
///     mixer.Open();
///     mixer.Update();    // every frame, once everything stands where it will be drawn
class AudioMixer {
public:
    /// Sources beyond these stay silent.
    static constexpr int VoiceCount = 64;

    AudioMixer();
    ~AudioMixer();

    /// The system's own device; false when there is none.
    bool Open();
    /// No device: Render gives what would be heard, as left and right samples in turn.
    bool OpenOffline(int rate);
    std::vector<float> Render(int frames);

    void Update();

private:
    friend class AudioListener;
    friend class AudioSource;
    struct Device;

    void SetListener(Node& node) { listener_ = node; }
    void Start(AudioSource& source);
    void Stop(AudioSource& source);
    /// The device is still at it.
    bool IsHeard(const AudioSource& source) const;
    void Apply(const AudioSource& source) const;
    /// The device's copy of the clip, made when it is first played.
    unsigned BufferOf(AudioClip& clip);

    Handle<Node> listener_;
    std::unique_ptr<Device> device_;
};

}  // namespace Ordovan::Engine
