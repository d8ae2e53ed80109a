#pragma once

#include <map>

#include "Base/RandomStream.h"
#include "Presentation/Sound/ClipLibrary.h"
#include "Presentation/Sound/CueVoices.h"
#include "Presentation/Sound/MusicPlayer.h"

namespace Ordovan::Presentation {

/// All that the game lets be heard, for as long as it runs: cues by the names of AudioDefinitions, music, and their
/// volumes. What belongs to a match is heard through BattleSound.
///
///     auto& audio = scene.Root().AddChild("Sound").Add<AudioManager>(Engine::AssetFolder());
///     audio.PlayCue("UiClick");
///     audio.Volumes.SetLevel(AudioGroup::Music, 0.55f);
class AudioManager final : public Engine::Component {
public:
    /// After all who ask for sounds.
    static constexpr int Order = 90;

    AudioManager(Engine::Node& node, const std::filesystem::path& assets);

    /// Everywhere. Answers how many seconds it lasts: none when it was heard a moment ago, or can't be heard now.
    double PlayCue(std::string_view id, Faction speaker = Faction::Vanguard);
    /// Whether it was heard so long ago that it may be heard again `seconds` from now.
    bool IsDue(std::string_view id, double seconds) const;
    /// Plays the cue at a place in the world, unless that is too far from the ears.
    double PlayCue(std::string_view id, const Engine::Vector3& place);
    /// An endless cue below the node; it begins silent. One with a range is heard from there, others everywhere. None
    /// when there is no recording.
    Engine::Handle<FadingSound> AddLoop(Engine::Node& node, std::string_view id, float fadeSeconds);

    GroupVolumes Volumes;
    ClipLibrary Clips;
    MusicPlayer& Music;

    void LateUpdate() override;

private:
    /// It is heard less, the farther it is.
    void Place(Engine::AudioSource& source, const AudioCueDefinition& cue);
    Engine::AudioClip* Choose(const AudioCueDefinition& cue, Faction speaker);
    double Play(CueVoices& voices, const AudioCueDefinition& cue, Faction speaker, const Engine::Vector3* place);
    bool IsWithinHearing(const AudioCueDefinition& cue, const Engine::Vector3& place);
    /// Too many small sounds at once are only noise.
    bool IsCrowded(const AudioCueDefinition& cue);

    double Now() const;

    CueVoices flat_;
    CueVoices placed_;
    RandomStream random_{0x853C49E6};
    /// When each cue was last played everywhere.
    std::map<const AudioCueDefinition*, double> heardAt_;
    std::map<float, std::shared_ptr<const Engine::Rolloff>> rolloffs_;
    double windowStart_ = 0;
    int playsInWindow_ = 0;
};

}  // namespace Ordovan::Presentation
