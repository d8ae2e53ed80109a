#pragma once

// Infantry rides in transport vehicles. Whoever is aboard has left the match, and comes back as another unit.
//
//     if (transports.CanBoard(rifleman, carrier)) ...   // now bring him there
//     transports.TryBoard(rifleman.Key, carrier);
//     transports.Unload(carrier);

#include <map>
#include <span>
#include <vector>

#include "Core/Battlefield/Snapshots.h"
#include "Core/Map/OccupancyGrid.h"
#include "Core/Match/MatchBinding.h"

namespace Ordovan::Core {

class TransportRules {
public:
    TransportRules(MatchAuthority& authority, const OccupancyGrid& grid);

    /// Why none of these units can ride there, if so.
    SafeRefusal CheckLoad(const EntityKey& transport, std::span<const EntityKey> units) const;
    /// From wherever it is. Needs a free seat.
    bool CanBoard(const EntityState& unit, const EntityKey& transport) const;
    /// False when it is too far away.
    bool TryBoard(const EntityKey& unit, const EntityKey& transport);

    bool HasPassengers(const EntityKey& transport) const { return passengers_.contains(transport); }
    /// Those who find no room around it stay aboard.
    void Unload(const EntityKey& transport);
    /// It left the match, and its passengers with it.
    void Forget(const EntityKey& transport) { passengers_.erase(transport); }

    /// In all transports of the owner.
    int PassengerCount(std::int64_t owner) const;
    /// Those with somebody aboard, by id.
    std::vector<TransportSnapshot> Snapshot() const;

private:
    /// None for what carries nobody.
    std::optional<EntityState> TryTransport(const EntityKey& key) const;
    std::size_t FreeSeats(const EntityState& transport) const;
    bool TryPutDown(const PassengerSnapshot& passenger, const EntityState& transport, double angle);
    /// Somebody already stands there.
    bool IsTaken(const WorldPosition& place, const UnitDefinition& unit) const;

    MatchBinding match_;
    const OccupancyGrid& grid_;
    /// Of each transport, in the order in which they boarded; never empty.
    std::map<EntityKey, std::vector<PassengerSnapshot>> passengers_;
};

}  // namespace Ordovan::Core
