// What players tell their trucks and decoys.

#include "Rules/Support/SupplyRules.h"

#include <algorithm>
#include <array>
#include <numbers>

#include "Base/Trigonometry.h"
#include "Definitions/AbilityDefinitions.h"
#include "Rules/State/FactionCatalog.h"
#include "Rules/State/StandingRoom.h"

namespace Ordovan::Rules {
namespace {

/// Places around a truck where a decoy may stand.
constexpr int RingPlaces = 12;

double DecoyCost() {
    return AbilityDefinitions::Get(SupplyConfig::LoadDecoyAbility).Cost;
}

// Keeps the order of the selection, which later decides which truck loads and which one sets the
// direction when they deploy. Validate and Commit both call it, so they choose by the same rule.
std::vector<EntityKey> SelectedTrucks(const CommandExecution& execution) {
    std::vector<EntityKey> trucks;
    std::ranges::copy_if(execution.OwnedSelection, std::back_inserter(trucks), [&](const EntityKey& unit) {
        const auto entity = execution.State.TryGetLiving(unit);
        return entity && UnitDefinitions::Has(entity->DefinitionId, &UnitDefinition::IsSupplyTruck);
    });
    return trucks;
}

/// Whether every cell that a decoy would touch can be walked on.
bool HasRoomForDecoy(const OccupancyGrid& grid, const WorldPosition& place) {
    const double half = UnitDefinitions::Get(SupplyConfig::DecoyId).Footprint / 2;
    // A footprint of 4 at X 10 reaches from 8 to 12. The two corners span the cells to check; if
    // either has no cell, there is no room.
    const auto low = grid.WorldToCell({place.X - half, 0, place.Z - half});
    const auto high = grid.WorldToCell({place.X + half, 0, place.Z + half});
    return low && high &&
           CellRectangle::Between(*low, *high).HasOnly([&](CellCoordinate cell) { return grid.IsWalkable(cell); });
}

}  // namespace

// Whatever isn't loading a decoy counts as deploying. That passes even while all trucks are in
// transition, and Commit then changes nothing.
SafeRefusal SupplyRules::Validate(const CommandExecution& execution) {
    const std::string& ability = std::get<Payload::UnitsAbility>(execution.Request.Payload).Ability;
    const std::vector<EntityKey> trucks = SelectedTrucks(execution);
    if (trucks.empty()) {
        return SafeRefusal::MissingPrerequisites;
    }
    return ability == SupplyConfig::LoadDecoyAbility ? CheckLoading(execution.Actor->Owner(), trucks)
                                                     : SafeRefusal::None;
}

// Refuses only when no truck could load. If all are full it is the limit; if one is full and the
// other is charging, it is the charge. Passing means that at least one has room and isn't
// charging, which LoadDecoy relies on.
SafeRefusal SupplyRules::CheckLoading(std::int64_t owner, const std::vector<EntityKey>& trucks) const {
    const auto isFull = [this](const EntityKey& truck) { return !Find(truck).HasRoom(); };
    if (std::ranges::all_of(trucks, isFull)) {
        return SafeRefusal::UnitLimit;
    }
    if (std::ranges::all_of(trucks,
                            [&](const EntityKey& truck) { return isFull(truck) || Find(truck).ChargeEndsAt; })) {
        return SafeRefusal::AbilityCharging;
    }
    return economy_.HasCredits(owner, DecoyCost()) ? SafeRefusal::None : SafeRefusal::InsufficientCredits;
}

void SupplyRules::Commit(const CommandExecution& execution) {
    const std::vector<EntityKey> trucks = SelectedTrucks(execution);
    if (std::get<Payload::UnitsAbility>(execution.Request.Payload).Ability == SupplyConfig::LoadDecoyAbility) {
        LoadDecoy(execution.Actor->Owner(), trucks);
    } else {
        ToggleDeployment(trucks);
    }
}

// One command loads one decoy, into the first truck that can take it. CheckLoading has made sure
// that there is one.
void SupplyRules::LoadDecoy(std::int64_t owner, const std::vector<EntityKey>& trucks) {
    const auto loads = std::ranges::find_if(
        trucks, [this](const EntityKey& truck) { return Find(truck).HasRoom() && !Find(truck).ChargeEndsAt; });
    // The charge begins only once the price is paid. The cargo doesn't grow yet; only the time
    // when the charge ends is set.
    if (economy_.RemoveCredits(owner, DecoyCost())) {
        trucks_[*loads].ChargeEndsAt = authority_.Now() + SupplyConfig::DecoyChargeSeconds;
    }
}

void SupplyRules::ToggleDeployment(const std::vector<EntityKey>& keys) {
    // The first one that can obey decides for all.
    const auto first = std::ranges::find_if(keys, [this](const EntityKey& key) { return !Find(key).IsInTransition(); });
    if (first == keys.end()) {
        return;
    }
    // Noted before the loop, which changes the first truck as well. If that one is mobile and the
    // second deployed, the mobile ones deploy and the second stays as it is. Trucks in transition
    // are in neither state and are passed over.
    const SupplyDeployState from = Find(*first).State;
    for (const EntityKey& key : keys) {
        SupplyTruck& truck = trucks_[key];
        if (truck.State == from) {
            truck.State =
                from == SupplyDeployState::Mobile ? SupplyDeployState::Deploying : SupplyDeployState::Undeploying;
            truck.TransitionEndsAt = authority_.Now() + SupplyConfig::DeploySeconds;
        }
    }
}

// One command works both ways: a truck puts its decoys down, a decoy is packed into a truck.
bool SupplyRules::HandlesUnload(const CommandExecution& execution) {
    const auto target = execution.State.TryGetEntity(std::get<Payload::Entity>(execution.Request.Payload).Target);
    return target && (UnitDefinitions::Has(target->DefinitionId, &UnitDefinition::IsSupplyTruck) ||
                      UnitDefinitions::Has(target->DefinitionId, &UnitDefinition::IsDecoy));
}

// The target must exist, which HandlesUnload has found out.
SafeRefusal SupplyRules::ValidateUnload(const CommandExecution& execution) const {
    const EntityState target =
        *authority_.State().TryGetEntity(std::get<Payload::Entity>(execution.Request.Payload).Target);
    const bool isDecoy = UnitDefinitions::Has(target.DefinitionId, &UnitDefinition::IsDecoy);
    if (isDecoy ? !FindTruckFor(target) : Find(target.Key).Cargo == 0) {
        return SafeRefusal::MissingPrerequisites;
    }
    // One free place is enough for a truck, even if it carries more; PlaceDecoys puts down as many
    // as fit.
    return isDecoy || FindPlaceForDecoy(target) ? SafeRefusal::None : SafeRefusal::InvalidPlacement;
}

std::optional<EntityKey> SupplyRules::FindTruckFor(const EntityState& decoy) const {
    std::optional<EntityKey> nearest;
    double least = SupplyConfig::PackRadius;
    const auto entities = authority_.State().SnapshotEntities();
    for (const EntityState& entity : *entities) {
        if (entity.Owner != decoy.Owner || !entity.IsAlive() ||
            !UnitDefinitions::Has(entity.DefinitionId, &UnitDefinition::IsSupplyTruck) || !Find(entity.Key).HasRoom()) {
            continue;
        }
        const double distance = GroundDistance(entity.Position, decoy.Position);
        // The first truck may stand at exactly the pack radius; a later one must be nearer. With a
        // radius of 10, a truck at 10 is taken, a second at 10 is not, and one at 9 replaces the
        // first. Among equals the lower id wins, as the list is sorted.
        if (nearest ? distance < least : distance <= least) {
            nearest = entity.Key;
            least = distance;
        }
    }
    return nearest;
}

// Returns the key of a decoy that was packed away, and nothing when a truck unloads.
std::optional<EntityKey> SupplyRules::CommitUnload(const CommandExecution& execution) {
    const EntityState target =
        *authority_.State().TryGetEntity(std::get<Payload::Entity>(execution.Request.Payload).Target);
    if (!UnitDefinitions::Has(target.DefinitionId, &UnitDefinition::IsDecoy)) {
        PlaceDecoys(target);
        return std::nullopt;
    }
    // Searches again by the same rule as ValidateUnload, which must have passed just before:
    // without a truck there would be no key to use.
    ++trucks_[*FindTruckFor(target)].Cargo;
    authority_.RemoveEntity(target.Key);
    return target.Key;
}

// Tries twelve places on a ring, 30 degrees apart, and takes the first free one. It begins half a
// turn from the heading: at heading 0, place 0 lies towards negative Z, place 3 towards negative X
// and place 6 towards positive Z.
std::optional<WorldPosition> SupplyRules::FindPlaceForDecoy(const EntityState& truck) const {
    const UnitDefinition& decoy = UnitDefinitions::Get(SupplyConfig::DecoyId);
    for (int place = 0; place < RingPlaces; ++place) {
        const double angle = truck.HeadingRadians + std::numbers::pi + 2 * std::numbers::pi * place / RingPlaces;
        const WorldPosition position{truck.Position.X + SupplyConfig::UnloadRingRadius * Sin(angle), 0,
                                     truck.Position.Z + SupplyConfig::UnloadRingRadius * Cos(angle)};
        // The grid answers for the ground, IsTaken for the units that stand on it; a place needs
        // both.
        if (HasRoomForDecoy(economy_.Occupancy(), position) && !IsTaken(authority_.State(), position, decoy)) {
            return position;
        }
    }
    return std::nullopt;
}

void SupplyRules::PlaceDecoys(const EntityState& entity) {
    SupplyTruck& truck = trucks_[entity.Key];
    // The owner's faction decides the decoy's hit points. TryUnitFor gives null for an unknown id,
    // so a faction that has trucks must know the decoy too.
    const UnitDefinition& decoy = *FactionCatalog::TryUnitFor(authority_.State(), entity.Owner, SupplyConfig::DecoyId);
    // The place is sought anew each time, because the decoy just added now stands in the way. The
    // cargo shrinks only after one was added: if two of three fit, one stays on the truck.
    for (; truck.Cargo > 0; --truck.Cargo) {
        const auto place = FindPlaceForDecoy(entity);
        if (!place || !authority_.TryAddEntity(EntityKind::Unit, decoy.Id, entity.Owner, *place, decoy.Hp, decoy.Hp)) {
            return;
        }
    }
}

}  // namespace Ordovan::Rules
