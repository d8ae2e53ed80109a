#pragma once

#include <functional>
#include <optional>
#include <string>

#include "Match/Picture/PlayerPicture.h"
#include "UI/Look/Look.h"

namespace Ordovan::UI {

/// How an outcome is told, wherever it is.
namespace MatchResultPresenter {

/// The key of its text.
std::string_view GetOutcomeTitle(Match::MatchOutcome outcome);
Engine::Color GetOutcomeColor(Match::MatchOutcome outcome);
/// The key of what the button says to whoever hosts the match, and to everybody else.
std::string_view GetRestartButtonText(bool isHost);

}  // namespace MatchResultPresenter

/// A small card over the battlefield: how the match has ended, and a button that plays it again. It shows as long as
/// there is an outcome.
///
///     MatchResult card(look, [this] { Restart(); });
///     card.SetOutcome({.Outcome = Match::MatchOutcome::Victory, .CanRestart = true, .IsHost = true});
class MatchResult {
public:
    struct View {
        std::optional<Match::MatchOutcome> Outcome{};
        bool CanRestart = false;
        /// Everybody else waits for whoever this is.
        bool IsHost = false;
        /// The key of a text. Without one, the card names the winner.
        std::string Reason{};
        /// 0 for none.
        int WinnerTeam = 0;

        bool operator==(const View&) const = default;
    };

    MatchResult(const Look& look, std::function<void()> onRestart);

    void SetOutcome(const View& view);
    bool IsShown() const { return canvas_->IsSelfActive(); }
    Engine::Selectable& RestartButton() const { return restart_; }

private:
    OwnedCanvas canvas_;
    Engine::Image& modal_;
    Phrase& title_;
    Phrase& info_;
    PushButton& restart_;
    View shown_;
};

}  // namespace Ordovan::UI
