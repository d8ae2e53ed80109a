#include "Presentation/Sound/MusicPlayer.h"

#include <random>
#include <string>
#include <vector>

#include "Engine/Scene/Scene.h"
#include "Engine/System/Host.h"

namespace Ordovan::Presentation {

namespace {

constexpr float CrossfadeSeconds = 1.8f;
constexpr double CombatSeconds = 15;
/// No piece is so short: its file can't be read.
constexpr double ShortestPiece = 1;
constexpr double RetrySeconds = 10;

std::vector<const AudioCueDefinition*> ListPieces(std::string_view style) {
    std::vector<const AudioCueDefinition*> pieces;
    for (const AudioCueDefinition& cue : AudioDefinitions::All()) {
        if (cue.Section == AudioCueSection::Music && cue.Style == style) {
            pieces.push_back(&cue);
        }
    }
    return pieces;
}

const std::vector<const AudioCueDefinition*>& PiecesOf(MusicMood mood) {
    static const std::array lists{ListPieces("PeaceTime"), ListPieces("Combat")};
    return lists[static_cast<std::size_t>(mood)];
}

}  // namespace

MusicPlayer::MusicPlayer(Engine::Node& node, const GroupVolumes& volumes, std::filesystem::path folder)
    : Component(node), volumes_(volumes), folder_(std::move(folder)) {}

const AudioCueDefinition& MusicPlayer::Current() const {
    return *PiecesOf(mood_)[static_cast<std::size_t>(lists_[static_cast<std::size_t>(mood_)].Place)];
}

void MusicPlayer::Play(MusicMood mood) {
    if (mood != mood_) {
        FadeOut();
        mood_ = mood;
        if (mood == MusicMood::Combat) {
            // Not every fight sounds like the one before.
            List() = {.Place = static_cast<int>(std::random_device{}() % PiecesOf(mood).size())};
        }
        Begin();
    } else if (!playing_) {
        Begin();
    }
}

void MusicPlayer::NoteCombat() {
    combatUntil_ = Now() + CombatSeconds;
    Play(MusicMood::Combat);
}

double MusicPlayer::Now() const {
    return GetScene().Time().UnscaledNow;
}

void MusicPlayer::Choose(int by) {
    isStopped_ = false;
    Skip(by);
}

void MusicPlayer::Skip(int by) {
    const int count = static_cast<int>(PiecesOf(mood_).size());
    FadeOut();
    List() = {.Place = (List().Place + by + count) % count};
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
        playing_->Stream(file, List().Heard);
        begunAt_ = Now();
        playing_->FadeTo(1);
    }
}

void MusicPlayer::FadeOut() {
    if (playing_) {
        playing_->FadeOut();
        List().Heard += Now() - begunAt_;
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
    if (playing_ && !playing_->Source().IsPlaying() && Now() >= retryAt_) {
        retryAt_ = Now() + (Now() - begunAt_ < ShortestPiece ? RetrySeconds : 0);
        Skip(1);
    } else if (isAwaited_) {
        Begin();
    }
    if (mood_ == MusicMood::Combat && Now() > combatUntil_) {
        Play(MusicMood::Peace);
    }
}

}  // namespace Ordovan::Presentation
