/*
 * Times shots by a countdown that carries over between calls, and keeps one Fighter per entity
 * key, making room by dropping those no longer living.
 */
#include "Core/Combat/Fighters.h"

#include <algorithm>

namespace Ordovan::Core {

namespace {

constexpr double TimeTolerance = 1e-8;

}  // namespace

int WeaponClock::TakeShots(double now, double interval, int most) {
    if (!isEngaged_) {
        // Time spent idle only runs the countdown down to zero, so it saves up no burst.
        Idle(now);
        isEngaged_ = true;
    }
    remaining_ -= now - last_;
    last_ = now;
    int shots = 0;
    // Overshoot carries over to keep the average rate: 0.1 late with an interval of 0.5 leaves
    // 0.4.
    for (; shots < most && remaining_ <= TimeTolerance; ++shots) {
        remaining_ += interval;
    }
    // Still due after `most` shots: the backlog is dropped.
    if (shots > 0 && remaining_ <= 0) {
        remaining_ = interval;
    }
    return shots;
}

void WeaponClock::Idle(double now) {
    remaining_ = std::max(0.0, remaining_ - (now - last_));
    last_ = now;
    isEngaged_ = false;
}

const Fighter* Fighters::Find(const EntityKey& key) const {
    const auto fighter = fighters_.find(key);
    return fighter != fighters_.end() ? &fighter->second : nullptr;
}

Fighter& Fighters::Of(const EntityKey& key) {
    // Those who left without dying in a fight are still here; the living always have room.
    if (fighters_.size() >= CoreLimits::MaxEntities && !fighters_.contains(key)) {
        std::erase_if(fighters_, [this](const auto& fighter) { return !field_.TryLive(fighter.first); });
    }
    return fighters_[key];
}

}  // namespace Ordovan::Core
