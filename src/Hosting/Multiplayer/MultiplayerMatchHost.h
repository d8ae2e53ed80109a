#pragma once

// A match of two to four humans, with or without computer players, on the server that decides it. The server connects
// the players, hands on what they send, and advances the match by the time that has passed:
//
//     MultiplayerMatchHost host(blueprint, {{1, 1, ActorNamespace::Human}, {2, 2, ActorNamespace::Human}});
//     const auto player = host.ConnectHuman(owner);
//     player->SetReady(true);
//     host.Start();
//     host.Advance(secondsSinceLastTime);
//
// It belongs to one thread. Whoever is called back during an advance can't change who plays.

#include <map>
#include <memory>
#include <vector>

#include "Hosting/Multiplayer/AdvanceReport.h"
#include "Hosting/Multiplayer/MultiplayerRecipient.h"

namespace Ordovan::Hosting {

class MultiplayerMatchHost {
public:
    static constexpr int MinHumans = 2;
    static constexpr int MaxHumans = 4;

    /// Everybody takes part; humans have ids above 0, computer players below. Throws ArgumentError when map, players
    /// and options don't go together, and InvalidOperationError when the map has no room for a base.
    MultiplayerMatchHost(std::shared_ptr<const Core::MapBlueprint> blueprint, std::vector<Core::RosterEntry> roster,
                         Core::MatchOptions options = {});
    ~MultiplayerMatchHost();
    MultiplayerMatchHost(const MultiplayerMatchHost&) = delete;
    MultiplayerMatchHost& operator=(const MultiplayerMatchHost&) = delete;

    /// This trusts the caller: whoever is connected here speaks for the player, and the one who did so before is thrown
    /// out. Call it only after you have checked who is there, such as by a ticket that names this player and match and
    /// is good for one use. Null for somebody who doesn't play or has given up, and when the match is over.
    std::shared_ptr<MultiplayerRecipient> ConnectHuman(std::int64_t authenticatedOwner);
    /// False when they had left already.
    bool Disconnect(MultiplayerRecipient& player);
    /// Once all humans are connected and ready.
    bool Start();
    /// All that the player has is removed, and they can't come back. Only while the match runs.
    bool Forfeit(std::int64_t owner);
    bool HasForfeited(std::int64_t owner) const;

    /// The match clock follows `elapsed` in full, but of a long time only a part is played.
    AdvanceReport Advance(double elapsed);
    /// The match is over for everybody. During an advance, it waits until that is done.
    void Retire();

    /// For the server's own eyes: time, phase, result, faults. Players get only what their connection tells.
    const MatchSession& Match() const { return match_; }

private:
    struct Seat {
        std::shared_ptr<MultiplayerRecipient> Player;
        bool HasForfeited = false;
    };

    void Vacate(Seat& seat);

    Core::MatchSetup setup_;
    MatchSession match_;
    /// Of the humans.
    std::map<std::int64_t, Seat> seats_;
    bool mustRetire_ = false;
};

}  // namespace Ordovan::Hosting
