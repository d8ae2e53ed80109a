#pragma once

// The buildings of one match: where they may stand, how they grow, who owns them, and when they are gone.
//
//     BuildingRules buildings(authority, grid, budget, BuildingRulesOptions::FromMode(kind, sandboxOwner));
//     const auto yard = buildings.TryCreateStartingBuilding(owner, "ConstructionYard", {10, 12});
//     buildings.ConstructionTick(0.1);

#include <cstdint>
#include <deque>
#include <functional>
#include <optional>
#include <string_view>
#include <vector>

#include "Base/Faults.h"
#include "Base/SlotMap.h"
#include "Core/Economy/BuildPrivileges.h"
#include "Core/Economy/BuildingBudget.h"
#include "Core/Economy/Displacement.h"
#include "Core/Map/OccupancyGrid.h"
#include "Core/Match/Commands.h"
#include "Core/Match/MatchBinding.h"
#include "Definitions/BuildingDefinitions.h"

namespace Ordovan::Core {

struct BuildingRulesOptions {
    /// 0 to 1000.
    double ConstructionSpeedMultiplier = 1;
    BuildPrivileges Privileges{};
    /// Most buildings of all owners together.
    std::optional<int> BuildingLimit{};

    static BuildingRulesOptions FromMode(MatchKind kind, std::optional<std::int64_t> sandboxOwner = {});
    /// Throws ArgumentRangeError for values out of bounds.
    void Check() const;
};

struct BuildingSnapshot {
    EntityKey Key;
    Name DefinitionId;
    std::int64_t Owner = 0;
    /// 0 for a neutral owner.
    int Team = 0;
    CellRectangle Footprint;
    bool IsBuilt = false;
    /// 0 to 1.
    double BuildProgress = 0;
    MatchStamp Stamp;

    bool operator==(const BuildingSnapshot&) const = default;
};

/// "This building is finished": drained by production, which gives it the unit that comes with it.
struct BuildingCompletionRecord {
    EntityKey Key;
    Name DefinitionId;
    std::int64_t Owner = 0;
    int Team = 0;
    MatchStamp Stamp;

    bool operator==(const BuildingCompletionRecord&) const = default;
};

class BuildingRules final : public ICommandHandler {
public:
    /// Tells whether crystal lies in a cell now.
    using CrystalTest = std::function<bool(int cellX, int cellZ)>;

    BuildingRules(MatchAuthority& authority, OccupancyGrid& occupancy, IBuildingBudget& budget,
                  const BuildingRulesOptions& options = {}, CrystalTest isResourceCell = {});

    MatchAuthority& Authority() const { return match_.Authority(); }
    const MatchStamp& Stamp() const { return match_.Stamp(); }
    OccupancyGrid& Occupancy() const { return occupancy_; }
    const BuildingRulesOptions& Options() const { return options_; }
    std::size_t BuildingCount() const { return tracked_.Size(); }
    bool IsValid() const;

    SafeRefusal Validate(const CommandExecution& execution) override;
    void Commit(const CommandExecution& execution) override;

    /// What an ordinary placement would be told; None when it may go ahead.
    SafeRefusal CheckPlacement(std::int64_t owner, std::string_view buildingType, CellCoordinate cell) const;
    /// A finished building without price, prerequisites or neighbours: bases at the start, derricks, unfolded yards.
    bool CanPlaceStartingAt(std::int64_t owner, std::string_view buildingType, CellCoordinate cell) const;
    std::optional<EntityKey> TryCreateStartingBuilding(std::int64_t owner, std::string_view buildingType,
                                                       CellCoordinate cell);

    bool IsInstantFor(std::int64_t owner) const { return options_.Privileges.IsInstantFor(owner); }
    bool HasTechUnlockFor(std::int64_t owner) const { return options_.Privileges.HasTechUnlockFor(owner); }
    bool CanSetSandboxPolicy(const MatchStamp& expected, std::int64_t owner) const;
    bool TrySetSandboxPolicy(const MatchStamp& expected, std::int64_t owner, bool unlockTech, bool instant);

    /// Whether the owner has a finished building of this type.
    bool HasFinished(std::int64_t owner, std::string_view buildingType) const;
    /// Those that stand, by id.
    std::vector<BuildingSnapshot> SnapshotBuildings() const;
    std::optional<BuildingSnapshot> TryGetBuildingSnapshot(const EntityKey& key) const;

    bool ConstructionTick(double dt);
    /// Forgets buildings that are gone or dead, and answers how many.
    int Reconcile();
    bool TryTransferOwnership(const MatchStamp& expected, const EntityKey& key, std::int64_t expectedOwner,
                              std::int64_t newOwner);
    bool DestroyBuilding(const EntityKey& key);
    /// Takes up to `budget` (1 to 64) records of finished buildings.
    std::vector<BuildingCompletionRecord> DrainCompletions(int budget);

    void Invalidate();

private:
    enum class Placement {
        /// By a player, under all rules.
        Ordered,
        /// By the game: only the ground must be free.
        Granted
    };
    /// What was found where a building is to stand.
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
    SafeRefusal CheckRequirements(std::int64_t owner, const BuildingDefinition& building) const;
    bool HasBuildings(std::int64_t owner) const;
    bool IsOwnBuilding(std::int64_t owner, const EntityKey& key) const;
    bool IsCrystal(const CellRectangle& footprint) const;
    /// Wall to wall with another building.
    bool HasNeighbours(const CellRectangle& footprint) const;
    /// Near the owner's other buildings, if there are any.
    bool IsNearBase(std::int64_t owner, const CellRectangle& footprint) const;

    /// All of it or nothing: an error leaves entities, grid and credits as they were.
    EntityKey Place(std::int64_t owner, const Site& site, Placement placement);
    std::unique_ptr<IBuildingReservation> Reserve(std::int64_t owner, double cost);

    BuildingSnapshot Describe(const EntityState& entity, const TrackedBuilding& building) const;
    void Forget(const EntityKey& key);

    MatchBinding match_;
    OccupancyGrid& occupancy_;
    IBuildingBudget& budget_;
    BuildingRulesOptions options_;
    CrystalTest isResourceCell_;
    SlotMap<EntityKey, TrackedBuilding> tracked_;
    /// Finished, and not yet drained.
    std::deque<EntityKey> completions_;
    mutable Faults faults_{"OV Buildings"};
};

}  // namespace Ordovan::Core
