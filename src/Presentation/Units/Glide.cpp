#include "Presentation/Units/Glide.h"

#include <algorithm>

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// As the match moves units.
constexpr float UsualInterval = 0.1f;
/// Longer than this, it has rested.
constexpr float LongestInterval = 0.4f;
/// Right after a new place has come. More and it hurries, less and it dawdles.
constexpr float WantedBehind = 1.5f;
constexpr float Hurry = 0.25f;
/// Nobody drives that far at once: it was put somewhere else.
constexpr float JumpDistance = 48;

}  // namespace

void Glide::MoveTo(const Vector3& place, double matchTime) {
    if (isPlaced_ && place == places_[0]) {
        return;
    }
    if (!isPlaced_ || glm::distance(places_[0], place) > JumpDistance) {
        isPlaced_ = true;
        places_.fill(place);
        behind_ = interval_ = 0;
        return;
    }
    const auto passed = static_cast<float>(matchTime - movedAt_);
    const bool hasRested = interval_ == 0 || passed <= 0 || passed > LongestInterval;
    interval_ = hasRested ? UsualInterval : glm::mix(interval_, passed, 0.1f);
    movedAt_ = matchTime;

    places_ = {place, places_[0], places_[1]};
    behind_ = std::min(behind_ + 1, 2.0f);
    pace_ = (1 + Hurry * (behind_ - WantedBehind)) / interval_;
}

Vector3 Glide::Place() const {
    return behind_ > 1 ? glm::mix(places_[1], places_[2], behind_ - 1) : glm::mix(places_[0], places_[1], behind_);
}

Vector3 Glide::Advance(float seconds) {
    const Vector3 before = Place();
    behind_ = std::max(behind_ - pace_ * seconds, 0.0f);
    const Vector3 place = Place();
    if (seconds > 0) {
        // Where pictures are slow, a unit may have arrived in each of them.
        velocity_ = (place - before) / seconds;
    }
    return place;
}

}  // namespace Ordovan::Presentation
