#pragma once

// A match between friends and their connections to it: who is late, who is away for too long, who may come back, and
// what it was worth to them in the end.

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "Hosting/Multiplayer/MultiplayerMatchHost.h"
#include "Networking/Wire/RoomText.h"
#include "Server/Matches/PlayerLink.h"

namespace Ordovan::Server {

class HostedMatch {
public:
    /// In seconds.
    struct Patience {
        /// With those who haven't connected when the match should begin; then they forfeit.
        double Start = 60;
        /// With those whose connection is gone.
        double Return = 120;
        /// For looking at the result.
        double Farewell = 60;
        /// With those who give no sign of life in a lobby where others are: a page that nobody looks at is silent, too.
        double Silence = 180;
        /// With those who said in a lobby that they go: another of their devices may still be there.
        double Goodbye = 8;
    };
    /// Called once for each player as soon as it is certain what the match was to them.
    using Award = std::function<void(std::int64_t owner, const Match::OnlineMatchFacts& facts)>;

    /// Makes map and match, which takes a second: on the worker. Throws InvalidOperationError when there is no map.
    static std::unique_ptr<Hosting::MultiplayerMatchHost> Make(const Networking::Room& room);

    HostedMatch(std::unique_ptr<Hosting::MultiplayerMatchHost> host, Networking::MatchDescriptor descriptor,
                Patience patience, Award award);

    const Networking::MatchDescriptor& Descriptor() const { return descriptor_; }
    /// The player has given up, or was away for too long.
    bool IsOut(std::int64_t owner) const { return host_->DepartureOf(owner); }
    bool IsEnded() const { return endedAt_ > 0; }
    bool HasEndedFor(double seconds) const { return IsEnded() && now_ >= endedAt_ + seconds; }
    /// Nobody needs it any more: all have left, or have had their time to see how it ended. Who is away has as much as
    /// for coming back.
    bool IsDone() const;

    /// Whoever spoke for the player before is sent away. The caller has checked who it is. With the `session` of an
    /// earlier connection, a device only comes back by itself, and finds the place taken if another one plays
    /// meanwhile.
    void Connect(std::int64_t owner, std::shared_ptr<WebSocket> socket, std::string_view session = {});
    /// The player doesn't come back. As long as the match runs, they have given up.
    void Leave(std::int64_t owner);
    void Advance(double elapsed);

private:
    struct Player {
        /// Empty while they are away.
        std::unique_ptr<PlayerLink> Link;
        /// Tells the device on which they play from others, and is secret between it and the match.
        std::string SessionId{};
        int Connections = 0;
        double ConnectedAt = 0;
        double AwaySince = 0;
        bool HasLeft = false;
        bool IsAwarded = false;
    };

    bool HasBegun() const;
    /// Once nobody is awaited any more.
    void StartInTime();
    /// Who has lost the line is awaited for a while, and then out.
    void NoteAbsence(std::int64_t owner, Player& player);
    void Update(std::int64_t owner, Player& player);
    /// Seconds for which the match still reckons with somebody who is away.
    double TimeLeftFor(const Player& player) const;
    /// Longer than usual.
    bool IsLoading(const Player& player) const;
    std::vector<Match::MissingPlayer> FindMissing() const;

    Networking::MatchDescriptor descriptor_;
    Patience patience_;
    Award award_;
    std::unique_ptr<Hosting::MultiplayerMatchHost> host_;
    std::map<std::int64_t, Player> players_;
    SharedList<Match::MissingPlayer> missing_ = EmptyList<Match::MissingPlayer>();
    double now_ = 0;
    // 0 until then.
    double begunAt_ = 0;
    double endedAt_ = 0;
};

}  // namespace Ordovan::Server
