#include "Hosting/Multiplayer/MultiplayerMatchHost.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <utility>

#include "Base/Errors.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

void CheckPlayers(const std::vector<RosterEntry>& roster) {
    int humans = 0;
    std::set<int> teams;
    for (const RosterEntry& player : roster) {
        const bool isHuman = player.Namespace == ActorNamespace::Human;
        if (!player.Participating || isHuman != (player.Owner > 0)) {
            throw ArgumentError("Invalid admitted roster.", "roster");
        }
        humans += isHuman ? 1 : 0;
        teams.insert(player.Team);
    }
    if (humans < MultiplayerMatchHost::MinHumans || humans > MultiplayerMatchHost::MaxHumans || teams.size() < 2) {
        throw ArgumentError("Two to four humans and at least two opposing teams required.", "roster");
    }
}

MatchSetup CheckedSetup(MatchSetup setup) {
    setup.Check();
    CheckPlayers(setup.Roster);
    return setup;
}

/// Whether all humans are on the same side.
bool IsCooperative(const std::vector<RosterEntry>& roster) {
    std::set<int> teams;
    for (const RosterEntry& player : roster) {
        if (player.Namespace == ActorNamespace::Human) {
            teams.insert(player.Team);
        }
    }
    return teams.size() == 1;
}

OnlineRewardOutcome OutcomeOf(const MatchVerdict& verdict) {
    switch (verdict.Outcome) {
        case MatchOutcome::Victory:
            return OnlineRewardOutcome::Win;
        case MatchOutcome::Defeat:
            return OnlineRewardOutcome::Loss;
        default:
            return OnlineRewardOutcome::Draw;
    }
}

}  // namespace

MultiplayerMatchHost::MultiplayerMatchHost(std::shared_ptr<const MapBlueprint> blueprint,
                                           std::vector<RosterEntry> roster, MatchOptions options)
    : match_(CheckedSetup(
          {.Blueprint = std::move(blueprint), .Roster = std::move(roster), .Options = std::move(options)})) {
    for (const RosterEntry& player : match_.Rules().Setup.Roster) {
        if (player.Namespace == ActorNamespace::Human) {
            places_.try_emplace(player.Owner, match_, player.Owner);
        }
    }
}

HumanSeat* MultiplayerMatchHost::Connect(std::int64_t authenticatedOwner) {
    const auto place = places_.find(authenticatedOwner);
    if (place == places_.end() || match_.IsAdvancing()) {
        return nullptr;
    }
    place->second.IsConnected = place->second.HasCome = true;
    place->second.Seat.Return();
    return &place->second.Seat;
}

void MultiplayerMatchHost::Disconnect(std::int64_t owner) {
    const auto place = places_.find(owner);
    if (place != places_.end() && !match_.IsAdvancing()) {
        place->second.IsConnected = false;
    }
}

bool MultiplayerMatchHost::IsConnected(std::int64_t owner) const {
    const auto place = places_.find(owner);
    return place != places_.end() && place->second.IsConnected;
}

bool MultiplayerMatchHost::Start() {
    return std::ranges::all_of(places_, [](const auto& place) { return place.second.IsConnected; }) &&
           StartWithoutMissing();
}

bool MultiplayerMatchHost::StartWithoutMissing() {
    if (match_.IsAdvancing() || !match_.Start()) {
        return false;
    }
    for (const auto& [owner, place] : places_) {
        if (!place.HasCome) {
            Forfeit(owner, "absent");
        }
    }
    return true;
}

bool MultiplayerMatchHost::Forfeit(std::int64_t owner, std::string_view reason) {
    const auto place = places_.find(owner);
    if (match_.IsAdvancing() || match_.Rules().State().Phase() != MatchPhase::Running || place == places_.end() ||
        DepartureOf(owner)) {
        return false;
    }
    place->second.Seat.Close();
    match_.EliminateOwner(owner, reason);
    return true;
}

AdvanceReport MultiplayerMatchHost::Advance(double elapsed) {
    if (match_.IsAdvancing()) {
        return {FrameStatus::Reentrant, elapsed, 0};
    }
    if (!(elapsed >= 0 && std::isfinite(elapsed))) {
        return {FrameStatus::InvalidElapsedTime, elapsed, 0};
    }
    const double played = std::min(elapsed, match_.Rules().Setup.Options.MaxFrameSeconds);
    match_.Advance(played, elapsed - played);
    return {FrameStatus::Advanced, elapsed, played};
}

std::optional<OnlineMatchFacts> MultiplayerMatchHost::FactsFor(std::int64_t owner) const {
    const auto place = places_.find(owner);
    if (place == places_.end()) {
        return std::nullopt;
    }
    const HumanSeat& seat = place->second.Seat;
    const MatchReferee& referee = match_.Referee();
    const Departure* departure = referee.DepartureOf(owner);
    if (departure && departure->WasBeaten) {
        // There was nothing left to give up: they share the result of their team.
        departure = nullptr;
    }
    const auto verdict = referee.VerdictFor(seat.Team());
    if (!departure && !verdict) {
        return std::nullopt;
    }
    return OnlineMatchFacts{
        .AuthoritativeOnline = true,
        .Kind = match_.Rules().Setup.Kind,
        .Mode = IsCooperative(match_.Rules().Setup.Roster) ? OnlineRewardMode::CoopAi : OnlineRewardMode::Pvp,
        .Outcome = departure ? OnlineRewardOutcome::Forfeit : OutcomeOf(*verdict),
        .ElapsedSeconds = departure ? departure->After : referee.ElapsedSeconds(),
        .AcceptedActions = seat.Feedback().AcceptedActions()};
}

}  // namespace Ordovan::Hosting
