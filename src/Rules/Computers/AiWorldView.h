#pragma once

// All that the computer commander of one seat knows of the match. It reads what a human could read, and acts through
// commands alone.
//
//     AiWorldView world(owner, blueprint, economy, buildings, production, visibility);
//     BasicCommander commander(actor, router, world, AiDifficulty::Normal, AiPersonality::Rush);

#include <cstdint>
#include <functional>
#include <optional>
#include <string_view>
#include <vector>

#include "Match/Map/MapBlueprint.h"
#include "Match/Picture/AbilityRecords.h"
#include "Match/Picture/Snapshots.h"
#include "Match/Picture/SupplyTruckSnapshot.h"
#include "Rules/Production/ProductionRules.h"
#include "Rules/Vision/TeamVisibility.h"

namespace Ordovan::Rules {

using namespace Match;

class AiWorldView {
public:
    /// All of them must outlive the view.
    AiWorldView(std::int64_t owner, const MapBlueprint& blueprint, const EconomyRules& economy,
                const BuildingRules& buildings, const ProductionRules& production, const TeamVisibility& visibility);

    /// Without it, nobody knows how supply trucks are doing.
    std::function<std::optional<SupplyTruckSnapshot>(const EntityKey& truck)> SupplyLookup;

    /// Everybody sees how bridges are doing. Without it, there are none.
    std::function<std::vector<BridgeSnapshot>()> BridgeLookup;

    /// Without it, the owner can call nothing down.
    std::function<std::vector<AbilitySnapshot>()> StrikeLookup;

    std::int64_t Owner() const { return owner_; }
    int Team() const { return team_; }
    const MatchState& State() const { return state_; }

    double Credits() const { return economy_.GetCredits(owner_); }
    double EnergyProduced() const { return economy_.GetEnergyProduced(owner_); }
    double EnergyConsumed() const { return economy_.GetEnergyConsumed(owner_); }

    /// Everybody's, by id. Where neutral ones stand is no secret; those of enemies count only when in sight.
    std::vector<BuildingSnapshot> Buildings() const { return buildings_.SnapshotBuildings(); }
    /// It lies open for everybody.
    SharedList<ResourceCellSnapshot> Crystal() const { return economy_.SnapshotResources(); }
    SafeRefusal CheckPlacement(std::string_view buildingType, CellCoordinate cell) const;
    std::optional<ProductionQueueSnapshot> TryGetQueue(const EntityKey& building) const;
    std::optional<SupplyTruckSnapshot> TryGetOwnSupplyTruck(const EntityKey& truck) const;

    /// Superweapons and soldiers by air, ready or not.
    std::vector<AbilitySnapshot> Strikes() const;
    std::vector<BridgeSnapshot> Bridges() const;
    /// One gets from one place to the other, over bridges that stand and past buildings.
    bool AreJoined(const WorldPosition& from, const WorldPosition& to) const;

    /// Whether the team sees the entity now.
    bool IsInSight(const EntityState& entity) const { return visibility_.IsVisible(team_, entity); }
    bool IsInSight(const WorldPosition& place) const { return visibility_.IsPositionVisible(team_, place); }
    /// Whether the entity lives and is of another team that plays. Neutral ones never are.
    bool IsHostile(const EntityState& entity) const;
    /// A construction yard in sight, else any building that is no derrick.
    std::optional<WorldPosition> EnemyBaseInSight() const;
    /// The map tells everybody.
    std::optional<WorldPosition> EnemyStart() const;

private:
    std::int64_t owner_;
    int team_;
    const MatchState& state_;
    const MapBlueprint& blueprint_;
    const EconomyRules& economy_;
    const BuildingRules& buildings_;
    const ProductionRules& production_;
    const TeamVisibility& visibility_;
};

}  // namespace Ordovan::Rules
