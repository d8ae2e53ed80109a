#pragma once

// A match between friends and their connections to it: who is late, who is away for too long, who may come back, and
// what it was worth to them in the end.

#include <cstdint>
#include <functional>
#include <map>
#include <memory>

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
    };
    /// Called once for each player as soon as it is certain what the match was to them.
    using Award = std::function<void(std::int64_t owner, const Match::OnlineMatchFacts& facts)>;

    /// Makes map and match, which takes a second: on the worker. Throws InvalidOperationError when there is no map.
    static std::unique_ptr<Hosting::MultiplayerMatchHost> Make(const Networking::Room& room);

    HostedMatch(std::unique_ptr<Hosting::MultiplayerMatchHost> host, Networking::MatchDescriptor descriptor,
                Patience patience, Award award);

    const Networking::MatchDescriptor& Descriptor() const { return descriptor_; }
    bool IsEnded() const { return endedAt_ > 0; }
    /// Nobody needs it any more.
    bool IsDone() const { return HaveAllLeft() || (IsEnded() && now_ >= endedAt_ + patience_.Farewell); }

    /// Whoever spoke for the player before is sent away. The caller has checked who it is.
    void Connect(std::int64_t owner, std::shared_ptr<WebSocket> socket);
    /// The player has left for good.
    void GiveUp(std::int64_t owner);
    void Advance(double elapsed);

private:
    struct Player {
        /// Empty while they are away.
        std::unique_ptr<PlayerLink> Link;
        /// Secret between the player and the match.
        std::string SessionId;
        int Connections = 0;
        double AwaySince = 0;
        bool HasGivenUp = false;
        bool IsAwarded = false;
    };

    bool HaveAllLeft() const;
    void Start();
    void Update(std::int64_t owner, Player& player);

    Networking::MatchDescriptor descriptor_;
    Patience patience_;
    Award award_;
    std::unique_ptr<Hosting::MultiplayerMatchHost> host_;
    std::map<std::int64_t, Player> players_;
    double now_ = 0;
    /// 0 until then.
    double endedAt_ = 0;
};

}  // namespace Ordovan::Server
