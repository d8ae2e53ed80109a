#pragma once

// The buildings of one match: where they may stand, how they grow, who owns them, and when they are gone.
//
//     BuildingRules buildings(economy, BuildingRulesOptions::FromMode(kind, sandboxOwner));
//     const auto yard = buildings.TryCreateStartingBuilding(owner, "ConstructionYard", {10, 12});
//     buildings.ConstructionTick(0.1);

#include <optional>
#include <string_view>
#include <vector>

#include "Base/SlotMap.h"
#include "Definitions/BuildingDefinitions.h"
#include "Rules/Commands/CommandHandler.h"
#include "Rules/Construction/BuildPrivileges.h"
#include "Rules/Construction/Displacement.h"
#include "Rules/Economy/EconomyRules.h"

namespace Ordovan::Rules {

using namespace Match;

struct BuildingRulesOptions {
    /// How fast buildings rise, as a multiple of the usual speed.
    double ConstructionSpeedMultiplier = 1;
    BuildPrivileges Privileges{};
    /// The most buildings that may stand at a time, of all owners together.
    std::optional<int> BuildingLimit{};

    static BuildingRulesOptions FromMode(MatchKind kind, std::optional<std::int64_t> sandboxOwner = {});
};

class BuildingRules final : public ICommandHandler {
public:
    explicit BuildingRules(EconomyRules& economy, const BuildingRulesOptions& options = {});

    MatchAuthority& Authority() const { return authority_; }
    OccupancyGrid& Occupancy() const { return grid_; }
    const BuildingRulesOptions& Options() const { return options_; }
    std::size_t BuildingCount() const { return tracked_.Size(); }

    SafeRefusal Validate(const CommandExecution& execution) override;
    void Commit(const CommandExecution& execution) override;

    /// Why a player could not order this building here now; None when they can.
    SafeRefusal CheckPlacement(std::int64_t owner, std::string_view buildingType, CellCoordinate cell) const;
    /// A finished building without price, prerequisites or neighbours: bases at the start, derricks, unfolded yards.
    bool CanPlaceStartingAt(std::int64_t owner, std::string_view buildingType, CellCoordinate cell) const;
    std::optional<EntityKey> TryCreateStartingBuilding(std::int64_t owner, std::string_view buildingType,
                                                       CellCoordinate cell);

    bool IsInstantFor(std::int64_t owner) const { return options_.Privileges.IsInstantFor(owner); }
    bool HasTechUnlockFor(std::int64_t owner) const { return options_.Privileges.HasTechUnlockFor(owner); }
    /// The owner of a sandbox match changes what they may do.
    void SetPrivileges(bool unlockTech, bool instant);

    /// Whether the owner has a finished building of this type.
    bool HasFinished(std::int64_t owner, std::string_view buildingType) const;
    /// Whether this building stands, and is built.
    bool IsFinished(const EntityKey& building) const;
    /// All buildings that stand, finished or not, by id.
    std::vector<BuildingSnapshot> SnapshotBuildings() const;
    std::optional<BuildingSnapshot> TryGetBuildingSnapshot(const EntityKey& key) const;

    void ConstructionTick(double dt);
    /// Forgets buildings that are gone or dead.
    void Reconcile();
    void TransferOwnership(const EntityKey& building, std::int64_t newOwner);
    /// False when there is no such building any more.
    bool DestroyBuilding(const EntityKey& building);
    /// Those that players have built and that were finished since the last call: production gives them the units that
    /// come with them.
    std::vector<BuildingSnapshot> TakeCompleted();

private:
    class Builder;
    enum class Placement {
        /// A player orders the building, under all rules.
        Ordered,
        /// The game grants the building: only the ground must be free.
        Granted
    };
    /// What a survey has found where a building is to stand.
    struct Site {
        SafeRefusal Refusal = SafeRefusal::InvalidPlacement;
        const BuildingDefinition* Building = nullptr;
        CellRectangle Footprint{};
        std::vector<Displacement> Displaced{};
    };
    struct TrackedBuilding {
        Name DefinitionId;
        CellRectangle Footprint;
        double BuildProgress = 0;

        bool IsBuilt() const { return BuildProgress >= 1; }
    };

    /// Nobody, or somebody who plays.
    bool MayOwnBuildings(std::int64_t owner) const;
    Site Survey(std::int64_t owner, std::string_view buildingType, CellCoordinate cell, Placement placement) const;
    /// Whether it is the owner's, and others may stand around it.
    bool IsBase(std::int64_t owner, const EntityKey& key) const;
    bool IsOwnBuilding(std::int64_t owner, const EntityKey& key) const;

    /// Puts the building up. None when the match holds no more entities.
    std::optional<EntityKey> TryPlace(std::int64_t owner, const Site& site, Placement placement);

    BuildingSnapshot Describe(const EntityState& entity, const TrackedBuilding& building) const;
    void Forget(const EntityKey& key);

    EconomyRules& economy_;
    MatchAuthority& authority_;
    OccupancyGrid& grid_;
    BuildingRulesOptions options_;
    SlotMap<EntityKey, TrackedBuilding> tracked_;
    std::vector<EntityKey> completed_;
};

}  // namespace Ordovan::Rules
