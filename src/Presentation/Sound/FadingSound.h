#pragma once

#include <filesystem>

#include "Engine/Audio/AudioSource.h"
#include "Presentation/Sound/GroupVolumes.h"

namespace Ordovan::Presentation {

/// A sound that lasts, such as an engine, the wind or a piece of music: it swells and fades, and never jumps. It
/// begins silent.
///
///     auto& wind = node.AddChild("Wind").Add<FadingSound>(volumes, cue, 2.0f);
///     wind.Loop(clip);
///     wind.FadeTo(1);
///     wind.FadeOut();        // and the node goes when it is silent
class FadingSound : public Engine::Component {
public:
    /// `seconds` from silence to full.
    FadingSound(Engine::Node& node, const GroupVolumes& volumes, const AudioCueDefinition& cue, float seconds);

    void Loop(Engine::AudioClip& clip);
    void Stream(const std::filesystem::path& file, double start = 0);
    /// 1 is as loud as the cue says.
    void FadeTo(float level) { goal_ = level; }
    void FadeOut();

    Engine::AudioSource& Source() const { return source_; }
    const AudioCueDefinition& Cue() const { return cue_; }

    void Update() override;

private:
    const GroupVolumes& volumes_;
    const AudioCueDefinition& cue_;
    Engine::AudioSource& source_;
    float seconds_;
    float level_ = 0;
    float goal_ = 0;
    bool isLeaving_ = false;
};

}  // namespace Ordovan::Presentation
