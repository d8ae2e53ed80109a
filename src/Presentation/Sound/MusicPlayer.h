#pragma once

#include <array>
#include <filesystem>

#include "Presentation/Sound/FadingSound.h"

namespace Ordovan::Presentation {

enum class MusicMood : std::uint8_t { Peace, Combat };

/// Plays one piece after another, of the mood that the game is in. Each fight draws the piece that it begins with;
/// after it, the peaceful one goes on where it was. The player may skip pieces, or stop the music.
///
///     music.Play(MusicMood::Peace);
///     music.NoteCombat();             // at each shot: combat music until it has been quiet for a while
class MusicPlayer : public Engine::Component {
public:
    /// A piece is a file such as "Combat_3.ogg".
    MusicPlayer(Engine::Node& node, const GroupVolumes& volumes, std::filesystem::path folder);

    /// Nothing changes when that mood is playing.
    void Play(MusicMood mood);
    void NoteCombat();

    // They start music that was stopped, too.
    void Next() { Choose(1); }
    void Previous() { Choose(-1); }
    void SetStopped(bool stopped);
    bool IsStopped() const { return isStopped_; }
    /// The piece that plays, or would if the music weren't stopped.
    const AudioCueDefinition& Current() const;

    void Update() override;

private:
    /// The pieces of a mood.
    struct Playlist {
        /// Which one is on.
        int Place = 0;
        /// Seconds of it that have been heard.
        double Heard = 0;
    };

    Playlist& List() { return lists_[static_cast<std::size_t>(mood_)]; }
    double Now() const;
    void Choose(int by);
    void Skip(int by);
    /// Goes on with the piece that is on.
    void Begin();
    void FadeOut();

    const GroupVolumes& volumes_;
    std::filesystem::path folder_;
    MusicMood mood_ = MusicMood::Peace;
    std::array<Playlist, 2> lists_{};
    double begunAt_ = 0;
    /// After a piece that could not be read, the next one waits a little.
    double retryAt_ = 0;
    Engine::Handle<FadingSound> playing_;
    /// When the last fight counts as over, on the scene's unscaled clock.
    double combatUntil_ = 0;
    bool isStopped_ = false;
    /// A browser still fetches the piece.
    bool isAwaited_ = false;
};

}  // namespace Ordovan::Presentation
