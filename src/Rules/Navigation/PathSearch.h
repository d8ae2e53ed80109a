#pragma once

// The search for one unit's path, done in small operations. It tries the straight line first; then it follows a flow
// field to the goal, keeps the corners of that way, and cuts those that can be cut.

#include <cstddef>
#include <memory>
#include <utility>
#include <vector>

#include "Rules/Navigation/Navigation.h"
#include "Rules/Navigation/NavigationCache.h"

namespace Ordovan::Rules {

using namespace Match;

class PathSearch {
public:
    enum class Progress {
        Working,
        /// Nothing was done: all shared fields are in use by others.
        Waiting,
        Finished
    };

    /// Both ends and a shared goal must lie on the grid.
    PathSearch(const OccupancyGrid& grid, NavigationCache& cache, const PathRequest& request);

    /// One operation. A stage goes on into the next within it, except after work on the grid.
    Progress Step();

    /// How a finished search has ended: Complete, NoPath or PathLimit.
    NavigationStatus Status() const { return status_; }
    std::vector<WorldPosition> TakeWaypoints() { return std::move(waypoints_); }

private:
    enum class Stage { DirectLine, FirstCell, Areas, LastCell, Field, Walk, Straighten };

    int CellOf(const WorldPosition& position) const;
    WorldPosition CenterOf(int cell, double height) const;
    SegmentProbe Probe(const WorldPosition& from, const WorldPosition& to) const;
    /// True once the probe has its answer; else moves it on.
    bool ProbeIsDone();

    Progress TryOwnGoal();
    Progress Straighten();
    void Extend(const WorldPosition& point);
    Progress Finish(NavigationStatus status);

    const OccupancyGrid& grid_;
    NavigationCache& cache_;
    PathRequest request_;
    Stage stage_ = Stage::DirectLine;
    SegmentProbe probe_;
    int startCell_;
    /// The cell that the search leads to; that of the shared goal first, when there is one.
    int goalCell_;
    std::shared_ptr<WalkableAreas> areas_;
    std::shared_ptr<FlowField> field_;

    int cell_ = 0;
    int walked_ = 0;
    WorldPosition lastPoint_;
    std::vector<WorldPosition> corners_;

    WorldPosition anchor_;
    std::size_t nextCorner_ = 0;
    int straightenSteps_ = 0;

    NavigationStatus status_ = NavigationStatus::Pending;
    std::vector<WorldPosition> waypoints_;
};

}  // namespace Ordovan::Rules
