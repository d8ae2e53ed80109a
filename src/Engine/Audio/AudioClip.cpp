#include "Engine/Audio/AudioClip.h"

namespace Ordovan::Engine {

AudioClip::AudioClip(std::string name, AudioSamples samples)
    : name_(std::move(name)), seconds_(samples.Seconds()), samples_(std::move(samples)) {}

}  // namespace Ordovan::Engine
