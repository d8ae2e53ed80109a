#include "Presentation/Sound/FadingSound.h"

#include <algorithm>

#include "Engine/Scene/Scene.h"

namespace Ordovan::Presentation {

FadingSound::FadingSound(Engine::Node& node, const GroupVolumes& volumes, const AudioCueDefinition& cue, float seconds)
    : Component(node), volumes_(volumes), cue_(cue), source_(node.Add<Engine::AudioSource>()), seconds_(seconds) {
    source_.Pitch = cue.Pitch;
    source_.Volume = 0;
}

void FadingSound::Loop(Engine::AudioClip& clip) {
    source_.Clip = clip;
    source_.Loop = true;
    source_.Play();
}

void FadingSound::Stream(const std::filesystem::path& file, double start) {
    source_.Play(std::make_unique<Engine::AudioStream>(file, start));
}

void FadingSound::FadeOut() {
    goal_ = 0;
    isLeaving_ = true;
}

void FadingSound::Update() {
    const Engine::Clock& time = GetScene().Time();
    const float step = static_cast<float>(time.UnscaledDelta) / seconds_;
    // While a match stands still, its engines rest. The music and the land go on.
    const bool rests = cue_.Section == AudioCueSection::Motor && time.Scale == 0;
    level_ = std::clamp(rests ? 0 : goal_, level_ - step, level_ + step);
    source_.Volume = level_ * cue_.Volume * volumes_.Gain(cue_);
    if (isLeaving_ && level_ == 0) {
        GetNode().Destroy();
    }
}

}  // namespace Ordovan::Presentation
