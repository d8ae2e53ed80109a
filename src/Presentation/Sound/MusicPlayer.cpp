#include "Presentation/Sound/MusicPlayer.h"

#include <string>
#include <vector>

#include "Engine/Scene/Scene.h"
#include "Engine/System/Host.h"

namespace Ordovan::Presentation {

namespace {

constexpr float CrossfadeSeconds = 1.8f;
constexpr double CombatSeconds = 15;

std::vector<const AudioCueDefinition*> Playlist(std::string_view style) {
    std::vector<const AudioCueDefinition*> pieces;
    for (const AudioCueDefinition& cue : AudioDefinitions::All()) {
        if (cue.Section == AudioCueSection::Music && cue.Style == style) {
            pieces.push_back(&cue);
        }
    }
    return pieces;
}

const std::vector<const AudioCueDefinition*>& PiecesOf(MusicMood mood) {
    static const std::array lists{Playlist("PeaceTime"), Playlist("Combat")};
    return lists[static_cast<std::size_t>(mood)];
}

}  // namespace

MusicPlayer::MusicPlayer(Engine::Node& node, const GroupVolumes& volumes, std::filesystem::path folder)
    : Component(node), volumes_(volumes), folder_(std::move(folder)) {}

const AudioCueDefinition& MusicPlayer::Current() const {
    return *PiecesOf(mood_)[static_cast<std::size_t>(places_[static_cast<std::size_t>(mood_)])];
}

void MusicPlayer::Play(MusicMood mood) {
    if (mood != mood_) {
        mood_ = mood;
        // Another piece than last time.
        Skip(1);
    } else if (!playing_) {
        Begin();
    }
}

void MusicPlayer::NoteCombat() {
    combatUntil_ = GetScene().Time().UnscaledNow + CombatSeconds;
    Play(MusicMood::Combat);
}

void MusicPlayer::Skip(int by) {
    const int count = static_cast<int>(PiecesOf(mood_).size());
    int& place = places_[static_cast<std::size_t>(mood_)];
    place = (place + by + count) % count;
    Begin();
}

void MusicPlayer::Begin() {
    FadeOut();
    const AudioCueDefinition& piece = Current();
    // "Music.Combat.3"
    const std::string number(piece.Id.substr(piece.Id.rfind('.') + 1));
    const std::filesystem::path file = folder_ / (std::string(piece.Style) + '_' + number + ".ogg");
    isAwaited_ = !isStopped_ && !Engine::Host::HasFile(file);
    if (!isStopped_ && !isAwaited_) {
        playing_ = GetNode().AddChild("Music").Add<FadingSound>(volumes_, piece, CrossfadeSeconds);
        playing_->Stream(file);
        playing_->FadeTo(1);
    }
}

void MusicPlayer::FadeOut() {
    if (playing_) {
        playing_->FadeOut();
    }
    playing_ = {};
}

void MusicPlayer::SetStopped(bool stopped) {
    if (stopped != isStopped_) {
        isStopped_ = stopped;
        Begin();
    }
}

void MusicPlayer::Update() {
    if (playing_ && !playing_->Source().IsPlaying()) {
        Skip(1);
    } else if (isAwaited_) {
        Begin();
    }
    if (mood_ == MusicMood::Combat && GetScene().Time().UnscaledNow > combatUntil_) {
        Play(MusicMood::Peace);
    }
}

}  // namespace Ordovan::Presentation
