#include "Rules/Navigation/Navigation.h"

#include <algorithm>
#include <utility>

#include "Base/Errors.h"
#include "Rules/Navigation/NavigationCache.h"
#include "Rules/Navigation/PathSearch.h"
#include "Rules/Navigation/SpatialIndex.h"

namespace Ordovan::Rules {

namespace {

/// How long one search works before the next has its turn.
constexpr int OperationsPerTurn = 32;

bool IsPlaceOn(const OccupancyGrid& grid, const WorldPosition& position) {
    return position.IsInWorld() && grid.WorldToCell(position);
}

}  // namespace

Navigation::Navigation(const OccupancyGrid& grid)
    : grid_(grid), cache_(std::make_unique<NavigationCache>(grid)), revision_(grid.Revision()) {
    if (std::int64_t{grid.GridWidth()} * grid.GridHeight() > MaxGridCells) {
        throw ArgumentError("Navigation cell budget exceeded.", "grid");
    }
}

Navigation::~Navigation() = default;

std::optional<std::int64_t> Navigation::TryRequest(const PathRequest& request) {
    Synchronize();
    if (!request.Body.IsValidFor(grid_) || !IsPlaceOn(grid_, request.From) || !IsPlaceOn(grid_, request.Goal) ||
        (request.SharedGoal && !IsPlaceOn(grid_, *request.SharedGoal)) ||
        pending_.size() + results_.size() >= MaxRequests) {
        return std::nullopt;
    }
    pending_.push_back({nextId_, slices_, revision_, std::make_unique<PathSearch>(grid_, *cache_, request)});
    return nextId_++;
}

int Navigation::ProcessWork(int maxOperations) {
    if (maxOperations < 0 || maxOperations > MaxWorkPerSlice) {
        throw ArgumentRangeError("maxOperations");
    }
    Synchronize();
    if (maxOperations == 0) {
        return 0;
    }
    ++slices_;
    int done = 0;
    std::size_t waitingInARow = 0;
    while (done < maxOperations && waitingInARow < pending_.size()) {
        cursor_ = cursor_ < pending_.size() ? cursor_ : 0;
        PathSearch& search = *pending_[cursor_].Search;
        const int endOfTurn = std::min(maxOperations, done + OperationsPerTurn);
        auto progress = PathSearch::Progress::Working;
        const int before = done;
        while (done < endOfTurn && progress == PathSearch::Progress::Working) {
            progress = search.Step();
            done += progress == PathSearch::Progress::Waiting ? 0 : 1;
        }
        waitingInARow = done == before ? waitingInARow + 1 : 0;
        if (progress == PathSearch::Progress::Finished) {
            Retain(pending_[cursor_], search.Status());
            pending_.erase(pending_.begin() + static_cast<std::ptrdiff_t>(cursor_));
        } else {
            ++cursor_;
        }
    }
    return done;
}

NavigationStatus Navigation::GetStatus(std::int64_t requestId) {
    Synchronize();
    if (const auto result = results_.find(requestId); result != results_.end()) {
        return result->second.Status;
    }
    return FindPending(requestId) != pending_.end() ? NavigationStatus::Pending : NavigationStatus::Unknown;
}

std::optional<NavigationResult> Navigation::TryTakeResult(std::int64_t requestId) {
    Synchronize();
    auto taken = results_.extract(requestId);
    return taken ? std::optional(std::move(taken.mapped())) : std::nullopt;
}

std::optional<bool> Navigation::AreJoined(const WorldPosition& from, const WorldPosition& to, const Hull& body) {
    Synchronize();
    const auto start = grid_.WorldToCell(from);
    const auto goal = grid_.WorldToCell(to);
    if (!start || !goal) {
        return std::nullopt;
    }
    const WalkableAreas& areas = cache_->Areas({body});
    const int startCell = static_cast<int>(grid_.IndexOf(*start));
    const int goalCell = static_cast<int>(grid_.IndexOf(*goal));
    return areas.IsWalkable(startCell) && areas.IsWalkable(goalCell)
               ? std::optional(areas.AreJoined(startCell, goalCell))
               : std::nullopt;
}

bool Navigation::Cancel(std::int64_t requestId) {
    Synchronize();
    const auto request = FindPending(requestId);
    if (request == pending_.end()) {
        return false;
    }
    Retain(*request, NavigationStatus::Cancelled);
    pending_.erase(request);
    return true;
}

NavigationMetrics Navigation::Metrics() {
    Synchronize();
    return {static_cast<int>(pending_.size()), static_cast<int>(results_.size()), cache_->FieldsBuilt()};
}

void Navigation::Synchronize() {
    if (grid_.Revision() != revision_) {
        cache_->Update();
        revision_ = grid_.Revision();
    }
}

std::vector<Navigation::Pending>::iterator Navigation::FindPending(std::int64_t requestId) {
    const auto found = std::ranges::lower_bound(pending_, requestId, {}, &Pending::Id);
    return found != pending_.end() && found->Id == requestId ? found : pending_.end();
}

void Navigation::Retain(const Pending& request, NavigationStatus status) {
    PathSearch& search = *request.Search;
    results_[request.Id] = {status, request.Revision, search.TakeWaypoints(), search.Barrier(),
                            slices_ - request.FirstSlice};
}

}  // namespace Ordovan::Rules
