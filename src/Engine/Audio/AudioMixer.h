#pragma once

#include <memory>
#include <vector>

#include "Engine/Audio/AudioSource.h"

namespace Ordovan::Engine {

class AudioDevice;
class DeviceSearch;

/// Brings the sources of a scene to the speakers, with a fixed number of voices. Without a device everything goes on
/// as if it were heard; loops and streams are heard again when one comes back.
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

    /// The system's own device. It is looked for beside the game, now and whenever it is lost.
    void Open();
    /// No device: Render gives what would be heard, as left and right samples in turn.
    bool OpenOffline(int rate);
    std::vector<float> Render(int frames);

    void Update();

    /// Null when nobody listens.
    const Node* Listener() const { return listener_.Get(); }

private:
    friend class AudioListener;
    friend class AudioSource;

    void SetListener(Node& node) { listener_ = node; }
    void Start(AudioSource& source);
    void Stop(AudioSource& source);
    void LookAfterDevice();
    /// Nothing happens when all voices are taken.
    void GiveVoice(AudioSource& source);
    /// The device is still at it.
    bool IsHeard(const AudioSource& source) const;
    void ReleaseFinished();

    Handle<Node> listener_;
    std::vector<Handle<AudioSource>> playing_;
    /// None unless the system's own device is wanted.
    std::unique_ptr<DeviceSearch> search_;
    std::unique_ptr<AudioDevice> device_;
};

}  // namespace Ordovan::Engine
