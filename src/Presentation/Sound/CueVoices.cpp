#include "Presentation/Sound/CueVoices.h"

#include <algorithm>
#include <tuple>

namespace Ordovan::Presentation {

CueVoices::CueVoices(Engine::Node& node, const GroupVolumes& volumes, int count) : volumes_(volumes) {
    for (int i = 0; i < count; ++i) {
        voices_.push_back({.Source = &node.AddChild("Voice").Add<Engine::AudioSource>()});
    }
}

Engine::AudioSource* CueVoices::Take(const AudioCueDefinition& cue, float volume, double now) {
    const auto rank = [](const Voice& voice) {
        const bool isBusy = voice.Source->IsPlaying();
        return std::tuple(isBusy, isBusy ? voice.Cue->Priority : AudioPriority::Low, voice.StartedAt);
    };
    Voice& voice = *std::ranges::min_element(voices_, {}, rank);
    if (voice.Source->IsPlaying() && voice.Cue->Priority > cue.Priority) {
        return nullptr;
    }
    voice = {voice.Source, &cue, volume, now};
    voice.Source->Volume = volume * volumes_.Gain(cue);
    return voice.Source;
}

void CueVoices::Refresh() {
    for (const Voice& voice : voices_) {
        if (voice.Cue) {
            voice.Source->Volume = voice.Volume * volumes_.Gain(*voice.Cue);
        }
    }
}

}  // namespace Ordovan::Presentation
