#include "Presentation/Sound/GroupVolumes.h"

#include <algorithm>

namespace Ordovan::Presentation {

namespace {

/// By AudioGroup.
constexpr std::array<float, 6> Mix{0.85f, 0.55f, 0.9f, 0.8f, 0.6f, 0.8f};

/// How something is pushed back, and for how long. Attack and release are seconds for the way from 0 to 1.
struct Push {
    float Gain;
    float Attack;
    float Release;
    double Seconds;
};
constexpr Push ByVoices{0.35f, 0.15f, 0.7f, 2.2};
constexpr Push ByBlasts{0.6f, 0.05f, 0.6f, 1.2};

float Approach(float value, float goal, float step) {
    return value < goal ? std::min(value + step, goal) : std::max(value - step, goal);
}

template <typename Ducking>
void Move(Ducking& ducking, const Push& push, double seconds) {
    const bool isPushed = ducking.SecondsLeft > 0;
    const auto step = static_cast<float>(seconds) / (isPushed ? push.Attack : push.Release);
    ducking.Gain = Approach(ducking.Gain, isPushed ? push.Gain : 1, step);
    ducking.SecondsLeft -= seconds;
}

}  // namespace

void GroupVolumes::SetLevel(AudioGroup group, float level) {
    // Also what is no number becomes silence.
    groups_[Index(group)].Level = level > 0 ? std::min(level, 1.0f) : 0;
}

float GroupVolumes::OwnGain(AudioGroup group) const {
    const Group& settings = groups_[Index(group)];
    return settings.IsMuted ? 0 : settings.Level * Mix[Index(group)];
}

float GroupVolumes::Gain(AudioGroup group) const {
    const float pushed = group == AudioGroup::Music ? music_.Gain : group == AudioGroup::Sfx ? effects_.Gain : 1;
    return OwnGain(AudioGroup::Master) * (group == AudioGroup::Master ? 1 : OwnGain(group) * pushed);
}

float GroupVolumes::Gain(const AudioCueDefinition& cue) const {
    return Gain(cue.Group) / (cue.Heavy ? effects_.Gain : 1);
}

void GroupVolumes::Note(const AudioCueDefinition& cue) {
    if (cue.Group == AudioGroup::Voice) {
        music_.SecondsLeft = ByVoices.Seconds;
    }
    if (cue.Heavy) {
        effects_.SecondsLeft = ByBlasts.Seconds;
    }
}

void GroupVolumes::Advance(double seconds) {
    Move(music_, ByVoices, seconds);
    Move(effects_, ByBlasts, seconds);
}

}  // namespace Ordovan::Presentation
