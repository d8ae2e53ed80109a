#pragma once

// Decides when a match is over and who has won: once, and never again.

#include <cstdint>
#include <map>
#include <optional>
#include <string_view>
#include <vector>

#include "Match/Picture/PlayerPicture.h"

namespace Ordovan::Rules {
struct MatchRules;
}  // namespace Ordovan::Rules

namespace Ordovan::Hosting {

struct MatchResult {
    /// 0 is a draw.
    int WinnerTeam = 0;
    /// "bases", "timeout" or "abandon".
    std::string_view Reason;
    /// Seconds of the match clock.
    double DecidedAt = 0;
};

/// How a player has left the match, which goes on without them.
struct Departure {
    /// Seconds from the start.
    double After = 0;
    /// As in MatchVerdict.
    std::string_view Reason;
    /// The player had already lost all bases, and only watched the others.
    bool WasBeaten = false;
};

class MatchReferee {
public:
    explicit MatchReferee(Rules::MatchRules& rules) : rules_(rules) {}

    /// The match has begun: those who have a base now can lose it.
    void Start();
    /// Once a second: ends the match when only one team is left with a base. `reason` is why the others have none.
    void Tick(std::string_view reason = "bases");
    /// The match may have ended by itself, at its deadline.
    void DecideIfEnded();
    /// The team gives up. Only in a running Normal or Blitz match.
    bool Forfeit(int team);

    /// The player has lost, and the others play on without them.
    void LetGo(std::int64_t owner, std::string_view reason);
    /// Null for those who are still in the match.
    const Departure* DepartureOf(std::int64_t owner) const;

    const std::optional<MatchResult>& Result() const { return result_; }
    /// What the result means for one team. None for lessons and sandboxes: they are neither won nor lost.
    std::optional<Match::MatchVerdict> VerdictFor(int team) const;
    /// Time from the start to now, or to the decision.
    double ElapsedSeconds() const;

private:
    std::vector<int> TeamsWithYard() const;
    /// Of the teams that started, those who can still build. Ascending.
    std::vector<int> AliveTeams() const;
    void Decide(int winnerTeam, std::string_view reason);

    Rules::MatchRules& rules_;
    std::vector<int> startedTeams_;
    std::optional<double> startedAt_;
    std::optional<MatchResult> result_;
    std::map<std::int64_t, Departure> departures_;
};

}  // namespace Ordovan::Hosting
