#pragma once

// A match of two to four humans, with or without computer players, on the server that decides it. The server seats the
// players as they connect, hands on what they send, and advances the match by the time that has passed:
//
//     MultiplayerMatchHost host(blueprint, {{1, 1, ActorNamespace::Human}, {2, 2, ActorNamespace::Human}});
//     HumanSeat* player = host.Connect(owner);      // each time that they connect
//     host.Start();                                 // true once all are there
//     host.Advance(secondsSinceLastTime);
//     send(player->TakePicture());                  // as often as the connection bears it: no event is lost
//
// Seats live as long as the host. It doesn't know connections: when somebody connects anew, it is for the server to
// stop listening to the old one. After the end, and after a forfeit, players may still connect and see the result.
//
// It belongs to one thread. Whoever is called back during an advance can't change who plays.

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "Hosting/Multiplayer/AdvanceReport.h"
#include "Hosting/Players/HumanSeat.h"
#include "Match/Progress/OnlineRewardRules.h"

namespace Ordovan::Hosting {

class MultiplayerMatchHost {
public:
    static constexpr int MinHumans = 2;
    static constexpr int MaxHumans = 4;

    /// Everybody takes part; humans have ids above 0, computer players below. Throws ArgumentError when map, players
    /// and options don't go together, and InvalidOperationError when the map has no room for a base: OnNewMap tries
    /// others then.
    MultiplayerMatchHost(std::shared_ptr<const Match::MapBlueprint> blueprint, std::vector<Match::RosterEntry> roster,
                         Rules::MatchOptions options = {});
    MultiplayerMatchHost(const MultiplayerMatchHost&) = delete;
    MultiplayerMatchHost& operator=(const MultiplayerMatchHost&) = delete;

    /// This trusts the caller: whoever is given the seat speaks for the player. Call it only after you have checked who
    /// is there, such as by a ticket that names this player and match and is good for one use. After a short
    /// absence, they learn what has happened. Null for somebody who doesn't play.
    HumanSeat* Connect(std::int64_t authenticatedOwner);
    /// The connection is gone. The player's units go on with their orders, and the one that they steer waits for them
    /// for a moment.
    void Disconnect(std::int64_t owner);
    bool IsConnected(std::int64_t owner) const;

    /// Once all humans are connected.
    bool Start();
    /// Those who have never been there forfeit.
    bool StartWithoutMissing();
    /// All that the player has is removed, and their picture says that they have lost, and why, as in MatchVerdict.
    /// Only while the match runs.
    bool Forfeit(std::int64_t owner, std::string_view reason = "abandon");
    /// Null for those who are still in the match.
    const Departure* DepartureOf(std::int64_t owner) const { return match_.Referee().DepartureOf(owner); }

    /// The match clock follows `elapsed` in full, but of a long time only a part is played.
    AdvanceReport Advance(double elapsed);

    /// What OnlineRewardRules must know of one player's match; days and what is switched on are for the server to add.
    /// None as long as it isn't decided for them.
    std::optional<Match::OnlineMatchFacts> FactsFor(std::int64_t owner) const;
    /// For the server's own eyes: time, phase, result, faults. Players get only what their seat tells.
    const MatchSession& Match() const { return match_; }

private:
    struct Place {
        Place(MatchSession& match, std::int64_t owner) : Seat(match, owner) {}

        HumanSeat Seat;
        bool IsConnected = false;
        /// At least once.
        bool HasCome = false;
    };

    MatchSession match_;
    /// Of the humans.
    std::map<std::int64_t, Place> places_;
};

}  // namespace Ordovan::Hosting
