#include "Rules/Transport/TransportRules.h"

#include <algorithm>
#include <numbers>

#include "Base/Trigonometry.h"
#include "Definitions/GameDefinition.h"
#include "Definitions/UnitDefinitions.h"
#include "Match/Ground/DirectMovement.h"
#include "Rules/State/LivingUnit.h"
#include "Rules/State/StandingRoom.h"

namespace Ordovan::Rules {
namespace {

/// From the transport to those who have left it.
constexpr double ExitDistance = 10;
/// Around it, for those whose own place is taken.
constexpr int ExitPlaces = 12;

bool CanRide(const EntityState& entity) {
    const UnitDefinition* unit = LivingUnit(entity);
    return unit && unit->Category == UnitCategory::Infantry && !unit->IsTransport;
}

}  // namespace

std::optional<EntityState> TransportRules::TryTransport(const EntityKey& key) const {
    const auto entity = authority_.State().TryGetLiving(key);
    const UnitDefinition* unit = entity ? UnitDefinitions::TryGet(entity->DefinitionId) : nullptr;
    return unit && unit->IsTransport ? entity : std::nullopt;
}

std::size_t TransportRules::FreeSeats(const EntityState& transport) const {
    const auto seats = static_cast<std::size_t>(UnitDefinitions::Get(transport.DefinitionId).Capacity);
    return seats - std::min(seats, Aboard(transport.Key).size());
}

SafeRefusal TransportRules::CheckLoad(const EntityKey& key, std::span<const EntityKey> units) const {
    const auto transport = TryTransport(key);
    const auto rides = [&](const EntityKey& unit) {
        const auto entity = authority_.State().TryGetEntity(unit);
        return entity && CanRide(*entity) && entity->Owner == transport->Owner;
    };
    if (!transport || std::ranges::none_of(units, rides)) {
        return SafeRefusal::ProducerUnavailable;
    }
    return FreeSeats(*transport) == 0 ? SafeRefusal::UnitLimit : SafeRefusal::None;
}

bool TransportRules::CanBoard(const EntityState& unit, const EntityKey& key) const {
    const auto transport = TryTransport(key);
    return transport && CanRide(unit) && unit.Owner == transport->Owner && FreeSeats(*transport) > 0;
}

bool TransportRules::TryBoard(const EntityKey& key, const EntityKey& transportKey) {
    const auto unit = authority_.State().TryGetLiving(key);
    const auto transport = TryTransport(transportKey);
    if (!unit || !CanBoard(*unit, transportKey) ||
        GroundDistance(unit->Position, transport->Position) > GameDefinition::Default.LoadRadius ||
        !authority_.RemoveEntity(key)) {
        return false;
    }
    passengers_[transportKey].push_back(*unit);
    return true;
}

SafeRefusal TransportRules::CheckUnload(const EntityKey& key) const {
    const auto transport = TryTransport(key);
    const auto aboard = passengers_.find(key);
    if (!transport || aboard == passengers_.end()) {
        return SafeRefusal::ProducerUnavailable;
    }
    return FindExit(aboard->second.front(), *transport, 0) ? SafeRefusal::None : SafeRefusal::InvalidPlacement;
}

void TransportRules::Unload(const EntityKey& key) {
    const auto transport = TryTransport(key);
    const auto aboard = passengers_.find(key);
    if (!transport || aboard == passengers_.end()) {
        return;
    }
    std::vector<EntityState>& passengers = aboard->second;
    const std::size_t count = passengers.size();
    for (std::size_t seat = count; seat > 0; --seat) {
        const double angle = 2 * std::numbers::pi * static_cast<double>(seat) / static_cast<double>(count);
        EntityState& passenger = passengers[seat - 1];
        const auto exit = FindExit(passenger, *transport, angle);
        passenger.Position = exit.value_or(passenger.Position);
        if (exit && authority_.TryReturnEntity(passenger)) {
            passengers.erase(passengers.begin() + static_cast<std::ptrdiff_t>(seat - 1));
        }
    }
    if (passengers.empty()) {
        passengers_.erase(aboard);
    }
}

std::optional<WorldPosition> TransportRules::FindExit(const EntityState& passenger, const EntityState& transport,
                                                      double angle) const {
    const UnitDefinition& unit = UnitDefinitions::Get(passenger.DefinitionId);
    for (int place = 0; place < ExitPlaces; ++place) {
        const double turned = angle + 2 * std::numbers::pi * place / ExitPlaces;
        const WorldPosition ground{transport.Position.X + ExitDistance * Cos(turned), 0,
                                   transport.Position.Z + ExitDistance * Sin(turned)};
        // Not on the other side of a wall or a stream.
        if (CanTraverse(grid_, transport.Position, ground, {.Radius = 1}) &&
            !IsTaken(authority_.State(), ground, unit)) {
            return ground;
        }
    }
    return std::nullopt;
}

std::span<const EntityState> TransportRules::Aboard(const EntityKey& transport) const {
    const auto aboard = passengers_.find(transport);
    return aboard == passengers_.end() ? std::span<const EntityState>() : aboard->second;
}

std::vector<EntityState> TransportRules::Forget(const EntityKey& transport) {
    const auto aboard = passengers_.extract(transport);
    return aboard ? std::move(aboard.mapped()) : std::vector<EntityState>();
}

int TransportRules::Count() const {
    std::size_t count = 0;
    for (const auto& [transport, passengers] : passengers_) {
        count += passengers.size();
    }
    return static_cast<int>(count);
}

std::vector<TransportSnapshot> TransportRules::Snapshot() const {
    std::vector<TransportSnapshot> snapshots;
    for (const auto& [key, passengers] : passengers_) {
        if (const auto transport = TryTransport(key)) {
            TransportSnapshot& snapshot = snapshots.emplace_back();
            snapshot.Transport = key;
            snapshot.Owner = transport->Owner;
            snapshot.Capacity = UnitDefinitions::Get(transport->DefinitionId).Capacity;
            for (const EntityState& passenger : passengers) {
                snapshot.Passengers.push_back(
                    {passenger.DefinitionId, passenger.HitPoints, passenger.MaxHitPoints, passenger.Key});
            }
        }
    }
    return snapshots;
}

}  // namespace Ordovan::Rules
