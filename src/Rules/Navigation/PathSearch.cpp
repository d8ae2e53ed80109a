#include "Rules/Navigation/PathSearch.h"

#include <algorithm>
#include <cstdlib>

#include "Match/Map/FindAround.h"

namespace Ordovan::Rules {

namespace {

/// Points of a way before its corners are found.
constexpr int MaxWaypoints = 4096;
/// How often a search begins again because its way has been blocked in the meantime. Then it answers what it has: the
/// unit sets out, and asks again on the way.
constexpr int MaxNewBeginnings = 2;
/// In cells.
constexpr int LongestWayOffCrystal = 8;
/// So near to the goal of their group, in cells, units go each to their own. On their way there, they don't part
/// farther.
constexpr int PartingDistance = 8;
/// In cells: nobody turns back to their guide.
constexpr int JunctionDistance = 16;
/// So much longer than its own way may the one be that a unit shares with others.
constexpr int LongestDetour = 24 * FlowField::Straight;
/// Cells that hang together where nobody is shut in yet.
constexpr int LeastRoom = 100;

/// The unit where it cuts a way short: it doesn't go across what the way leads around.
Hull CuttingShort(const PathRequest& request) {
    Hull body = request.Body;
    body.Avoids = request.Avoids;
    return body;
}

}  // namespace

PathSearch::PathSearch(const OccupancyGrid& grid, NavigationCache& cache, const PathRequest& request)
    : grid_(grid),
      cache_(cache),
      request_(request),
      probe_(grid, request.From, request.Goal, CuttingShort(request)),
      startCell_(CellOf(request.From)),
      goalCell_(CellOf(request.SharedGoal.value_or(request.Goal))),
      guideCell_(request.Guide ? std::optional(CellOf(*request.Guide)) : std::nullopt),
      path_(grid, CuttingShort(request), request.From) {}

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
            if (!probe_.IsClear()) {
                return Finish(NavigationStatus::NoPath);
            }
            stage_ = Stage::Areas;
            [[fallthrough]];

        case Stage::Areas:
            if (!Areas().AreJoined(startCell_, goalCell_)) {
                return TryOwnGoal();
            }
            probe_ = Probe(CenterOf(goalCell_, request_.Goal.Y), request_.Goal);
            stage_ = Stage::LastCell;
            [[fallthrough]];

        case Stage::LastCell:
            if (!ProbeIsDone()) {
                return Progress::Working;
            }
            if (!probe_.IsClear()) {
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
            if (guideCell_) {
                return FollowGuide();
            }
            if (junctionCell_ && field_->LengthFrom(cell_) > longestApproach_) {
                junctionCell_.reset();
                field_.reset();
                return Progress::Working;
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
    const int goal = junctionCell_.value_or(groupGoalCell_.value_or(goalCell_));
    field_ = cache_.TryField(request_.Asker, goal, {request_.Body}, request_.Avoids);
    return field_ != nullptr;
}

PathSearch::Progress PathSearch::GrowField() {
    if (field_->IsComplete()) {
        return newBeginnings_ < MaxNewBeginnings ? BeginAgain() : Finish(NavigationStatus::NoPath);
    }
    field_->Step();
    return Progress::Working;
}

std::optional<PathSearch::Progress> PathSearch::Walk() {
    const bool isAtJunction = cell_ == junctionCell_;
    const bool isAtGroupGoal =
        !junctionCell_ && groupGoalCell_ && DistanceBetween(cell_, *groupGoalCell_) <= PartingDistance;
    if (isAtJunction || isAtGroupGoal) {
        (isAtJunction ? junctionCell_ : groupGoalCell_).reset();
        field_.reset();
        stage_ = Stage::Field;
        return Progress::Working;
    }
    if (cell_ == goalCell_) {
        return std::nullopt;
    }
    if (++walked_ == MaxWaypoints - 1) {
        return Finish(NavigationStatus::PathLimit);
    }
    const int next = field_->NextCell(cell_);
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

/// Where the unit's way would part from its guide's, it first goes to where that leads a few steps ahead of the guide,
/// unless that is too far about.
PathSearch::Progress PathSearch::FollowGuide() {
    if (!field_->Reaches(*guideCell_) && !field_->IsComplete() && Areas().AreJoined(cell_, *guideCell_)) {
        field_->Step();
        return Progress::Working;
    }
    int ahead = *std::exchange(guideCell_, std::nullopt);
    if (!field_->Reaches(ahead) || !PartsFrom(ahead)) {
        return Progress::Working;
    }
    for (int step = 0; step < JunctionDistance && ahead != field_->GoalCell(); ++step) {
        ahead = field_->NextCell(ahead);
    }
    longestApproach_ = field_->LengthFrom(cell_) - field_->LengthFrom(ahead) + LongestDetour;
    junctionCell_ = ahead;
    field_.reset();
    return Progress::Working;
}

/// The ways from here and from the other cell lead around something on different sides.
bool PathSearch::PartsFrom(int other) const {
    int own = cell_;
    const int limit = DistanceBetween(own, other) + PartingDistance;
    while (own != other && DistanceBetween(own, other) <= limit) {
        int& farther = field_->LengthFrom(own) > field_->LengthFrom(other) ? own : other;
        farther = field_->NextCell(farther);
    }
    return own != other;
}

/// The ground has changed since the field was made: it doesn't lead there any more.
PathSearch::Progress PathSearch::BeginAgain() {
    ++newBeginnings_;
    cache_.Retire(field_);
    field_.reset();
    walked_ = 0;
    path_ = TautPath(grid_, CuttingShort(request_), request_.From);
    stage_ = Stage::Areas;
    return Progress::Working;
}

/// The goal of the group is out of reach, or too far from this unit's own place in it.
PathSearch::Progress PathSearch::TryOwnGoal() {
    const int ownGoalCell = CellOf(request_.Goal);
    if (goalCell_ == ownGoalCell) {
        return TrySecondBest();
    }
    goalCell_ = ownGoalCell;
    stage_ = Stage::Areas;
    return Progress::Working;
}

PathSearch::Progress PathSearch::TrySecondBest() {
    switch (std::exchange(request_.Otherwise, SecondBest::Nothing)) {
        case SecondBest::Nothing:
            return Finish(NavigationStatus::NoPath);
        case SecondBest::Nearest:
            if (Areas().SizeOf(startCell_) >= LeastRoom) {
                return GoNear();
            }
            break;
        case SecondBest::Breach:
            break;
    }
    // The whole group breaks through at one place, and nobody does for a place of their own.
    const int groupGoalCell = CellOf(request_.SharedGoal.value_or(request_.Goal));
    if (Areas().AreJoined(startCell_, groupGoalCell)) {
        return GoNear();
    }
    const bool isWithGuide = guideCell_ && Areas().AreJoined(startCell_, *guideCell_);
    breach_.emplace(grid_, cache_, request_.Asker, request_.Body, isWithGuide ? *guideCell_ : startCell_,
                    groupGoalCell);
    stage_ = Stage::Breach;
    return Progress::Working;
}

PathSearch::Progress PathSearch::LookForBreach() {
    const Progress progress = breach_->Step();
    if (progress != Progress::Finished) {
        return progress;
    }
    const std::optional<Breach> found = breach_->Found();
    breach_.reset();
    if (!found) {
        // Or has the way been opened in the meantime? Then the unit had better ask again.
        return Areas().AreJoined(startCell_, goalCell_) ? Finish(NavigationStatus::NoPath) : GoNear();
    }
    barrier_ = found->Building;
    return GoInstead(CenterOf(found->Cell, request_.Goal.Y));
}

/// A group keeps its order there, as far as there is room.
PathSearch::Progress PathSearch::GoNear() {
    const WorldPosition shared = request_.SharedGoal.value_or(request_.Goal);
    const auto nearest = Areas().FindNearest(CellOf(shared), startCell_);
    if (!nearest) {
        return Finish(NavigationStatus::NoPath);
    }
    const WorldPosition middle = CenterOf(*nearest, request_.Goal.Y);
    const WorldPosition own{middle.X + request_.Goal.X - shared.X, middle.Y, middle.Z + request_.Goal.Z - shared.Z};
    const int ownCell = grid_.WorldToCell(own) ? CellOf(own) : *nearest;
    return GoInstead(CenterOf(OffCrystal(Areas().FindNearest(ownCell, startCell_).value()), middle.Y), middle);
}

int PathSearch::OffCrystal(int cell) {
    const int width = grid_.GridWidth();
    const CellCoordinate place{cell % width, cell / width};
    if (!request_.Avoids.Crystal || !grid_.HasCrystal(place)) {
        return cell;
    }
    const auto clean = FindAround(place, 1, LongestWayOffCrystal, [&](CellCoordinate near) {
        return grid_.IsInBounds(near) && !grid_.HasCrystal(near) &&
               Areas().AreJoined(near.X + near.Z * width, startCell_);
    });
    return clean ? clean->X + clean->Z * width : cell;
}

PathSearch::Progress PathSearch::GoInstead(const WorldPosition& goal, std::optional<WorldPosition> sharedGoal) {
    isSecondBest_ = true;
    groupGoalCell_.reset();
    request_.Goal = goal;
    request_.SharedGoal = sharedGoal;
    goalCell_ = CellOf(sharedGoal.value_or(goal));
    probe_ = SegmentProbe(grid_, request_.From, goal, CuttingShort(request_));
    stage_ = Stage::DirectLine;
    return Progress::Working;
}

PathSearch::Progress PathSearch::Finish(NavigationStatus status) {
    status_ = status == NavigationStatus::Complete && isSecondBest_ ? NavigationStatus::SecondBest : status;
    return Progress::Finished;
}

bool PathSearch::ProbeIsDone() {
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
