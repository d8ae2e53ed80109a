#pragma once

// The ground on which a lesson is given. From the player's base toward the middle of the map there wait their squad,
// then a target, and behind it an outpost, all within their reach. When the player gets into a dead end, it puts things
// back.
//
//     TrainingField field(rules);
//     if (const auto scenario = field.TryPrepare()) training.BindScenario(*scenario);

#include <functional>
#include <optional>
#include <string_view>
#include <vector>

#include "Core/Economy/Construction/BuildingRules.h"
#include "Core/Modes/TrainingLesson.h"
#include "Core/Orders/Marching/Footwork.h"

namespace Ordovan::Core {

struct MatchRules;

class TrainingField {
public:
    explicit TrainingField(MatchRules& rules);

    /// Once, in a match that has just started. None when the map has no room for a lesson, or there is no opponent.
    std::optional<TrainingScenario> TryPrepare();
    /// Does as planned and answers what the lesson is about now. None when that failed; then a part of it may be done.
    std::optional<TrainingScenario> TryRestore(const TrainingResetPlan& plan, TrainingScenario scenario);
    /// None until it is prepared.
    const std::optional<TrainingAnchors>& Anchors() const { return anchors_; }

private:
    static constexpr std::string_view OutpostId = "PowerPlant";
    /// Cells around a wanted place in which another one will do.
    static constexpr int SearchRadius = 8;

    struct BaseBuilding {
        Name Type;
        CellCoordinate Cell;
    };
    using CellTest = std::function<bool(CellCoordinate cell)>;

    // Finding the ground
    std::optional<EntityKey> TryLayOut(const WorldPosition& yard, const WorldPosition& exit);
    /// All cells that the player's units get to.
    CellTest FindReachableFrom(const WorldPosition& place) const;
    /// The nearest that passes, in growing squares.
    std::optional<CellCoordinate> FindCell(CellCoordinate center, int radius, const CellTest& accepts) const;
    std::optional<WorldPosition> FindPlace(const WorldPosition& center, const CellTest& accepts) const;
    bool IsOpen(CellCoordinate cell) const;
    /// The lowest cell of an outpost that stands around `center`.
    std::optional<CellCoordinate> OutpostCornerAt(const WorldPosition& center) const;

    // What stands on it
    std::vector<BuildingSnapshot> OwnBuildings() const;
    std::optional<EntityState> FindHarvester() const;
    std::optional<EntityKey> TryBuildNear(std::int64_t owner, std::string_view type, CellCoordinate cell, int radius);
    std::vector<EntityKey> SpawnSquad(int size);
    std::optional<EntityKey> TrySpawnTarget();
    bool SetHitPoints(const EntityKey& key, double hitPoints);

    // Putting things back
    bool RestoreBase();
    bool RestoreOutpost(const TrainingResetPlan& plan, EntityKey& outpost);
    bool RestoreTarget(const TrainingResetPlan& plan, EntityKey& target);
    void RemoveFighters();

    MatchRules& rules_;
    std::int64_t human_;
    std::int64_t opponent_;
    /// As it was at the start.
    std::vector<BaseBuilding> base_;
    /// From the base to the outpost, of length 1.
    GroundVector direction_;
    std::optional<TrainingAnchors> anchors_;
};

}  // namespace Ordovan::Core
