#pragma once

#include <array>

#include "Definitions/AudioDefinitions.h"

namespace Ordovan::Presentation {

/// How loud each kind of sound is now: the game's own mix, times what the player has set. Spoken lines push the music
/// back, and heavy blasts all other effects.
///
///     volumes.SetLevel(AudioGroup::Music, 0.55f);
///     source.Volume = cue.Volume * volumes.Gain(cue);
class GroupVolumes {
public:
    /// 0 to 1; other values are brought there.
    void SetLevel(AudioGroup group, float level);
    float Level(AudioGroup group) const { return groups_[Index(group)].Level; }
    void SetMuted(AudioGroup group, bool muted) { groups_[Index(group)].IsMuted = muted; }
    bool IsMuted(AudioGroup group) const { return groups_[Index(group)].IsMuted; }

    float Gain(AudioGroup group) const;
    /// A blast isn't pushed back by itself.
    float Gain(const AudioCueDefinition& cue) const;

    /// The cue starts now.
    void Note(const AudioCueDefinition& cue);
    void Advance(double seconds);

private:
    struct Group {
        float Level = 1;
        bool IsMuted = false;
    };
    struct Ducking {
        float Gain = 1;
        double SecondsLeft = 0;
    };

    static std::size_t Index(AudioGroup group) { return static_cast<std::size_t>(group); }
    float OwnGain(AudioGroup group) const;

    std::array<Group, 6> groups_;
    Ducking music_;
    Ducking effects_;
};

}  // namespace Ordovan::Presentation
