#include "Server/Rooms/RoomRegistry.h"

#include <algorithm>

#include "Base/Tokens.h"
#include "Base/UtcTime.h"

namespace Ordovan::Server {

using namespace Networking;

namespace {

/// In seconds: enough for whoever is there to hear how a match ended, while the server waits to end.
constexpr double ShortFarewell = 3;

}  // namespace

RoomRegistry::RoomRegistry(Worker& worker, HostedMatch::Patience patience, Award award)
    : worker_(worker), patience_(patience), award_(std::move(award)) {}

std::shared_ptr<RoomRegistry::Party> RoomRegistry::Find(std::int64_t owner) const {
    const auto found = std::ranges::find_if(
        parties_, [&](const auto& party) { return party->Room.Find(owner) && !party->Gone.contains(owner); });
    return found == parties_.end() ? nullptr : *found;
}

std::shared_ptr<RoomRegistry::Party> RoomRegistry::FindInvited(const std::string& invitation) const {
    const auto found = std::ranges::find_if(
        parties_, [&](const auto& party) { return HashOfToken(party->Invitation.View()) == invitation; });
    return found == parties_.end() ? nullptr : *found;
}

std::shared_ptr<RoomRegistry::Party> RoomRegistry::FindNext(const Uid& circle) const {
    const auto found =
        std::ranges::find_if(parties_, [&](const auto& party) { return party->Circle == circle && party->HasRoom(); });
    return found == parties_.end() ? nullptr : *found;
}

Refusal RoomRegistry::NoRoomFor(std::int64_t owner) const {
    const bool isAwaited = std::ranges::any_of(
        parties_, [&](const auto& party) { return party->IsInLobby() && party->LeftOut.contains(owner); });
    return Refusal(isAwaited || reunions_.contains(owner) ? 410 : 404);
}

RoomRegistry::Party& RoomRegistry::LobbyOf(std::int64_t owner) const {
    const auto party = Find(owner);
    if (!party) {
        throw NoRoomFor(owner);
    }
    if (!party->IsInLobby()) {
        throw Refusal(409);
    }
    return *party;
}

void RoomRegistry::ComeFree(std::int64_t owner) {
    if (Find(owner)) {
        if (Of(owner).Now != Room::Phase::Ended) {
            throw Refusal(409);
        }
        Leave(owner);
    }
}

NewRoom RoomRegistry::Open(const Identity& who, RoomMode mode) {
    ComeFree(who.Owner);
    const auto known = reunions_.find(who.Owner);
    const Uid circle = known == reunions_.end() ? FreshUid() : known->second.Circle;
    std::shared_ptr<Party> party = FindNext(circle);
    if (!party) {
        party = parties_.emplace_back(std::make_shared<Party>());
        party->Room.Id = FreshUid();
        party->Invitation = FreshToken();
        party->Circle = circle;
    } else if (party->Room.Mode != mode) {
        // The others were ready for something else.
        std::ranges::for_each(party->Room.Players, [](RoomPlayer& player) { player.IsReady = false; });
    }
    party->Room.Mode = mode;
    Enter(*party, who, now_);
    return {party->Room, party->Invitation.Copy()};
}

const Room& RoomRegistry::Join(const Identity& who, std::string_view invitation) {
    const std::string hash = HashOfToken(invitation);
    const auto known = reunions_.find(who.Owner);
    if (known != reunions_.end() && known->second.Invitation == hash) {
        const auto next = FindNext(known->second.Circle);
        Open(who, next ? next->Room.Mode : known->second.Mode);
        return Find(who.Owner)->Room;
    }
    const auto party = FindInvited(hash);
    if (!party) {
        throw Refusal(404);
    }
    if (!party->HasRoom()) {
        throw Refusal(409);
    }
    ComeFree(who.Owner);
    Enter(*party, who, now_);
    return party->Room;
}

void RoomRegistry::Enter(Party& party, const Identity& who, double now) {
    if (party.Room.Players.empty()) {
        party.Room.Host = who.Owner;
    }
    party.Room.Players.push_back({who.Owner, who.Name});
    std::erase(party.Room.TurnedAway, who.Name);
    for (const RoomPlayer& player : party.Room.Players) {
        party.HeardAt[player.Owner] = now;
    }
}

void RoomRegistry::TurnAway(const Identity& who, std::string_view invitation) {
    const auto party = FindInvited(HashOfToken(invitation));
    if (party && party->IsInLobby() &&
        std::ranges::find(party->Room.TurnedAway, who.Name) == party->Room.TurnedAway.end()) {
        party->Room.TurnedAway.push_back(who.Name);
    }
}

Room RoomRegistry::Of(std::int64_t owner) {
    const auto party = Find(owner);
    if (!party) {
        throw NoRoomFor(owner);
    }
    party->HeardAt[owner] = now_;
    party->GoodbyeAt.erase(owner);
    Room room = party->Room;
    if (party->Match && party->Match->IsOut(owner)) {
        room.Now = Room::Phase::Ended;
    }
    return room;
}

void RoomRegistry::Expect(std::int64_t owner, std::string_view room) const {
    const auto party = Find(owner);
    if (!party || party->Room.Id.ToString() != room) {
        throw NoRoomFor(owner);
    }
}

SecretText RoomRegistry::InvitationOf(std::int64_t owner) const {
    const auto party = Find(owner);
    const bool isTold = party && (party->IsInLobby() ? party->Room.Host == owner : party->Room.Match.has_value());
    return isTold ? party->Invitation.Copy() : SecretText();
}

const Room& RoomRegistry::SetReady(std::int64_t owner, bool ready, Faction faction) {
    Room& room = LobbyOf(owner).Room;
    const auto player = std::ranges::find(room.Players, owner, &RoomPlayer::Owner);
    player->IsReady = ready;
    player->Faction = faction;
    return room;
}

void RoomRegistry::Start(std::int64_t host, std::function<void(const MatchDescriptor*)> done) {
    Party& lobby = LobbyOf(host);
    if (lobby.Room.Host != host) {
        throw Refusal(403);
    }
    if (!lobby.Room.AllReady()) {
        throw Refusal(409);
    }
    // Whoever has left a match that is still being made waits for that one first: making them takes the worker's time.
    const bool isMakingAnother = std::ranges::any_of(parties_, [&](const auto& party) {
        return party->IsStarting && std::ranges::any_of(lobby.Room.Players, [&](const RoomPlayer& player) {
                   return party->Gone.contains(player.Owner);
               });
    });
    if (isClosed_) {
        throw Refusal(423);
    }
    if (isMakingAnother || MatchCount() >= MaxMatches) {
        throw Refusal(503);
    }
    lobby.IsStarting = true;
    worker_.Run([room = lobby.Room] { return HostedMatch::Make(room); },
                [this, party = Find(host), done = std::move(done)](auto match) {
                    party->IsStarting = false;
                    if (match) {
                        Begin(*party, *std::move(match));
                    } else {
                        for (const std::int64_t owner : std::exchange(party->Gone, {})) {
                            Leave(*party, owner);
                        }
                    }
                    done(party->Room.Match ? &*party->Room.Match : nullptr);
                });
}

void RoomRegistry::Begin(Party& party, std::unique_ptr<Hosting::MultiplayerMatchHost> host) {
    const Rules::MatchRules& rules = host->Match().Rules();
    party.Room.Match = MatchDescriptor{.ProcessId = processId_,
                                       .Stamp = rules.State().Stamp(),
                                       .Mode = party.Room.Mode,
                                       .BlueprintHash = rules.Setup.Blueprint->BlueprintHash(),
                                       .Roster = RosterOf(party.Room, Faction::Vanguard)};
    party.Room.Now = Room::Phase::Running;
    party.Match = std::make_unique<HostedMatch>(
        std::move(host), *party.Room.Match, patience_,
        [this, stamp = party.Room.Match->Stamp](std::int64_t owner, const Match::OnlineMatchFacts& facts) {
            award_(stamp, owner, facts);
        });
    for (const std::int64_t owner : party.Gone) {
        party.Match->Leave(owner);
    }
    for (const RoomPlayer& player : party.Room.Players) {
        reunions_[player.Owner] = {party.Circle, HashOfToken(party.Invitation.View()), party.Room.Mode};
    }
}

MatchTicket RoomRegistry::GiveTicket(std::int64_t owner) {
    const auto party = Find(owner);
    if (!party) {
        throw NoRoomFor(owner);
    }
    if (!party->Match) {
        throw Refusal(409);
    }
    const std::int64_t expiry = UtcNow() + Tickets::ValidSeconds;
    return {tickets_.Issue({owner, party->Room.Id, expiry}), expiry, *party->Room.Match};
}

void RoomRegistry::Leave(std::int64_t owner) {
    const auto party = Find(owner);
    if (!party) {
        return;
    }
    if (party->IsInLobby() && party->Room.Players.size() > 1) {
        // Not only out of a room: also away from those who wait there.
        reunions_.erase(owner);
    }
    Leave(*party, owner);
    if (party->IsOver()) {
        parties_.remove(party);
    }
}

void RoomRegistry::SayGoodbye(std::int64_t owner) {
    if (const auto party = Find(owner); party && party->IsInLobby()) {
        // Nobody begins with somebody who is gone.
        std::ranges::find(party->Room.Players, owner, &RoomPlayer::Owner)->IsReady = false;
        party->GoodbyeAt[owner] = now_;
    }
}

void RoomRegistry::Leave(Party& party, std::int64_t owner) {
    if (party.IsInLobby()) {
        Room& room = party.Room;
        std::erase_if(room.Players, [&](const RoomPlayer& player) { return player.Owner == owner; });
        room.Host = room.Players.empty() ? 0 : room.Players.front().Owner;
    } else {
        party.Gone.insert(owner);
        if (party.Match) {
            party.Match->Leave(owner);
        }
    }
}

void RoomRegistry::LetGoWhoSaidGoodbye(Party& lobby) const {
    std::erase_if(lobby.GoodbyeAt, [&](const auto& goodbye) {
        const bool isGone = now_ >= goodbye.second + patience_.Goodbye;
        if (isGone) {
            Leave(lobby, goodbye.first);
            lobby.LeftOut.insert(goodbye.first);
        }
        return isGone;
    });
}

void RoomRegistry::LeaveOutTheSilent(Party& lobby) const {
    std::vector<std::int64_t> silent;
    for (const RoomPlayer& player : lobby.Room.Players) {
        if (now_ > lobby.HeardAt.at(player.Owner) + patience_.Silence) {
            silent.push_back(player.Owner);
        }
    }
    if (silent.size() < lobby.Room.Players.size()) {
        std::ranges::for_each(silent, [&](std::int64_t owner) { Leave(lobby, owner); });
        lobby.LeftOut.insert(silent.begin(), silent.end());
    }
}

void RoomRegistry::KeepOnly(const std::set<std::int64_t>& owners) {
    std::erase_if(reunions_, [&](const auto& reunion) { return !owners.contains(reunion.first); });
    std::set<std::int64_t> others;
    for (const auto& party : parties_) {
        for (const RoomPlayer& player : party->Room.Players) {
            if (!owners.contains(player.Owner)) {
                others.insert(player.Owner);
            }
        }
    }
    std::ranges::for_each(others, [this](std::int64_t owner) { Leave(owner); });
}

bool RoomRegistry::Admit(std::string_view ticket, std::shared_ptr<WebSocket> socket, std::string_view session) {
    const auto holder = tickets_.Redeem(ticket, UtcNow());
    const auto party = holder ? Find(holder->Owner) : nullptr;
    if (!party || !party->Match || party->Room.Id != holder->Room) {
        return false;
    }
    party->Match->Connect(holder->Owner, std::move(socket), session);
    return true;
}

void RoomRegistry::Advance(double elapsed) {
    now_ += elapsed;
    for (const auto& party : parties_) {
        if (party->IsInLobby()) {
            LetGoWhoSaidGoodbye(*party);
            LeaveOutTheSilent(*party);
        }
        if (!party->Match) {
            continue;
        }
        faults_.Guard("match", [&] { party->Match->Advance(elapsed); });
        if (party->Match->IsEnded()) {
            party->Room.Now = Room::Phase::Ended;
        }
        if (party->Match->IsDone() || (isClosed_ && party->Match->HasEndedFor(ShortFarewell))) {
            party->Match = nullptr;
        }
    }
    std::erase_if(parties_, [](const auto& party) { return party->IsOver(); });
}

int RoomRegistry::MatchCount() const {
    return static_cast<int>(
        std::ranges::count_if(parties_, [](const auto& party) { return party->Match || party->IsStarting; }));
}

}  // namespace Ordovan::Server
