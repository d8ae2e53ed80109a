#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Engine/Object.h"

namespace Ordovan::Engine {

/// Sound as numbers, the channels side by side.
struct AudioSamples {
    int Rate = 44'100;
    int Channels = 1;
    std::vector<std::int16_t> Values;

    double Seconds() const { return static_cast<double>(Values.size()) / Rate / Channels; }
};

/// A sound that sources play: made by code, or read with VorbisFile.
///
///     auto beep = std::make_unique<AudioClip>("Beep", AudioSamples{.Values = tone});
class AudioClip : public Object {
public:
    AudioClip(std::string name, AudioSamples samples);

    const std::string& Name() const { return name_; }
    double Seconds() const { return seconds_; }
    /// Only such a sound can be heard from a place in the world.
    bool IsMono() const { return samples_.Channels == 1; }

private:
    friend class AudioDevice;

    std::string name_;
    double seconds_;
    AudioSamples samples_;
};

}  // namespace Ordovan::Engine
