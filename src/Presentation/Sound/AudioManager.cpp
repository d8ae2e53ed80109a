#include "Presentation/Sound/AudioManager.h"

#include <algorithm>

#include "Engine/Audio/AudioMixer.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr int FlatVoices = 8;
constexpr int PlacedVoices = 16;
/// For cues without a range of their own. A sound farther away than its range doesn't begin at all.
constexpr float UsualRange = 140;
/// Up to here, a sound is as loud as it can be.
constexpr float NearDistance = 15;

constexpr double WindowSeconds = 0.2;
constexpr int MostPlaysInWindow = 8;

/// No two shots are quite the same.
constexpr double PitchSpread = 0.06;
constexpr double VolumeSpread = 0.08;

float RangeOf(const AudioCueDefinition& cue) {
    return cue.Range > 0 ? cue.Range : UsualRange;
}

/// Fades with the distance as in nature, but down to nothing where the range ends.
float GainAt(float distance, float range) {
    if (distance <= NearDistance) {
        return 1;
    }
    return NearDistance / distance * (range - distance) / (range - NearDistance);
}

std::shared_ptr<const Rolloff> MakeRolloff(float range) {
    constexpr int Steps = 20;
    Rolloff rolloff{.MaxDistance = range, .Gains = {}};
    for (int i = 0; i <= Steps; ++i) {
        rolloff.Gains.push_back(GainAt(range * static_cast<float>(i) / Steps, range));
    }
    return std::make_shared<const Rolloff>(std::move(rolloff));
}

}  // namespace

AudioManager::AudioManager(Node& node, const std::filesystem::path& assets)
    : Component(node),
      Clips(assets / "sounds"),
      Music(node.AddChild("Music").Add<MusicPlayer>(Volumes, assets / "music")),
      flat_(node.AddChild("Everywhere"), Volumes, FlatVoices),
      placed_(node.AddChild("Placed"), Volumes, PlacedVoices) {}

double AudioManager::Now() const {
    return GetScene().Time().UnscaledNow;
}

double AudioManager::PlayCue(std::string_view id, Faction speaker) {
    const AudioCueDefinition* cue = AudioDefinitions::TryGet(id);
    if (!cue || !IsDue(id, 0)) {
        return 0;
    }
    heardAt_[cue] = Now();
    return Play(flat_, *cue, speaker, nullptr);
}

bool AudioManager::IsDue(std::string_view id, double seconds) const {
    const auto before = heardAt_.find(AudioDefinitions::TryGet(id));
    return before == heardAt_.end() || Now() + seconds >= before->second + before->first->Cooldown;
}

double AudioManager::PlayCue(std::string_view id, const Vector3& place) {
    const AudioCueDefinition* cue = AudioDefinitions::TryGet(id);
    if (!cue || !IsWithinHearing(*cue, place) || IsCrowded(*cue)) {
        return 0;
    }
    return Play(placed_, *cue, Faction::Vanguard, &place);
}

double AudioManager::Play(CueVoices& voices, const AudioCueDefinition& cue, Faction speaker, const Vector3* place) {
    AudioClip* const clip = Choose(cue, speaker);
    if (!clip) {
        return 0;
    }
    const auto vary = [&](double spread) {
        return cue.Group == AudioGroup::Sfx ? static_cast<float>(1 + spread * (2 * random_.Fraction() - 1)) : 1;
    };
    const float pitch = cue.Pitch * vary(PitchSpread);
    const float volume = cue.Volume * vary(VolumeSpread);
    AudioSource* const source = voices.Take(cue, volume, Now());
    if (!source) {
        return 0;
    }
    Volumes.Note(cue);
    source->Clip = *clip;
    source->Pitch = pitch;
    if (place) {
        source->GetNode().SetPosition(*place);
        Place(*source, cue);
    }
    source->Play();
    return clip->Seconds() / pitch;
}

AudioClip* AudioManager::Choose(const AudioCueDefinition& cue, Faction speaker) {
    const int number = cue.SourceVariants > 1 ? random_.Inclusive(0, cue.SourceVariants - 1) : 0;
    return Clips.Find(cue, number, speaker);
}

void AudioManager::Place(AudioSource& source, const AudioCueDefinition& cue) {
    std::shared_ptr<const Rolloff>& rolloff = rolloffs_[RangeOf(cue)];
    if (!rolloff) {
        rolloff = MakeRolloff(RangeOf(cue));
    }
    source.Placed = true;
    source.Distance = rolloff;
    source.Radius = NearDistance;
}

bool AudioManager::IsWithinHearing(const AudioCueDefinition& cue, const Vector3& place) {
    const Node* ears = GetScene().Shared<AudioMixer>().Listener();
    return !ears || glm::distance(ears->Position(), place) < std::min(RangeOf(cue), UsualRange);
}

bool AudioManager::IsCrowded(const AudioCueDefinition& cue) {
    if (Now() >= windowStart_ + WindowSeconds) {
        windowStart_ = Now();
        playsInWindow_ = 0;
    }
    return cue.Priority == AudioPriority::Low && ++playsInWindow_ > MostPlaysInWindow;
}

Handle<FadingSound> AudioManager::AddLoop(Node& node, std::string_view id, float fadeSeconds) {
    const AudioCueDefinition* cue = AudioDefinitions::TryGet(id);
    AudioClip* const clip = cue ? Clips.Find(*cue, 0) : nullptr;
    if (!clip) {
        return {};
    }
    auto& loop = node.AddChild(std::string(id)).Add<FadingSound>(Volumes, *cue, fadeSeconds);
    if (cue->Range > 0) {
        Place(loop.Source(), *cue);
    }
    loop.Loop(*clip);
    return loop;
}

void AudioManager::LateUpdate() {
    Volumes.Advance(GetScene().Time().UnscaledDelta);
    flat_.Refresh();
    placed_.Refresh();
}

}  // namespace Ordovan::Presentation
