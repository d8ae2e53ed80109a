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
#include <unordered_set>
#include <vector>

#include "Base/SlotMap.h"
#include "Core/Economy/BuildingBudget.h"
#include "Core/Map/OccupancyGrid.h"
#include "Core/Match/MatchBinding.h"

namespace Ordovan::Core {

struct BuildingRulesOptions {
    /// 0 to 1000.
    double ConstructionSpeedMultiplier = 1;
    bool InstantBuild = false;
    bool UnlockAllTech = false;
    /// Most buildings of all owners together.
    std::optional<int> BuildingLimit;
    /// The one whom the two privileges above are for; everybody when there is none.
    std::optional<std::int64_t> SandboxOwner;

    bool IsInstantFor(std::int64_t owner) const;
    bool HasTechUnlockFor(std::int64_t owner) const;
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
    /// Throws InvalidOperationError when something changed since Validate.
    void Commit(const CommandExecution& execution) override;

    /// What an ordinary placement would be told; None when it may go ahead.
    SafeRefusal CheckPlacement(std::int64_t owner, std::string_view buildingType, CellCoordinate cell) const;
    bool CanPlaceAt(std::int64_t owner, std::string_view buildingType, CellCoordinate cell) const {
        return CheckPlacement(owner, buildingType, cell) == SafeRefusal::None;
    }
    /// A finished building without price, prerequisites or neighbours: bases at the start, derricks, unfolded yards.
    bool CanPlaceStartingAt(std::int64_t owner, std::string_view buildingType, CellCoordinate cell) const;
    std::optional<EntityKey> TryCreateStartingBuilding(std::int64_t owner, std::string_view buildingType,
                                                       CellCoordinate cell);

    bool IsInstantFor(std::int64_t owner) const;
    bool HasTechUnlockFor(std::int64_t owner) const;
    bool CanSetSandboxPolicy(const MatchStamp& expected, std::int64_t owner) const;
    bool TrySetSandboxPolicy(const MatchStamp& expected, std::int64_t owner, bool unlockTech, bool instant);

    /// By id.
    std::vector<BuildingSnapshot> SnapshotBuildings();
    std::optional<BuildingSnapshot> TryGetBuildingSnapshot(const EntityKey& key);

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
    struct TrackedBuilding {
        Name DefinitionId;
        CellRectangle Footprint;
        bool IsBuilt = false;
        double BuildProgress = 0;
        bool CompletionEmitted = false;
    };

    MatchBinding match_;
    OccupancyGrid& occupancy_;
    IBuildingBudget& budget_;
    BuildingRulesOptions options_;
    CrystalTest isResourceCell_;
    SlotMap<EntityKey, TrackedBuilding> tracked_;
    std::deque<BuildingCompletionRecord> completions_;
    bool mutating_ = false;
};

}  // namespace Ordovan::Core
