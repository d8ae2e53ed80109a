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

#include "Match/Modes/TrainingLesson.h"
#include "Rules/Construction/BuildingRules.h"
#include "Rules/MatchRules.h"
#include "Rules/Orders/Marching/Footwork.h"

namespace Ordovan::Hosting {

class TrainingField {
public:
    explicit TrainingField(Rules::MatchRules& rules);

    /// Once, in a match that has just started. None when the map has no room for a lesson, or there is no opponent.
    std::optional<Match::TrainingScenario> TryPrepare();
    /// Does as planned and answers what the lesson is about now. None when that failed; then a part of it may be done.
    std::optional<Match::TrainingScenario> TryRestore(const Match::TrainingResetPlan& plan,
                                                      Match::TrainingScenario scenario);
    /// None until it is prepared.
    const std::optional<Match::TrainingAnchors>& Anchors() const { return anchors_; }
    /// The player still has all kinds of buildings that they began with, and a harvester that gets to the refinery.
    bool IsBaseWhole() const { return LostBuildings().empty() && HasWorkingHarvester(); }
    /// Lets the player see the outpost from afar.
    Rules::VisionSource SightOfOutpost() const;

private:
    static constexpr std::string_view OutpostId = "PowerPlant";
    /// Cells around a wanted place in which another one will do.
    static constexpr int SearchRadius = 8;

    struct BaseBuilding {
        Name Type;
        Match::CellCoordinate Cell;
    };
    using CellTest = std::function<bool(Match::CellCoordinate cell)>;

    // Finding the ground
    std::optional<Match::EntityKey> TryLayOut(const Match::WorldPosition& yard, const Match::WorldPosition& exit);
    /// All cells that the player's units get to.
    CellTest FindReachableFrom(const Match::WorldPosition& place) const;
    /// The nearest that passes.
    std::optional<Match::WorldPosition> FindPlace(const Match::WorldPosition& center, const CellTest& accepts) const;
    bool IsOpen(Match::CellCoordinate cell) const;
    /// Crystal that would poison the soldiers who attack what stands here.
    std::vector<Match::CellCoordinate> CrystalNear(const Match::CellRectangle& footprint) const;
    /// The lowest cell of an outpost that stands around `center`.
    std::optional<Match::CellCoordinate> OutpostCornerAt(const Match::WorldPosition& center) const;

    // What stands on it
    std::vector<Match::BuildingSnapshot> OwnBuildings() const;
    std::vector<BaseBuilding> LostBuildings() const;
    std::vector<Match::EntityState> OwnHarvesters() const;
    Match::BuildingSnapshot Refinery() const;
    /// One that is shut in somewhere is of no use.
    bool HasWorkingHarvester() const;
    std::optional<Match::EntityKey> TryBuildNear(std::int64_t owner, std::string_view type, Match::CellCoordinate cell,
                                                 int radius);
    std::vector<Match::EntityKey> SpawnSquad(int size);
    std::optional<Match::EntityKey> TrySpawnTarget();
    bool SetHitPoints(const Match::EntityKey& key, double hitPoints);

    // Putting things back
    /// A refinery that is walled in gets no crystal.
    void RemoveWalls();
    bool RestoreBase();
    bool RestoreOutpost(const Match::TrainingResetPlan& plan, Match::EntityKey& outpost);
    bool RestoreTarget(const Match::TrainingResetPlan& plan, Match::EntityKey& target);
    void RemoveFighters();
    /// It may have spread there since the lesson began.
    void RemoveCrystalAroundOutpost();

    Rules::MatchRules& rules_;
    std::int64_t human_;
    std::int64_t opponent_;
    /// As it was at the start.
    std::vector<BaseBuilding> base_;
    /// From the base to the outpost, of length 1.
    Match::GroundVector direction_;
    std::optional<Match::TrainingAnchors> anchors_;
};

}  // namespace Ordovan::Hosting
