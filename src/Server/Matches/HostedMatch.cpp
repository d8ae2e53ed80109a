#include "Server/Matches/HostedMatch.h"

#include <algorithm>
#include <random>

#include "Commanders/ComputerCommanders.h"
#include "Definitions/ContentRevision.h"
#include "Hosting/Start/NewMap.h"

namespace Ordovan::Server {

using namespace Networking;
using Hosting::MultiplayerMatchHost;
using Match::MatchPhase;

std::unique_ptr<MultiplayerMatchHost> HostedMatch::Make(const Room& room) {
    Rules::MatchOptions options;
    options.DeadlineSeconds = MatchDescriptor::DeadlineSeconds;
    options.AiFactory = Commanders::ComputerCommanders();
    options.IdSeed = std::random_device{}();
    return Hosting::OnNewMap(MatchDescriptor::Biome, std::random_device{}(), [&](auto map) {
        return std::make_unique<MultiplayerMatchHost>(std::move(map), RosterOf(room, Faction::Vanguard), options);
    });
}

HostedMatch::HostedMatch(std::unique_ptr<MultiplayerMatchHost> host, MatchDescriptor descriptor, Patience patience,
                         Award award)
    : descriptor_(std::move(descriptor)), patience_(patience), award_(std::move(award)), host_(std::move(host)) {
    for (const Match::RosterEntry& player : descriptor_.Roster) {
        if (player.Namespace == Match::ActorNamespace::Human) {
            players_[player.Owner].SessionId = FreshUid().ToString();
        }
    }
}

void HostedMatch::Connect(std::int64_t owner, std::shared_ptr<WebSocket> socket) {
    Player& player = players_.at(owner);
    player.Link = nullptr;
    Hosting::HumanSeat& seat = *host_->Connect(owner);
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
    player.Link = std::make_unique<PlayerLink>(seat, welcome, std::move(socket));
}

void HostedMatch::GiveUp(std::int64_t owner) {
    players_.at(owner).HasGivenUp = true;
    host_->Forfeit(owner);
}

bool HostedMatch::HaveAllLeft() const {
    return std::ranges::all_of(players_, [](const auto& entry) { return entry.second.HasGivenUp; });
}

void HostedMatch::Advance(double elapsed) {
    now_ += elapsed;
    const Rules::MatchState& state = host_->Match().Rules().State();
    if (state.Phase() == MatchPhase::Lobby) {
        Start();
    }
    host_->Advance(elapsed);
    if (state.Phase() == MatchPhase::Ended && !IsEnded()) {
        endedAt_ = now_;
    }
    for (auto& [owner, player] : players_) {
        Update(owner, player);
    }
}

void HostedMatch::Start() {
    if (!host_->Start() && now_ >= patience_.Start) {
        host_->StartWithoutMissing();
    }
    // Some have changed their minds while the map was made.
    for (const auto& [owner, player] : players_) {
        if (player.HasGivenUp) {
            host_->Forfeit(owner);
        }
    }
}

void HostedMatch::Update(std::int64_t owner, Player& player) {
    if (player.Link && !player.Link->IsOpen()) {
        player.Link = nullptr;
        player.AwaySince = now_;
        host_->Disconnect(owner);
    }
    if (player.Link) {
        player.Link->Update(now_);
    } else if (now_ >= player.AwaySince + patience_.Return) {
        host_->Forfeit(owner);
    }
    if (!player.IsAwarded) {
        if (const auto facts = host_->FactsFor(owner)) {
            player.IsAwarded = true;
            award_(owner, *facts);
        }
    }
}

}  // namespace Ordovan::Server
