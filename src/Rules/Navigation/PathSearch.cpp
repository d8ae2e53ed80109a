/*
 * Carries one unit's search from request to waypoints as a chain of stages, one small operation
 * for each Step. Stages run downward from the straight line over the area check and the flow field
 * to the tightening, while TryOwnGoal, BeginAgain and GoInstead jump back up. The field is shared
 * through the cache and may be older than the ground; Areas() shows the ground as it is now, and
 * Walk tests one against the other. Finish leaves the stage as it is, so the caller has to stop
 * stepping once Finished is answered.
 */
#include "Rules/Navigation/PathSearch.h"

#include <algorithm>
#include <cstdlib>

namespace Ordovan::Rules {

namespace {

/// Points of a way before its corners are found.
constexpr int MaxWaypoints = 4096;
/// How often a search begins again because its way has been blocked in the meantime. Then it answers what it has: the
/// unit sets out, and asks again on the way.
constexpr int MaxNewBeginnings = 2;
/// So near to the goal of their group, in cells, units go each to their own.
constexpr int PartingDistance = 8;

}  // namespace

// CellOf reads grid_, so grid_ has to stay declared ahead of startCell_ and goalCell_ in the
// class.
PathSearch::PathSearch(const OccupancyGrid& grid, NavigationCache& cache, const PathRequest& request)
    : grid_(grid),
      cache_(cache),
      request_(request),
      probe_(grid, request.From, request.Goal, request.Body),
      startCell_(CellOf(request.From)),
      goalCell_(CellOf(request.SharedGoal.value_or(request.Goal))),
      path_(grid, request.Body, request.From) {}

PathSearch::Progress PathSearch::Step() {
    switch (stage_) {
        case Stage::DirectLine:
            if (!ProbeIsDone()) {
                return Progress::Working;
            }
            if (probe_.IsClear()) {
                waypoints_ = {request_.Goal};
                return Finish(NavigationStatus::Complete);
            }
            probe_ = Probe(request_.From, CenterOf(startCell_, request_.From.Y));
            stage_ = Stage::FirstCell;
            [[fallthrough]];

        case Stage::FirstCell:
            if (!ProbeIsDone()) {
                return Progress::Working;
            }
            // Every way along a field begins at the centre of the start cell. A unit that can't
            // get there straight has no path, even when it may break through.
            if (!probe_.IsClear()) {
                return Finish(NavigationStatus::NoPath);
            }
            stage_ = Stage::Areas;
            [[fallthrough]];

        case Stage::Areas:
            // Without this check an unreachable goal would take up a field and grow it to its end
            // before failing.
            if (!Areas().AreJoined(startCell_, goalCell_)) {
                return TryOwnGoal();
            }
            // With a shared goal this asks whether the unit's own goal lies in a clear line from
            // the centre of the shared cell. If so, the shared field serves to the end.
            probe_ = Probe(CenterOf(goalCell_, request_.Goal.Y), request_.Goal);
            stage_ = Stage::LastCell;
            [[fallthrough]];

        case Stage::LastCell:
            if (!ProbeIsDone()) {
                return Progress::Working;
            }
            if (!probe_.IsClear()) {
                // Makes TryFindField take the group's field first, while TryOwnGoal moves
                // goalCell_ on to the unit's own cell.
                groupGoalCell_ = goalCell_;
                return TryOwnGoal();
            }
            cell_ = startCell_;
            stage_ = Stage::Field;
            [[fallthrough]];

        case Stage::Field:
            if (!field_ && !TryFindField()) {
                return Progress::Waiting;
            }
            if (!field_->Reaches(cell_)) {
                return GrowField();
            }
            path_.Extend(CenterOf(cell_, request_.From.Y));
            stage_ = Stage::Walk;
            [[fallthrough]];

        case Stage::Walk:
            if (const auto progress = Walk()) {
                return *progress;
            }
            path_.End(request_.Goal);
            stage_ = Stage::Tighten;
            [[fallthrough]];

        case Stage::Tighten:
            if (!path_.Step()) {
                return Progress::Working;
            }
            waypoints_ = path_.TakeWaypoints();
            return Finish(NavigationStatus::Complete);

        case Stage::Breach:
            return LookForBreach();
    }
    return Progress::Finished;
}

bool PathSearch::TryFindField() {
    field_ = cache_.TryField(request_.Asker, groupGoalCell_.value_or(goalCell_), {request_.Body});
    return field_ != nullptr;
}

PathSearch::Progress PathSearch::GrowField() {
    // The areas had the goal joined to the start, so a complete field that misses cell_ no longer
    // fits the ground. Unlike Walk, this has no way to hand out once the new beginnings are spent.
    if (field_->IsComplete()) {
        return newBeginnings_ < MaxNewBeginnings ? BeginAgain() : Finish(NavigationStatus::NoPath);
    }
    field_->Step();
    return Progress::Working;
}

std::optional<PathSearch::Progress> PathSearch::Walk() {
    if (groupGoalCell_ && DistanceBetween(cell_, *groupGoalCell_) <= PartingDistance) {
        groupGoalCell_.reset();
        // The Field stage asks for a field only when none is held, so keeping this one would lead
        // on to the group's goal. cell_ and path_ stay, and the way goes on from here.
        field_.reset();
        stage_ = Stage::Field;
        return Progress::Working;
    }
    if (cell_ == goalCell_) {
        return std::nullopt;
    }
    // At most 4094 steps are taken: with the centre of the first cell and the goal, that makes
    // 4096 points on a way that doesn't part.
    if (++walked_ == MaxWaypoints - 1) {
        return Finish(NavigationStatus::PathLimit);
    }
    const int next = field_->NextCell(cell_);
    // With no new beginning left, the blocked step is taken all the same. The field is retired
    // even then, so that later searches don't get it.
    if (!Areas().CanStep(cell_, next)) {
        cache_.Retire(field_);
        if (newBeginnings_ < MaxNewBeginnings) {
            return BeginAgain();
        }
    }
    cell_ = next;
    path_.Extend(CenterOf(cell_, request_.From.Y));
    return Progress::Working;
}

/// The ground has changed since the field was made: it doesn't lead there any more.
PathSearch::Progress PathSearch::BeginAgain() {
    ++newBeginnings_;
    // Changes nothing after Walk, which has retired the field already, but GrowField needs it:
    // TryField would hand back the same field.
    cache_.Retire(field_);
    field_.reset();
    walked_ = 0;
    path_ = TautPath(grid_, request_.Body, request_.From);
    stage_ = Stage::Areas;
    return Progress::Working;
}

/// The goal of the group is out of reach, or too far from this unit's own place in it.
PathSearch::Progress PathSearch::TryOwnGoal() {
    const int ownGoalCell = CellOf(request_.Goal);
    // The unit's own cell has been tried by now, so going back to Areas would repeat the same
    // failure forever.
    if (goalCell_ == ownGoalCell) {
        return TryBreach();
    }
    goalCell_ = ownGoalCell;
    stage_ = Stage::Areas;
    return Progress::Working;
}

PathSearch::Progress PathSearch::TryBreach() {
    // The permission is used up by the first try. When the new goal fails too, the search ends
    // instead of looking for a breach again.
    if (!std::exchange(request_.BreaksThrough, false)) {
        return Finish(NavigationStatus::NoPath);
    }
    // The whole group breaks through at one place, and nobody does for a place of their own.
    const WorldPosition goal = request_.SharedGoal.value_or(request_.Goal);
    // The shared goal may be open although the unit's own place is shut off. Then nothing has to
    // be shot down, and the unit goes to the shared goal itself.
    if (Areas().AreJoined(startCell_, CellOf(goal))) {
        return GoInstead(goal);
    }
    breach_.emplace(cache_, request_.Asker, request_.Body, startCell_, CellOf(goal));
    stage_ = Stage::Breach;
    return Progress::Working;
}

PathSearch::Progress PathSearch::LookForBreach() {
    const Progress progress = breach_->Step();
    if (progress != Progress::Finished) {
        return progress;
    }
    return breach_->Found() ? GoInstead(CenterOf(*breach_->Found(), request_.Goal.Y))
                            : Finish(NavigationStatus::NoPath);
}

// Callers come from stages where no field is held and path_ is still fresh, so neither is reset
// here. newBeginnings_ goes on counting across the change of goal.
PathSearch::Progress PathSearch::GoInstead(const WorldPosition& goal) {
    groupGoalCell_.reset();
    // Searches that kept its field while they wait for the next one could all wait for each other.
    breach_.reset();
    request_.Goal = goal;
    goalCell_ = CellOf(goal);
    probe_ = Probe(request_.From, goal);
    stage_ = Stage::DirectLine;
    return Progress::Working;
}

PathSearch::Progress PathSearch::Finish(NavigationStatus status) {
    status_ = status;
    return Progress::Finished;
}

bool PathSearch::ProbeIsDone() {
    // Asks before it steps: the step that completes the probe still answers false, and its result
    // is read in the next operation.
    if (probe_.IsComplete()) {
        return true;
    }
    probe_.Step();
    return false;
}

SegmentProbe PathSearch::Probe(const WorldPosition& from, const WorldPosition& to) const {
    return {grid_, from, to, request_.Body};
}

int PathSearch::DistanceBetween(int cell, int other) const {
    const int width = grid_.GridWidth();
    // The larger of the column and row distances. On a grid 100 wide, cells 205 and 512 are 7
    // columns and 3 rows apart, which gives 7.
    return std::max(std::abs(cell % width - other % width), std::abs(cell / width - other / width));
}

int PathSearch::CellOf(const WorldPosition& position) const {
    const CellCoordinate cell = grid_.WorldToCell(position).value();
    return cell.X + cell.Z * grid_.GridWidth();
}

WorldPosition PathSearch::CenterOf(int cell, double height) const {
    WorldPosition center = grid_.CellToWorld({cell % grid_.GridWidth(), cell / grid_.GridWidth()}).value();
    center.Y = height;
    return center;
}

}  // namespace Ordovan::Rules
