// A battle from its first picture to the result.

#include "Bootstrap/Shell.h"

#include <chrono>

#include "Bootstrap/MatchTerms.h"
#include "UI/Language/Language.h"
#include "UI/Language/Players.h"

namespace Ordovan::Bootstrap {
namespace {

/// The player sees the last building fall before they are told what it means.
constexpr double ResultDelay = 2.5;

bool IsOver(Match::PlayedMatch& match) {
    const Match::TrainingLesson* lesson = match.Lesson();
    return match.Picture()->Phase == Match::MatchPhase::Ended || (lesson && lesson->IsOver());
}

std::int64_t UtcDay() {
    using namespace std::chrono;
    return floor<days>(system_clock::now()).time_since_epoch().count();
}

}  // namespace

Shell::Fight::Fight(Shell& shell, Owned<Bootstrap::Battle> battle, const Recipe& recipe)
    : Again(recipe),
      Battle(std::move(battle)),
      Listening{Battle->RestartWanted.Subscribe([this, &shell] { shell.Play(*Again); }),
                Battle->SettingsWanted.Subscribe([&shell] { shell.OpenSettings(); }),
                Battle->LeaveWanted.Subscribe([this, &shell] { shell.Leave(*this); }),
                UI::LanguageChanged().Subscribe([this, &shell] {
                    if (Result) {
                        shell.ShowResult(*this);
                    }
                })} {
    // Whoever is losing must not escape the defeat.
    Battle->CanRestart = Again && !Match::IsContest(Again->Kind);
    // What is won online is kept by the server.
    Battle->SaveTrouble = [this, &shell] {
        return Battle->Match().IsOnline() ? std::string_view() : shell.SaveTrouble();
    };
    Battle->AreSettingsOpen = [&shell] { return shell.settings_ && shell.settings_->IsOpen(); };
}

void Shell::Follow(Fight& fight) {
    Match::PlayedMatch& match = fight.Battle->Match();
    if (match.Connection() == Match::ConnectionState::Lost) {
        // The server has signed the player out. As soon as they sign in again, they find back.
        OnlineLobby::LeaveMatchBehind(stage_.Graphics.Stored);
        ReturnToFriends({});
        return;
    }
    const Networking::PrivateRoom* room = online_->Room();
    if (fight.Result && !match.Picture()->Verdict && room && room->Current() && room->Current()->Match &&
        room->Current()->Match->Stamp == match.Picture()->View->Stamp) {
        // Only the server was away, and the match goes on.
        ReturnToFriends(room->Current()->Mode);
        return;
    }
    if (fight.Result && fight.Over->IsSignedIn != online_->IsSignedIn()) {
        ShowResult(fight);
    }
    if (fight.Result) {
        fight.Result->SetShown(!profile_ || !profile_->IsOpen());
        fight.Result->Update(static_cast<float>(GetScene().Time().UnscaledDelta));
    } else {
        KeepLesson(match.Lesson());
        if (IsOver(match)) {
            HandleEnd(fight);
        }
    }
}

void Shell::HandleEnd(Fight& fight) {
    if (!fight.Over) {
        // At once: the player may close the game before they are told.
        Match::PlayedMatch& match = fight.Battle->Match();
        const bool waits = match.Picture()->Kind == Match::MatchKind::Normal && !match.IsOnline();
        fight.Over = {.Earned = CollectReward(match), .ResultAt = Now() + (waits ? ResultDelay : 0)};
        fight.Battle->OpenMenu(false);
        if (match.IsOnline()) {
            OnlineLobby::ForgetMatch(stage_.Graphics.Stored);
            if (Networking::PrivateRoom* room = online_->Room()) {
                // Whom the server has thrown out learns that with the result.
                room->PutAside();
            }
        }
    }
    if (fight.IsGivenUp || Now() >= fight.Over->ResultAt) {
        ShowResult(fight);
    }
}

std::optional<UI::MatchReport::Reward> Shell::CollectReward(Match::PlayedMatch& match) {
    const auto result = match.TryCreateAwardResult(UtcDay());
    if (!result) {
        return std::nullopt;
    }
    UI::MatchReport::Reward reward{.LevelBefore = store_.Progress().Level()};
    reward.Status = store_.Award(*result, reward.Xp);
    reward.LevelAfter = store_.Progress().Level();
    return reward;
}

void Shell::KeepLesson(const Match::TrainingLesson* lesson) {
    if (lesson && lesson->Snapshot().Completed()) {
        store_.CompleteTraining();
    }
}

void Shell::ShowResult(Fight& fight) {
    const auto picture = fight.Battle->Match().Picture();
    const bool isOnline = fight.Battle->Match().IsOnline();
    fight.Over->IsSignedIn = online_->IsSignedIn();
    const bool isDismissed = isOnline && !fight.Over->IsSignedIn;
    fight.Battle->ShowsPanels = false;
    std::function<void()> playAgain;
    if (fight.Again) {
        playAgain = [this, request = *fight.Again, blitz = fight.Battle->Match().CaptureBlitzReplay()] {
            Play(blitz ? RequestOf(*blitz) : OnAnotherMap(request));
        };
    } else if (fight.Over->IsSignedIn) {
        playAgain = [this] { MeetFriendsAgain(); };
    }
    fight.Result.emplace(look_,
                         UI::MatchReport{.Kind = picture->Kind,
                                         .Verdict = picture->Verdict,
                                         .Seconds = picture->ElapsedSeconds,
                                         .Score = picture->Score,
                                         .Earned = fight.Over->Earned,
                                         .Trouble = isDismissed ? "account_dismissed" : fight.Battle->SaveTrouble(),
                                         .IsOnline = isOnline,
                                         .Departures = UI::AbsenceTexts(*picture)},
                         UI::ResultScreen::Actions{
                             .PlayAgain = std::move(playAgain),
                             .OpenProfile = [this] { OpenProfile(); },
                             .OpenProgress =
                                 [this, ended = picture->Verdict ? std::optional(picture->View->Stamp) : std::nullopt] {
                                     // A match whose end nobody knows may never be counted.
                                     Friends().OpenProgress(ended);
                                 },
                             .PlayOn =
                                 [this] {
                                     UI::MatchChoice first = choice_;
                                     first.Kind = Match::MatchKind::Normal;
                                     first.Difficulty = "easy";
                                     Play(RequestOf(first));
                                 },
                             .Leave = [this] { ShowLobby(); }});
}

void Shell::Leave(Fight& fight) {
    Match::PlayedMatch& match = fight.Battle->Match();
    const Match::TrainingLesson* lesson = match.Lesson();
    if (lesson && lesson->Snapshot().Completed()) {
        HandleEnd(fight);
    } else if (match.IsOnline() && !fight.Over) {
        LeaveServer(match);
    } else if (Match::IsContest(match.Picture()->Kind)) {
        if (!fight.Over) {
            match.Forfeit();
        }
        fight.Battle->OpenMenu(false);
        fight.IsGivenUp = true;
    } else {
        ShowLobby();
    }
}

void Shell::LeaveServer(Match::PlayedMatch& match) {
    if (match.Connection() == Match::ConnectionState::Elsewhere) {
        // They play on there.
        ShowLobby();
        return;
    }
    match.Forfeit();
    next_ = [this, left = match.Picture()->View->Stamp] {
        OpenLobby();
        Lobby& lobby = std::get<Lobby>(shown_);
        lobby.Left = left;
        lobby.Screen.TellLeftOnline();
    };
}

}  // namespace Ordovan::Bootstrap
