#pragma once

// The private rooms of this server and the matches that they play. A player is in one at most. Everything is in memory:
// a crash ends it.
//
// What can't be is refused with a Refusal: 404 without such a room, 409 for what its state doesn't allow, and so on.

#include <cstdint>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <set>
#include <string_view>

#include "Base/Faults.h"
#include "Networking/Wire/AccountText.h"
#include "Networking/Wire/RoomText.h"
#include "Server/Matches/HostedMatch.h"
#include "Server/Rooms/Tickets.h"
#include "Server/Worker.h"

namespace Ordovan::Server {

class RoomRegistry {
public:
    static constexpr int MaxMatches = 32;

    using Award =
        std::function<void(const Match::MatchStamp& match, std::int64_t owner, const Match::OnlineMatchFacts& facts)>;

    RoomRegistry(Worker& worker, HostedMatch::Patience patience, Award award);

    /// Friends who have played with them find it by the invitation to their last room.
    Networking::NewRoom Open(const Networking::Identity& who, Networking::RoomMode mode);
    /// Once its match is over, an invitation leads those who played into their next room: the first of them opens it.
    const Networking::Room& Join(const Networking::Identity& who, std::string_view invitation);
    const Networking::Room& Of(std::int64_t owner);
    /// What lets others into the player's room; empty unless they are its host and it is still in the lobby.
    SecretText InvitationOf(std::int64_t owner) const;
    const Networking::Room& SetReady(std::int64_t owner, bool ready, Faction faction);
    /// `done` is told of the match once it is made, or null.
    void Start(std::int64_t host, std::function<void(const Networking::MatchDescriptor*)> done);
    Networking::MatchTicket GiveTicket(std::int64_t owner);
    /// From a running match, this gives up. Nothing for somebody who is in no room.
    void Leave(std::int64_t owner);
    /// All but these leave.
    void KeepOnly(const std::set<std::int64_t>& owners);

    /// Lets the player in whom the ticket names; false for a worthless one. `session` as in HostedMatch::Connect.
    bool Admit(std::string_view ticket, std::shared_ptr<WebSocket> socket, std::string_view session);

    void Advance(double elapsed);
    int MatchCount() const;
    /// No new matches any more.
    void Close() { isClosed_ = true; }

private:
    struct Party {
        Networking::Room Room;
        SecretText Invitation;
        /// Its match is being made.
        bool IsStarting = false;
        /// Those who have left since, though they stay listed.
        std::set<std::int64_t> Gone;
        std::unique_ptr<HostedMatch> Match;

        /// Others may still join, and all may still change their minds.
        bool IsInLobby() const { return !IsStarting && !Room.Match; }
        /// Nobody is in it any more, nor in its match.
        bool IsOver() const { return !IsStarting && !Match && Gone.size() == Room.Players.size(); }
    };

    /// How a player meets again with those of their last match.
    struct Reunion {
        SecretText Invitation;
        Networking::RoomMode Mode{};
    };

    Party& Open(const Networking::Identity& who, Networking::RoomMode mode, SecretText invitation);
    /// The newest with this invitation. Null without any.
    std::shared_ptr<Party> Find(std::string_view invitation) const;
    /// Null when the player is in none.
    std::shared_ptr<Party> Find(std::int64_t owner) const;
    /// Throws when there is none, or when it has left the lobby.
    Party& LobbyOf(std::int64_t owner) const;
    /// Who comes from a match that is over leaves it. Throws when they are in another room.
    void ComeFree(std::int64_t owner);
    void Begin(Party& party, std::unique_ptr<Hosting::MultiplayerMatchHost> host);

    Worker& worker_;
    HostedMatch::Patience patience_;
    Award award_;
    /// Of this run of the server.
    Uid processId_ = FreshUid();
    std::list<std::shared_ptr<Party>> parties_;
    std::map<std::int64_t, Reunion> reunions_;
    Tickets tickets_;
    bool isClosed_ = false;
    Faults faults_{"OV Server"};
};

}  // namespace Ordovan::Server
