#pragma once

// The path finder of one match. Units ask, the host gives it a little work each step, and the answer comes a few
// steps later: a burst of orders never stalls a frame.
//
//     const auto id = navigation.TryRequest({from, goal, {.Radius = 1, .IsVehicle = true}});
//     navigation.ProcessWork(8192);                       // every step
//     if (navigation.GetStatus(*id) != NavigationStatus::Pending) {
//         const auto path = navigation.TryTakeResult(*id);
//     }
//
// The ground may change at any time, and searches go on. Whoever takes an answer that belongs to an earlier revision of
// the grid looks whether the path is still free.

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "Match/Ground/SegmentProbe.h"

namespace Ordovan::Rules {

using namespace Match;

class NavigationCache;
class PathSearch;

enum class NavigationStatus : std::int32_t { Unknown, Pending, Complete, NoPath, Cancelled, PathLimit };

struct PathRequest {
    WorldPosition From;
    WorldPosition Goal;
    Hull Body{};
    /// Where the whole group goes: units with neighbouring goals then share one search.
    std::optional<WorldPosition> SharedGoal{};
    /// Where buildings shut the goal off, the path leads to the one that is to be shot down.
    bool BreaksThrough = false;
    /// The player whose unit it is.
    std::int64_t Asker = 0;
};

struct NavigationResult {
    /// Neither Unknown nor Pending.
    NavigationStatus Status{};
    /// The grid's revision that the path belongs to.
    std::int64_t OccupancyRevision = 0;
    /// The corners after the unit's own place, the goal last; empty when there is no path.
    std::vector<WorldPosition> Waypoints;
    /// Steps of the host between the request and the answer.
    std::int64_t LatencySlices = 0;
};

struct NavigationMetrics {
    int Pending = 0;
    /// Answers that nobody has taken yet.
    int RetainedResults = 0;
    std::int64_t FieldsBuilt = 0;
};

class Navigation {
public:
    /// Unfinished requests and untaken answers together.
    static constexpr int MaxRequests = 512;
    static constexpr int MaxGridCells = 262144;
    static constexpr int MaxWorkPerSlice = 65536;

    /// Throws ArgumentError for a grid with too many cells.
    explicit Navigation(const OccupancyGrid& grid);
    ~Navigation();

    /// The request's id; none when it is refused, also because too many are under way.
    std::optional<std::int64_t> TryRequest(const PathRequest& request);
    /// Does at most `maxOperations` small pieces of work and answers how many: in turn for all players, and for each of
    /// them in turn for all their requests. So nobody waits longer because of what others ask.
    int ProcessWork(int maxOperations);
    /// Unknown once the result is taken.
    NavigationStatus GetStatus(std::int64_t requestId);
    std::optional<NavigationResult> TryTakeResult(std::int64_t requestId);
    /// Whether there is a way from one place to the other as the ground is now. Costs no search. None for a place that
    /// is blocked itself: whoever stands there gets off it first, nobody knows where.
    std::optional<bool> AreJoined(const WorldPosition& from, const WorldPosition& to, const Hull& body);
    /// Leaves a Cancelled result behind; false when the request is not pending.
    bool Cancel(std::int64_t requestId);
    NavigationMetrics Metrics();

private:
    struct Pending {
        std::int64_t Id;
        std::int64_t FirstSlice;
        std::int64_t Revision;
        std::unique_ptr<PathSearch> Search;
    };

    /// What one player has asked.
    struct Line {
        /// By id.
        std::vector<Pending> Requests;
        /// Whose turn it is.
        std::size_t Next = 0;
    };

    /// Notices changes of the grid; every public operation begins with it.
    void Synchronize();
    /// Goes on with the next request in the line that needn't wait, and answers how many pieces of work that was.
    int Work(Line& line, int maxOperations);
    std::size_t CountPending() const;
    /// The line and the place in it; none for who isn't pending.
    std::optional<std::pair<Line*, std::vector<Pending>::iterator>> FindPending(std::int64_t requestId);
    void Retain(const Pending& request, NavigationStatus status);

    const OccupancyGrid& grid_;
    std::unique_ptr<NavigationCache> cache_;
    /// Requests that are under way, by who asks.
    std::map<std::int64_t, Line> lines_;
    std::int64_t lastAsker_ = 0;
    std::map<std::int64_t, NavigationResult> results_;
    std::int64_t revision_;
    std::int64_t nextId_ = 1;
    std::int64_t slices_ = 0;
};

}  // namespace Ordovan::Rules
