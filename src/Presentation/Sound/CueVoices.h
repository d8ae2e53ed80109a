#pragma once

#include <vector>

#include "Engine/Audio/AudioSource.h"
#include "Presentation/Sound/GroupVolumes.h"

namespace Ordovan::Presentation {

/// A few sources that play cues in turn. When all are busy, the least important one that has played longest makes room,
/// unless all are more important than the newcomer.
class CueVoices {
public:
    CueVoices(Engine::Node& node, const GroupVolumes& volumes, int count);

    /// Null when nothing may make room. Otherwise the source is set up but for its place, and you play it.
    Engine::AudioSource* Take(const AudioCueDefinition& cue, float volume, double now);
    /// Lets them follow the volumes.
    void Refresh();

private:
    struct Voice {
        Engine::AudioSource* Source = nullptr;
        const AudioCueDefinition* Cue = nullptr;
        float Volume = 0;
        double StartedAt = 0;
    };

    const GroupVolumes& volumes_;
    std::vector<Voice> voices_;
};

}  // namespace Ordovan::Presentation
