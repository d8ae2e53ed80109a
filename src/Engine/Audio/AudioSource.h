#pragma once

#include <memory>
#include <vector>

#include "Engine/Audio/AudioClip.h"
#include "Engine/Audio/AudioStream.h"
#include "Engine/Scene/Node.h"

namespace Ordovan::Engine {

/// How loud something is from afar: gains at equal steps from distance 0 to the farthest one, eased between.
struct Rolloff {
    float MaxDistance = 140;
    std::vector<float> Gains;

    float At(float distance) const;
};

/// Plays one clip or stream at a time, everywhere or from its node's place.
///
///     auto& drill = harvester.Add<AudioSource>();
///     drill.Clip = clip;
///     drill.Loop = true;
///     drill.Placed = true;
///     drill.Play();
class AudioSource : public Component {
public:
    using Component::Component;

    Handle<AudioClip> Clip;
    bool Loop = false;
    float Volume = 1;
    float Pitch = 1;
    /// Heard from where the node is. The clip must be mono.
    bool Placed = false;
    /// How a placed sound fades with the distance; without, it is equally loud everywhere.
    std::shared_ptr<const Rolloff> Distance;
    /// How large a placed sound is. Who stands within hears it from all around.
    float Radius = 0;

    /// Plays it from the start. Nothing happens without a clip or when the component isn't running.
    void Play();
    /// A stream has no place, and waits while there is no device.
    void Play(std::unique_ptr<AudioStream> stream);
    void Stop();
    /// Started and not finished, whether or not anything can be heard.
    bool IsPlaying() const;

    void Disabled() override { Stop(); }
    void CloneTo(Node& copy, const CloneMap& nodes) const override;

private:
    friend class AudioDevice;
    friend class AudioMixer;

    /// Seconds of the clip since its start.
    double PlayedSeconds() const;
    /// Heard again when it has lost its voice.
    bool Lasts() const { return Loop || stream_; }

    Handle<AudioClip> playing_;
    std::unique_ptr<AudioStream> stream_;
    double startedAt_ = 0;
    /// The mixer's; none while nothing can be heard of it.
    int voice_ = -1;
};

/// The ears: the one that was enabled last hears the scene from its node.
class AudioListener : public Component {
public:
    using Component::Component;
    void Enabled() override;
};

}  // namespace Ordovan::Engine
