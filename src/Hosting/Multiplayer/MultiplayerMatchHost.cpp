#include "Hosting/Multiplayer/MultiplayerMatchHost.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <utility>

#include "Base/Errors.h"

namespace Ordovan::Hosting {

using namespace Core;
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

}  // namespace

MultiplayerMatchHost::MultiplayerMatchHost(std::shared_ptr<const MapBlueprint> blueprint,
                                           std::vector<RosterEntry> roster, MatchOptions options)
    : setup_(CheckedSetup(
          {.Blueprint = std::move(blueprint), .Roster = std::move(roster), .Options = std::move(options)})),
      match_(setup_) {
    for (const RosterEntry& player : setup_.Roster) {
        if (player.Namespace == ActorNamespace::Human) {
            seats_[player.Owner];
        }
    }
}

MultiplayerMatchHost::~MultiplayerMatchHost() {
    Retire();
}

std::shared_ptr<MultiplayerRecipient> MultiplayerMatchHost::ConnectHuman(std::int64_t authenticatedOwner) {
    const auto found = seats_.find(authenticatedOwner);
    if (found == seats_.end() || found->second.HasForfeited || match_.IsAdvancing() || match_.IsRetired() ||
        match_.Rules().State().Phase() == MatchPhase::Ended) {
        return nullptr;
    }
    Seat& seat = found->second;
    Vacate(seat);
    seat.Player = std::make_shared<MultiplayerRecipient>(match_, authenticatedOwner);
    return seat.Player;
}

void MultiplayerMatchHost::Vacate(Seat& seat) {
    if (const auto player = std::exchange(seat.Player, nullptr)) {
        player->Disconnect();
    }
}

bool MultiplayerMatchHost::Disconnect(MultiplayerRecipient& player) {
    const auto seat = seats_.find(player.Owner());
    if (match_.IsAdvancing() || seat == seats_.end() || seat->second.Player.get() != &player) {
        return false;
    }
    Vacate(seat->second);
    return true;
}

bool MultiplayerMatchHost::Start() {
    return !match_.IsAdvancing() && std::ranges::all_of(seats_, [](const auto& entry) {
        const auto& player = entry.second.Player;
        return player && player->IsReady();
    }) && match_.Start();
}

bool MultiplayerMatchHost::Forfeit(std::int64_t owner) {
    const auto seat = seats_.find(owner);
    if (match_.IsAdvancing() || match_.Rules().State().Phase() != MatchPhase::Running || seat == seats_.end() ||
        seat->second.HasForfeited) {
        return false;
    }
    Vacate(seat->second);
    seat->second.HasForfeited = true;
    match_.EliminateOwner(owner);
    return true;
}

bool MultiplayerMatchHost::HasForfeited(std::int64_t owner) const {
    const auto seat = seats_.find(owner);
    return seat != seats_.end() && seat->second.HasForfeited;
}

AdvanceReport MultiplayerMatchHost::Advance(double elapsed) {
    if (match_.IsAdvancing()) {
        return {FrameStatus::Reentrant, elapsed, 0};
    }
    if (!(elapsed >= 0 && std::isfinite(elapsed))) {
        return {FrameStatus::InvalidElapsedTime, elapsed, 0};
    }
    for (const auto& [owner, seat] : seats_) {
        if (seat.Player) {
            seat.Player->ReleaseStaleInput();
        }
    }
    const double played = std::min(elapsed, setup_.Options.MaxFrameSeconds);
    match_.Advance(played, elapsed - played);
    if (mustRetire_) {
        Retire();
    }
    return {FrameStatus::Advanced, elapsed, played};
}

void MultiplayerMatchHost::Retire() {
    mustRetire_ = match_.IsAdvancing();
    if (mustRetire_) {
        return;
    }
    for (auto& [owner, seat] : seats_) {
        Vacate(seat);
    }
    match_.Retire();
}

}  // namespace Ordovan::Hosting
