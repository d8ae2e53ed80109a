#pragma once

// The search for one unit's path, done in small operations. It tries the straight line first; then it follows a flow
// field to the goal, and pulls that way taut. Who is to break through begins again toward the building in the way.

#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "Rules/Navigation/BreachSearch.h"
#include "Rules/Navigation/Navigation.h"
#include "Rules/Navigation/TautPath.h"

namespace Ordovan::Rules {

using namespace Match;

class PathSearch {
public:
    using Progress = SearchProgress;

    /// Both ends and a shared goal must lie on the grid.
    PathSearch(const OccupancyGrid& grid, NavigationCache& cache, const PathRequest& request);

    /// One operation. A stage goes on into the next within it, except after work on the grid.
    Progress Step();

    /// How a finished search has ended: Complete, NoPath or PathLimit.
    NavigationStatus Status() const { return status_; }
    std::vector<WorldPosition> TakeWaypoints() { return std::move(waypoints_); }

private:
    enum class Stage { DirectLine, FirstCell, Areas, LastCell, Field, Walk, Tighten, Breach };

    int CellOf(const WorldPosition& position) const;
    /// In cells, also across.
    int DistanceBetween(int cell, int other) const;
    WorldPosition CenterOf(int cell, double height) const;
    SegmentProbe Probe(const WorldPosition& from, const WorldPosition& to) const;
    /// True once the probe has its answer; else moves it on.
    bool ProbeIsDone();

    const WalkableAreas& Areas() { return cache_.Areas({request_.Body}); }
    /// False while all fields are in use.
    bool TryFindField();
    Progress GrowField();
    /// One cell along the field. None once that is at the goal.
    std::optional<Progress> Walk();
    Progress BeginAgain();
    Progress TryOwnGoal();
    Progress TryBreach();
    Progress LookForBreach();
    Progress GoInstead(const WorldPosition& goal);
    Progress Finish(NavigationStatus status);

    const OccupancyGrid& grid_;
    NavigationCache& cache_;
    PathRequest request_;
    Stage stage_ = Stage::DirectLine;
    SegmentProbe probe_;
    int startCell_;
    /// The cell that the search leads to; that of the shared goal first, when there is one.
    int goalCell_;
    /// Units whose goals lie around a building take one way there, and part only near it.
    std::optional<int> groupGoalCell_;
    std::shared_ptr<FlowField> field_;
    int newBeginnings_ = 0;

    int cell_ = 0;
    int walked_ = 0;
    TautPath path_;

    std::optional<BreachSearch> breach_;

    NavigationStatus status_ = NavigationStatus::Pending;
    std::vector<WorldPosition> waypoints_;
};

}  // namespace Ordovan::Rules
