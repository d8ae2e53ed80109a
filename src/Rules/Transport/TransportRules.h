#pragma once

// Infantry rides in transport vehicles. Whoever is aboard is not on the map, and comes out as the same soldier.
//
//     if (transports.CanBoard(rifleman, carrier)) ...   // now bring the rifleman there
//     transports.TryBoard(rifleman.Key, carrier);
//     transports.Unload(carrier);

#include <map>
#include <span>
#include <vector>

#include "Match/Commands/Commands.h"
#include "Match/Ground/OccupancyGrid.h"
#include "Match/Picture/Snapshots.h"
#include "Rules/State/MatchAuthority.h"

namespace Ordovan::Rules {

using namespace Match;

class TransportRules {
public:
    TransportRules(MatchAuthority& authority, const OccupancyGrid& grid) : authority_(authority), grid_(grid) {}

    /// Why none of these units can ride there, if so.
    SafeRefusal CheckLoad(const EntityKey& transport, std::span<const EntityKey> units) const;
    /// Whether the unit could ride in the transport once it is there. Needs a free seat.
    bool CanBoard(const EntityState& unit, const EntityKey& transport) const;
    /// Takes the unit aboard. False when it is too far away.
    bool TryBoard(const EntityKey& unit, const EntityKey& transport);

    /// Why nobody can get out of the transport now, if so.
    SafeRefusal CheckUnload(const EntityKey& transport) const;
    /// Puts the passengers down. Those who find no room around the transport stay aboard.
    void Unload(const EntityKey& transport);
    /// As they were when they boarded; good until somebody boards or leaves.
    std::span<const EntityState> Aboard(const EntityKey& transport) const;
    /// The transport has left the match. Answers who was aboard, and so has left it, too.
    std::vector<EntityState> Forget(const EntityKey& transport);

    /// The passengers of all transports.
    int Count() const;
    /// All transports with somebody aboard, by id.
    std::vector<TransportSnapshot> Snapshot() const;

private:
    /// The transport as it is now; none for a unit that can carry nobody.
    std::optional<EntityState> TryTransport(const EntityKey& key) const;
    std::size_t FreeSeats(const EntityState& transport) const;
    /// The first free place around the transport, from this angle on.
    std::optional<WorldPosition> FindExit(const EntityState& passenger, const EntityState& transport,
                                          double angle) const;

    MatchAuthority& authority_;
    const OccupancyGrid& grid_;
    /// The passengers of each transport as they were when they boarded, in that order; never an empty list.
    std::map<EntityKey, std::vector<EntityState>> passengers_;
};

}  // namespace Ordovan::Rules
