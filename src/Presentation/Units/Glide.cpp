#include "Presentation/Units/Glide.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// As the match moves units.
constexpr float UsualInterval = 0.1f;
/// Longer than this, it has rested.
constexpr float LongestInterval = 0.4f;
constexpr float Lateness = 1.3f;
/// Nobody drives that far at once: it was put somewhere else.
constexpr float JumpDistance = 48;

}  // namespace

void Glide::MoveTo(const Vector3& place, double now, double matchTime) {
    if (placed_ && place == to_) {
        return;
    }
    const Vector3 at = At(now);
    const auto passed = static_cast<float>(matchTime - movedAt_);
    movedAt_ = matchTime;
    if (!placed_ || glm::distance(at, place) > JumpDistance) {
        JumpTo(place);
        return;
    }
    // Frames and ticks seldom meet, so the measured time wavers; its mean does not.
    const bool rested = interval_ == 0 || passed <= 0 || passed > LongestInterval;
    interval_ = rested ? UsualInterval : glm::mix(interval_, passed, 0.25f);
    from_ = at;
    to_ = place;
    start_ = now;
    duration_ = interval_ * Lateness;
}

void Glide::JumpTo(const Vector3& place) {
    from_ = to_ = place;
    interval_ = duration_ = 0;
    placed_ = true;
}

Vector3 Glide::At(double now) const {
    const auto passed = static_cast<float>(now - start_);
    return passed < duration_ ? glm::mix(from_, to_, passed / duration_) : to_;
}

Vector3 Glide::Velocity(double now) const {
    return now - start_ < duration_ ? (to_ - from_) / duration_ : Vector3(0);
}

}  // namespace Ordovan::Presentation
