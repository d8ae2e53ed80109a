#include "Rules/Combat/Fighters.h"

#include <algorithm>

namespace Ordovan::Rules {

namespace {

constexpr double TimeTolerance = 1e-8;

}  // namespace

int WeaponClock::TakeShots(double now, double interval, int most) {
    if (!isEngaged_) {
        Idle(now);
        isEngaged_ = true;
    }
    remaining_ -= now - last_;
    last_ = now;
    int shots = 0;
    for (; shots < most && remaining_ <= TimeTolerance; ++shots) {
        remaining_ += interval;
    }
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
    const auto& kind = fighters_[static_cast<std::size_t>(key.Kind)];
    const auto id = static_cast<std::size_t>(key.Id);
    return id < kind.size() ? &kind[id] : nullptr;
}

Fighter& Fighters::Of(const EntityKey& key) {
    auto& kind = fighters_[static_cast<std::size_t>(key.Kind)];
    const auto id = static_cast<std::size_t>(key.Id);
    if (id >= kind.size()) {
        kind.resize(id + 1);
    }
    return kind[id];
}

}  // namespace Ordovan::Rules
