/*
 * Keeps the one result of a match and settles it in three ways: Tick when bases fall,
 * DecideIfEnded when the match has ended by itself, and Forfeit when a team gives up. Each turns
 * back once result_ is set, so the first decision stands. Start has to come before them, as it
 * notes the time and the teams that have a yard, and AliveTeams counts no others.
 */
#include "Hosting/MatchReferee.h"

#include <algorithm>
#include <set>

#include "Match/Entities/McvConfig.h"
#include "Rules/MatchRules.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

bool HasYard(const std::vector<EntityState>& entities, std::int64_t owner) {
    return std::ranges::any_of(entities, [&](const EntityState& entity) {
        return entity.Key.Kind == EntityKind::Building && entity.Owner == owner && entity.IsAlive() &&
               entity.DefinitionId == McvConfig::YardId;
    });
}

/// The teams of all players whom `accepts` lets through, each once, ascending.
template <typename Test>
std::vector<int> TeamsWhere(const MatchState& state, Test&& accepts) {
    std::set<int> teams;
    for (const RosterEntry& player : state.Roster()) {
        if (player.Participating && accepts(player)) {
            teams.insert(player.Team);
        }
    }
    // The set has put them in order, which the binary search in AliveTeams depends on.
    return {teams.begin(), teams.end()};
}

}  // namespace

void MatchReferee::Start() {
    startedAt_ = rules_.Clock.Now;
    startedTeams_ = TeamsWithYard();
}

std::vector<int> MatchReferee::TeamsWithYard() const {
    const auto entities = rules_.State().SnapshotEntities();
    return TeamsWhere(rules_.State(), [&](const RosterEntry& player) { return HasYard(*entities, player.Owner); });
}

std::vector<int> MatchReferee::AliveTeams() const {
    const auto entities = rules_.State().SnapshotEntities();
    return TeamsWhere(rules_.State(), [&](const RosterEntry& player) {
        return std::ranges::binary_search(startedTeams_, player.Team) &&
               McvConfig::HasYardOrMcv(*entities, player.Owner);
    });
}

void MatchReferee::Tick(std::string_view reason) {
    // With fewer than two teams at the start, at most one could be alive at the first tick, and
    // the match would be over at once.
    if (result_ || !IsContest(rules_.Setup.Kind) || rules_.State().Phase() != MatchPhase::Running ||
        startedTeams_.size() < 2) {
        return;
    }
    const std::vector<int> alive = AliveTeams();
    if (alive.size() <= 1) {
        rules_.Authority.End();
        // One team left wins; if the last bases fell together, the list is empty and 0 makes it a
        // draw.
        Decide(alive.empty() ? 0 : alive.front(), reason);
    }
}

void MatchReferee::DecideIfEnded() {
    // Tick and Forfeit end the match themselves and decide it, so their result must not be
    // replaced here.
    if (result_ || rules_.State().Phase() != MatchPhase::Ended) {
        return;
    }
    // When the time is up, a base on wheels is none: else the beaten would hide one until then.
    const std::vector<int> alive = TeamsWithYard();
    // Only a single team with a yard wins: {3} gives 3, while {1, 3} or none gives a draw.
    if (alive.size() == 1) {
        Decide(alive.front(), "bases");
    } else {
        Decide(0, "timeout");
    }
}

bool MatchReferee::Forfeit(int team) {
    if (result_ || !IsContest(rules_.Setup.Kind) || rules_.State().Phase() != MatchPhase::Running) {
        return false;
    }
    // Whoever still stands wins before those who only once did.
    std::vector<int> candidates = AliveTeams();
    std::erase(candidates, team);
    // Say 1, 2 and 3 started and 1 gives up. If 1 and 3 are alive, 3 wins; if only 1 is, the
    // choice falls back to 2 and 3, and the lower number, 2, wins.
    if (candidates.empty()) {
        candidates = startedTeams_;
        std::erase(candidates, team);
    }
    rules_.Authority.End();
    Decide(candidates.empty() ? 0 : candidates.front(), "abandon");
    return true;
}

void MatchReferee::LetGo(std::int64_t owner, std::string_view reason) {
    // Has to be asked while the player's entities still stand, else everyone would count as
    // beaten. A second call for the same owner changes nothing, as emplace keeps the first entry.
    const bool hasBase = McvConfig::HasYardOrMcv(*rules_.State().SnapshotEntities(), owner);
    departures_.emplace(owner, Departure{ElapsedSeconds(), reason, !hasBase});
}

const Departure* MatchReferee::DepartureOf(std::int64_t owner) const {
    const auto found = departures_.find(owner);
    return found == departures_.end() ? nullptr : &found->second;
}

void MatchReferee::Decide(int winnerTeam, std::string_view reason) {
    // Only a view of the reason is kept, so its text must outlive the referee, as a literal does.
    result_ = {winnerTeam, reason, rules_.Clock.Now};
}

std::optional<MatchVerdict> MatchReferee::VerdictFor(int team) const {
    if (!result_ || !IsContest(rules_.Setup.Kind)) {
        return std::nullopt;
    }
    const MatchOutcome outcome = result_->WinnerTeam == 0      ? MatchOutcome::Draw
                                 : result_->WinnerTeam == team ? MatchOutcome::Victory
                                                               : MatchOutcome::Defeat;
    return MatchVerdict{outcome, std::string(result_->Reason)};
}

double MatchReferee::ElapsedSeconds() const {
    if (!startedAt_) {
        return 0;
    }
    // The decision stops the count: started at 10 and decided at 250, it stays at 240.
    return (result_ ? result_->DecidedAt : rules_.Clock.Now) - *startedAt_;
}

}  // namespace Ordovan::Hosting
