#include "Server/Matches/HostedMatch.h"

#include <algorithm>
#include <cmath>
#include <random>

#include "Definitions/ContentRevision.h"
#include "Hosting/Start/MatchRequest.h"
#include "Hosting/Start/NewMap.h"

namespace Ordovan::Server {

using namespace Networking;
using Hosting::MultiplayerMatchHost;
using Match::MatchPhase;

std::unique_ptr<MultiplayerMatchHost> HostedMatch::Make(const Room& room) {
    const std::vector<Match::RosterEntry> roster = RosterOf(room, Faction::Vanguard);
    const auto opponent = std::ranges::find(roster, 2, &Match::RosterEntry::Team);
    const Hosting::MatchRequest request{.Biome = std::string(MatchDescriptor::Biome),
                                        .Seed = static_cast<std::int32_t>(std::random_device{}() >> 1),
                                        .HumanFaction = roster.front().Faction,
                                        .AiFaction = opponent->Faction};
    Hosting::Announce(request);
    Rules::MatchOptions options = Hosting::SetupOf(request).Options;
    options.DeadlineSeconds = MatchDescriptor::DeadlineSeconds;
    options.IdSeed = std::random_device{}();
    return Hosting::OnNewMap(request.Biome, static_cast<std::uint32_t>(request.Seed), [&](auto map) {
        return std::make_unique<MultiplayerMatchHost>(std::move(map), roster, options);
    });
}

HostedMatch::HostedMatch(std::unique_ptr<MultiplayerMatchHost> host, MatchDescriptor descriptor, Patience patience,
                         Award award)
    : descriptor_(std::move(descriptor)), patience_(patience), award_(std::move(award)), host_(std::move(host)) {
    for (const Match::RosterEntry& player : descriptor_.Roster) {
        if (player.Namespace == Match::ActorNamespace::Human) {
            players_.try_emplace(player.Owner);
        }
    }
}

bool HostedMatch::IsDone() const {
    return IsEnded() && std::ranges::all_of(players_, [this](const auto& entry) {
               const Player& player = entry.second;
               // Whoever comes back late has as much time as the others.
               return player.HasLeft ||
                      (HasEndedFor(patience_.Farewell) &&
                       (player.Link ? now_ >= player.ConnectedAt + patience_.Farewell : TimeLeftFor(player) <= 0));
           });
}

void HostedMatch::Connect(std::int64_t owner, std::shared_ptr<WebSocket> socket, std::string_view session) {
    Player& player = players_.at(owner);
    const bool isSameDevice = !session.empty() && session == player.SessionId;
    if (player.Link && !session.empty() && !isSameDevice) {
        socket->Close(PlaysElsewhere);
        return;
    }
    if (player.Link) {
        player.Link->GiveWay();
        player.Link = nullptr;
    }
    Hosting::HumanSeat& seat = *host_->Connect(owner);
    if (!isSameDevice) {
        player.SessionId = FreshUid().ToString();
        seat.EndSteering();
    }
    const Bootstrap welcome{.Binding = {.Stamp = descriptor_.Stamp,
                                        .ContentIdentity = ContentRevision(),
                                        .RulesVersion = std::string(RulesVersion),
                                        .ViewerTeam = seat.Team(),
                                        .SessionId = player.SessionId,
                                        .SessionGeneration = ++player.Connections},
                            .Match = descriptor_,
                            .Owner = owner,
                            .Map = host_->Match().Rules().Setup.Blueprint,
                            .LastSequence = seat.LastSequence()};
    player.Link = std::make_unique<PlayerLink>(seat, welcome, std::move(socket), now_);
    player.ConnectedAt = now_;
}

void HostedMatch::Leave(std::int64_t owner) {
    players_.at(owner).HasLeft = true;
    host_->Forfeit(owner);
}

void HostedMatch::Advance(double elapsed) {
    now_ += elapsed;
    if (!HasBegun()) {
        StartInTime();
    }
    // Before the match goes on: whoever sees it end is also to read who is out.
    for (auto& [owner, player] : players_) {
        NoteAbsence(owner, player);
    }
    host_->Advance(elapsed);
    if (host_->Match().Rules().State().Phase() == MatchPhase::Ended && !IsEnded()) {
        endedAt_ = now_;
    }
    missing_ = ShareIfNew(missing_, FindMissing());
    for (auto& [owner, player] : players_) {
        Update(owner, player);
    }
}

bool HostedMatch::HasBegun() const {
    return host_->Match().Rules().State().Phase() != MatchPhase::Lobby;
}

void HostedMatch::StartInTime() {
    const bool isAwaited =
        std::ranges::any_of(players_, [](const auto& entry) { return !entry.second.Link && !entry.second.HasLeft; });
    if (isAwaited && now_ < patience_.Start) {
        return;
    }
    host_->StartWithoutMissing();
    begunAt_ = now_;
    // Some have changed their minds while the map was made.
    for (const auto& [owner, player] : players_) {
        if (player.HasLeft) {
            host_->Forfeit(owner);
        }
    }
}

void HostedMatch::NoteAbsence(std::int64_t owner, Player& player) {
    if (player.Link && !player.Link->IsOpen()) {
        player.Link = nullptr;
        player.AwaySince = now_;
        host_->Disconnect(owner);
    }
    if (!player.Link && TimeLeftFor(player) <= 0) {
        host_->Forfeit(owner, "connection");
    }
}

void HostedMatch::Update(std::int64_t owner, Player& player) {
    if (player.Link) {
        player.Link->Update(now_, missing_, IsEnded());
    }
    if (!player.IsAwarded) {
        if (const auto facts = host_->FactsFor(owner)) {
            player.IsAwarded = true;
            award_(owner, *facts);
        }
    }
}

double HostedMatch::TimeLeftFor(const Player& player) const {
    return (HasBegun() ? player.AwaySince + patience_.Return : patience_.Start) - now_;
}

bool HostedMatch::IsLoading(const Player& player) const {
    constexpr double UsualSeconds = 3;
    return HasBegun() && player.Link->IsLoading() && now_ > std::max(begunAt_, player.ConnectedAt) + UsualSeconds;
}

std::vector<Match::MissingPlayer> HostedMatch::FindMissing() const {
    std::vector<Match::MissingPlayer> missing;
    for (const auto& [owner, player] : players_) {
        if (const Hosting::Departure* departure = host_->DepartureOf(owner)) {
            missing.push_back({.Owner = owner, .Reason = std::string(departure->Reason)});
        } else if (!player.Link && !player.HasLeft && !IsEnded()) {
            missing.push_back({owner, static_cast<int>(std::ceil(std::max(0.0, TimeLeftFor(player))))});
        } else if (player.Link && !IsEnded() && (player.Link->IsSilent() || IsLoading(player))) {
            missing.push_back({.Owner = owner, .IsLoading = !player.Link->IsSilent()});
        }
    }
    return missing;
}

}  // namespace Ordovan::Server
