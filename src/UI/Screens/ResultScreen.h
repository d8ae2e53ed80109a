#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Match/Picture/PlayerPicture.h"
#include "Match/Progress/LocalProgress.h"
#include "UI/Look/Look.h"

namespace Ordovan::UI {

/// How a match went.
struct MatchReport {
    struct Reward {
        Match::LocalAwardStatus Status{};
        std::int64_t Xp = 0;
        int LevelBefore = 0;
        int LevelAfter = 0;
    };

    Match::MatchKind Kind{};
    /// Lessons and sandboxes have none.
    std::optional<Match::MatchVerdict> Verdict{};
    double Seconds = 0;
    Match::Score Score{};
    std::optional<Reward> Earned{};
    /// The text on why progress can't be kept; empty when it is.
    std::string_view Trouble{};
    /// A server has decided it.
    bool IsOnline = false;
    /// How others have left it, a line each.
    std::vector<std::string> Departures{};
};

/// Tells how the match ended, over the battlefield as it was left. Enter plays on, Escape leads to the lobby.
class ResultScreen {
public:
    struct Actions {
        /// With the same others, if there were any. None when they can't be reached.
        std::function<void()> PlayAgain;
        /// What the player has reached on this machine.
        std::function<void()> OpenProfile;
        /// The same on the server, after a match with others.
        std::function<void()> OpenProgress;
        /// Only after a lesson: a first real opponent.
        std::function<void()> PlayOn;
        std::function<void()> Leave;
    };

    ResultScreen(const Look& look, const MatchReport& report, Actions actions);
    ResultScreen(const ResultScreen&) = delete;

    /// Not while a window lies over it.
    void SetShown(bool shown) { canvas_->SetActive(shown); }
    /// Each frame.
    void Update(float seconds);

private:
    void AddTexts(const Look& look, Engine::Element& panel, const MatchReport& report);

    OwnedCanvas canvas_;
    Actions actions_;
    /// The player may have fought until just now: what they press first isn't meant for this.
    float deafSeconds_ = 1.2f;
};

}  // namespace Ordovan::UI
