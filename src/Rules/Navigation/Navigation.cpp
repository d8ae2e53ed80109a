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
        CountPending() + results_.size() >= MaxRequests) {
        return std::nullopt;
    }
    lines_[request.Asker].Requests.push_back(
        {nextId_, slices_, revision_, std::make_unique<PathSearch>(grid_, *cache_, request)});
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
    while (done < maxOperations && waitingInARow < lines_.size()) {
        auto next = lines_.upper_bound(lastAsker_);
        next = next != lines_.end() ? next : lines_.begin();
        lastAsker_ = next->first;
        const int work = Work(next->second, std::min(maxOperations - done, OperationsPerTurn));
        waitingInARow = work == 0 ? waitingInARow + 1 : 0;
        done += work;
    }
    return done;
}

int Navigation::Work(Line& line, int maxOperations) {
    std::vector<Pending>& requests = line.Requests;
    int done = 0;
    for (std::size_t waiting = 0; done == 0 && waiting < requests.size(); ++waiting) {
        line.Next = line.Next < requests.size() ? line.Next : 0;
        PathSearch& search = *requests[line.Next].Search;
        auto progress = PathSearch::Progress::Working;
        while (done < maxOperations && progress == PathSearch::Progress::Working) {
            progress = search.Step();
            done += progress == PathSearch::Progress::Waiting ? 0 : 1;
        }
        if (progress == PathSearch::Progress::Finished) {
            Retain(requests[line.Next], search.Status());
            requests.erase(requests.begin() + static_cast<std::ptrdiff_t>(line.Next));
        } else {
            ++line.Next;
        }
    }
    return done;
}

NavigationStatus Navigation::GetStatus(std::int64_t requestId) {
    Synchronize();
    if (const auto result = results_.find(requestId); result != results_.end()) {
        return result->second.Status;
    }
    return FindPending(requestId) ? NavigationStatus::Pending : NavigationStatus::Unknown;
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
    const auto found = FindPending(requestId);
    if (!found) {
        return false;
    }
    const auto& [line, request] = *found;
    Retain(*request, NavigationStatus::Cancelled);
    line->Requests.erase(request);
    return true;
}

NavigationMetrics Navigation::Metrics() {
    Synchronize();
    return {static_cast<int>(CountPending()), static_cast<int>(results_.size()), cache_->FieldsBuilt()};
}

void Navigation::Synchronize() {
    if (grid_.Revision() != revision_) {
        cache_->Update();
        revision_ = grid_.Revision();
    }
}

std::size_t Navigation::CountPending() const {
    std::size_t count = 0;
    for (const auto& [asker, line] : lines_) {
        count += line.Requests.size();
    }
    return count;
}

std::optional<std::pair<Navigation::Line*, std::vector<Navigation::Pending>::iterator>> Navigation::FindPending(
    std::int64_t requestId) {
    for (auto& [asker, line] : lines_) {
        const auto found = std::ranges::lower_bound(line.Requests, requestId, {}, &Pending::Id);
        if (found != line.Requests.end() && found->Id == requestId) {
            return std::pair(&line, found);
        }
    }
    return std::nullopt;
}

void Navigation::Retain(const Pending& request, NavigationStatus status) {
    results_[request.Id] = {status, request.Revision, request.Search->TakeWaypoints(), slices_ - request.FirstSlice};
}

}  // namespace Ordovan::Rules
