#include "Rules/Navigation/TautPath.h"

#include <cmath>

namespace Ordovan::Rules {
namespace {

constexpr int MaxSteps = 256;

/// `point` lies on the way from `before` straight on to `after`.
bool IsStraightOn(const WorldPosition& before, const WorldPosition& point, const WorldPosition& after) {
    const double x = point.X - before.X;
    const double z = point.Z - before.Z;
    const double nextX = after.X - point.X;
    const double nextZ = after.Z - point.Z;
    return std::fabs(x * nextZ - nextX * z) < 1e-9 && nextX * x + nextZ * z > 0;
}

}  // namespace

void TautPath::Extend(const WorldPosition& point) {
    if (point == last_) {
        return;
    }
    const WorldPosition& before = corners_.empty() ? anchor_ : corners_.back();
    if (last_ != before && !IsStraightOn(before, last_, point)) {
        corners_.push_back(last_);
    }
    last_ = point;
}

void TautPath::End(const WorldPosition& goal) {
    Extend(goal);
    corners_.push_back(goal);
    probe_.emplace(*grid_, anchor_, corners_.front(), body_);
}

bool TautPath::Step() {
    if (!probe_->IsComplete()) {
        if (steps_++ == MaxSteps) {
            waypoints_ = std::move(corners_);
            return true;
        }
        probe_->Step();
        return false;
    }
    // When not even the first is in sight, something has been built there just now, or there is harmful ground all
    // around.
    if (!probe_->IsClear() && nextCorner_ > 0) {
        anchor_ = corners_[nextCorner_ - 1];
        waypoints_.push_back(anchor_);
    }
    if (++nextCorner_ == corners_.size()) {
        waypoints_.push_back(corners_.back());
        return true;
    }
    probe_.emplace(*grid_, anchor_, corners_[nextCorner_], body_);
    return false;
}

}  // namespace Ordovan::Rules
