#pragma once

// The private rooms of this server and the matches that they play. A player is in one at most. Everything is in memory:
// a crash ends it.
//
// What can't be is refused with a Refusal: 404 without such a room, 410 when its invitation still leads to those who
// were there, 409 for what its state doesn't allow, and so on.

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
#include "Server/Web/Refusal.h"
#include "Server/Worker.h"

namespace Ordovan::Server {

class RoomRegistry {
public:
    static constexpr int MaxMatches = 32;

    using Award =
        std::function<void(const Match::MatchStamp& match, std::int64_t owner, const Match::OnlineMatchFacts& facts)>;

    RoomRegistry(Worker& worker, HostedMatch::Patience patience, Award award);

    /// Friends who have played with them find it by the invitation to their last room. Where some of them wait already,
    /// the player comes to them instead, and it becomes a room of this mode.
    Networking::NewRoom Open(const Networking::Identity& who, Networking::RoomMode mode);
    /// In the lobby, an invitation lets in everybody. Once the match is over, it leads those who played into the next
    /// room of their circle, which the first of them opens, and nobody else anywhere.
    const Networking::Room& Join(const Networking::Identity& who, std::string_view invitation);
    /// Whose game can't play on this server has tried to join: those in the room learn why nobody comes.
    void TurnAway(const Networking::Identity& who, std::string_view invitation);
    /// The player looks at it, and so is still there. For who is out of its match, that has ended.
    Networking::Room Of(std::int64_t owner);
    /// Throws unless the player is in the room of this id.
    void Expect(std::int64_t owner, std::string_view room) const;
    /// In the lobby, only its host learns what lets others in. From the match on, it is the players' way to each other,
    /// and all do. Else empty.
    SecretText InvitationOf(std::int64_t owner) const;
    const Networking::Room& SetReady(std::int64_t owner, bool ready, Faction faction);
    /// `done` is told of the match once it is made, or null.
    void Start(std::int64_t host, std::function<void(const Networking::MatchDescriptor*)> done);
    Networking::MatchTicket GiveTicket(std::int64_t owner);
    /// From a running match, this gives up. Nothing for somebody who is in no room.
    void Leave(std::int64_t owner);
    /// One of their devices is gone. A match that has begun waits for them; a lobby does only until it is certain that
    /// they aren't there on another one.
    void SayGoodbye(std::int64_t owner);
    /// All but these leave.
    void KeepOnly(const std::set<std::int64_t>& owners);

    /// Lets the player in whom the ticket names; false for a worthless one. `session` as in HostedMatch::Connect.
    bool Admit(std::string_view ticket, std::shared_ptr<WebSocket> socket, std::string_view session);

    void Advance(double elapsed);
    int MatchCount() const;
    /// No new matches any more, and nobody is awaited who might still want to see how the last ones ended.
    void Close() { isClosed_ = true; }

private:
    struct Party {
        Networking::Room Room;
        SecretText Invitation;
        /// Common to all rooms of those who have played together, one after the other.
        Uid Circle;
        /// When each player was last heard, or somebody came for whom they must be there.
        std::map<std::int64_t, double> HeardAt{};
        /// When players said that they go who haven't been heard since.
        std::map<std::int64_t, double> GoodbyeAt{};
        /// Its match is being made.
        bool IsStarting = false;
        /// Those who have left since, though they stay listed.
        std::set<std::int64_t> Gone;
        /// Those who were left out of the lobby: its invitation brings them back.
        std::set<std::int64_t> LeftOut;
        std::unique_ptr<HostedMatch> Match;

        /// Others may still join, and all may still change their minds.
        bool IsInLobby() const { return !IsStarting && !Room.Match; }
        bool HasRoom() const { return IsInLobby() && Room.Players.size() < Networking::Room::MaxPlayers; }
        /// Nobody is in it any more, or all have had their time to see how its match ended.
        bool IsOver() const { return !IsStarting && !Match && (Room.Match || Room.Players.empty()); }
    };

    /// How a player meets again with those of their last match.
    struct Reunion {
        Uid Circle;
        /// Recognises the invitation to the room of that match.
        std::string Invitation;
        Networking::RoomMode Mode{};
    };

    /// Null when the player is in none.
    std::shared_ptr<Party> Find(std::int64_t owner) const;
    /// The one to which this is the invitation. Null without any.
    std::shared_ptr<Party> FindInvited(const std::string& invitation) const;
    /// Where others of the circle wait, and there is still room. Null without any.
    std::shared_ptr<Party> FindNext(const Uid& circle) const;
    /// For who is in no room: whether an invitation that they had still leads to the others.
    Refusal NoRoomFor(std::int64_t owner) const;
    /// Throws when there is none, or when it has left the lobby.
    Party& LobbyOf(std::int64_t owner) const;
    /// Who comes from a match that is over leaves it. Throws when they are in another room.
    void ComeFree(std::int64_t owner);
    static void Enter(Party& party, const Networking::Identity& who, double now);
    /// Whatever other room they are in.
    static void Leave(Party& party, std::int64_t owner);
    void LetGoWhoSaidGoodbye(Party& lobby) const;
    /// Those who have gone without a word must not keep the others from playing.
    void LeaveOutTheSilent(Party& lobby) const;
    void Begin(Party& party, std::unique_ptr<Hosting::MultiplayerMatchHost> host);

    Worker& worker_;
    HostedMatch::Patience patience_;
    Award award_;
    /// Of this run of the server.
    Uid processId_ = FreshUid();
    std::list<std::shared_ptr<Party>> parties_;
    std::map<std::int64_t, Reunion> reunions_;
    Tickets tickets_;
    double now_ = 0;
    bool isClosed_ = false;
    Faults faults_{"OV Server"};
};

}  // namespace Ordovan::Server
