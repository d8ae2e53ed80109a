#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

#include "Rules/Navigation/Navigation.h"

namespace Ordovan::Rules {

using namespace Match;

/// A question to the path finder. Whoever lets go of it takes the question back.
class PathTicket {
public:
    PathTicket(Rules::Navigation& navigation, std::int64_t id) : navigation_(&navigation), id_(id) {}
    PathTicket(PathTicket&& other) noexcept : navigation_(std::exchange(other.navigation_, nullptr)), id_(other.id_) {}
    PathTicket& operator=(PathTicket&& other) noexcept {
        std::swap(navigation_, other.navigation_);
        std::swap(id_, other.id_);
        return *this;
    }
    ~PathTicket() {
        if (navigation_) {
            navigation_->Cancel(id_);
            navigation_->TryTakeResult(id_);
        }
    }

    bool IsPending() const { return navigation_->GetStatus(id_) == NavigationStatus::Pending; }
    std::optional<NavigationResult> TakeResult() { return navigation_->TryTakeResult(id_); }

private:
    Rules::Navigation* navigation_;
    std::int64_t id_;
};

/// How a unit gets where its order sends it.
struct Journey {
    /// The corners of the way, the goal last. Empty until one is known.
    std::vector<WorldPosition> Path{};
    std::size_t PathIndex = 0;
    /// The state of the grid for which the path is known to be free.
    std::int64_t PathRevision = 0;
    /// The path leads elsewhere by now, or is blocked, or there is none yet.
    bool NeedsWay = true;

    /// The unit waits for its turn to ask the path finder.
    bool IsAsking = false;
    std::optional<PathTicket> Request{};
    /// When the unit may ask again, in seconds of the match clock.
    double NextRetry = 0;
    /// How many answers in a row said that there is no way.
    int NoPathCount = 0;
};

/// Whether a unit that should move does move. A new order begins with a clean one.
struct Progress {
    /// Where the unit was when it last got ahead.
    std::optional<WorldPosition> LastStuckPos{};
    /// Seconds since the unit last got ahead, or since the unit last looked for another way.
    double StuckTime = 0;
    /// Seconds since the unit last got ahead, whatever the unit has tried.
    double StuckSeconds = 0;
    int RepathTries = 0;
    int RescueCount = 0;
};

}  // namespace Ordovan::Rules
