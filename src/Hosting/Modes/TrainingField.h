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

#include "Core/Economy/BuildingRules.h"
#include "Core/Modes/TrainingLesson.h"
#include "Core/Orders/Footwork.h"

namespace Ordovan::Hosting {

struct MatchRules;

class TrainingField {
public:
    explicit TrainingField(MatchRules& rules);

    /// Once, in a match that has just started. None when the map has no room for a lesson, or there is no opponent.
    std::optional<Core::TrainingScenario> TryPrepare();
    /// Does as planned and answers what the lesson is about now. None when that failed; then a part of it may be done.
    std::optional<Core::TrainingScenario> TryRestore(const Core::TrainingResetPlan& plan,
                                                     Core::TrainingScenario scenario);
    /// None until it is prepared.
    const std::optional<Core::TrainingAnchors>& Anchors() const { return anchors_; }

private:
    static constexpr std::string_view OutpostId = "PowerPlant";
    /// Cells around a wanted place in which another one will do.
    static constexpr int SearchRadius = 8;

    struct BaseBuilding {
        Name Type;
        Core::CellCoordinate Cell;
    };
    using CellTest = std::function<bool(Core::CellCoordinate cell)>;

    // Finding the ground
    std::optional<Core::EntityKey> TryLayOut(const Core::WorldPosition& yard, const Core::WorldPosition& exit);
    /// All cells that the player's units get to.
    CellTest FindReachableFrom(const Core::WorldPosition& place) const;
    /// The nearest that passes, in growing squares.
    std::optional<Core::CellCoordinate> FindCell(Core::CellCoordinate center, int radius,
                                                 const CellTest& accepts) const;
    std::optional<Core::WorldPosition> FindPlace(const Core::WorldPosition& center, const CellTest& accepts) const;
    bool IsOpen(Core::CellCoordinate cell) const;
    /// The lowest cell of an outpost that stands around `center`.
    std::optional<Core::CellCoordinate> OutpostCornerAt(const Core::WorldPosition& center) const;

    // What stands on it
    std::vector<Core::BuildingSnapshot> OwnBuildings() const;
    std::optional<Core::EntityState> FindHarvester() const;
    std::optional<Core::EntityKey> TryBuildNear(std::int64_t owner, std::string_view type, Core::CellCoordinate cell,
                                                int radius);
    std::vector<Core::EntityKey> SpawnSquad(int size);
    std::optional<Core::EntityKey> TrySpawnTarget();
    bool SetHitPoints(const Core::EntityKey& key, double hitPoints);

    // Putting things back
    bool RestoreBase();
    bool RestoreOutpost(const Core::TrainingResetPlan& plan, Core::EntityKey& outpost);
    bool RestoreTarget(const Core::TrainingResetPlan& plan, Core::EntityKey& target);
    void RemoveFighters();

    MatchRules& rules_;
    std::int64_t human_;
    std::int64_t opponent_;
    /// As it was at the start.
    std::vector<BaseBuilding> base_;
    /// From the base to the outpost, of length 1.
    Core::GroundVector direction_;
    std::optional<Core::TrainingAnchors> anchors_;
};

}  // namespace Ordovan::Hosting
