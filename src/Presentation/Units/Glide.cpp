#include "Presentation/Units/Glide.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// The match moves units once in so many seconds.
constexpr float Tick = 0.1f;
/// Nobody drives that far at once: it was put somewhere else.
constexpr float JumpDistance = 48;
/// After a long silence, it doesn't live through all that it has missed.
constexpr double LongestDelay = 1;
/// Seconds in which it makes up for being early or late.
constexpr float Patience = 0.5f;
/// Seconds without news that an even line doesn't have. After them, more such gaps are expected for a while: it stays
/// farther behind, and slows down earlier.
constexpr float LateNews = 0.28f;
constexpr double BumpyFor = 60;
constexpr float BumpyDelay = 0.1f;
constexpr float BumpyBrake = 0.15f;

/// Seconds behind the match. On a good line, that is a tick and a half.
float DelayAt(float interval) {
    return 1.2f * interval + 0.3f * Tick;
}

}  // namespace

void Glide::MoveTo(const Vector3& place, double matchTime) {
    const bool hasMoved = place != way_[0].Place;
    if (!isPlaced_ || matchTime < heardAt_ || glm::distance(way_[0].Place, place) > JumpDistance) {
        heardAt_ = shownAt_ = matchTime;
        PutTo(place);
        return;
    }
    if (matchTime == heardAt_ && !hasMoved) {
        return;
    }
    const double heardBefore = std::exchange(heardAt_, matchTime);
    silence_ = 0;
    if (!hasMoved) {
        return;
    }
    if (heardBefore - std::exchange(movedAt_, matchTime) > 1.5 * Tick) {
        // It has rested until then.
        Add(std::min(heardBefore, matchTime - Tick), way_[0].Place);
    }
    // If it is drawn standing there, it starts now.
    const Step& last = way_[0];
    shownAt_ = std::min(shownAt_, last.Time);

    // It has moved at some time in the tick before the picture. A steady pace tells when.
    const float way = glm::distance(last.Place, place);
    const auto passed = static_cast<float>(matchTime - last.Time);
    if (pace_ == 0) {
        pace_ = way / (Tick * std::max(std::round(passed / Tick), 1.0f));
    }
    const double expected = last.Time + way / std::max(pace_, 0.01f);
    const double arrival = std::max(std::clamp(expected, matchTime - Tick, matchTime), last.Time + 0.01);
    pace_ = glm::mix(pace_, way / static_cast<float>(arrival - last.Time), 0.1f);
    // A line that gets worse is believed at once.
    interval_ = glm::mix(interval_, std::min(passed, 1.0f), passed > interval_ ? 0.5f : 0.02f);
    Add(arrival, place);
}

void Glide::PutTo(const Vector3& place) {
    isPlaced_ = true;
    way_.fill({heardAt_, place});
    place_ = place;
}

void Glide::Add(double time, const Vector3& place) {
    std::shift_right(way_.begin(), way_.end(), 1);
    way_[0] = {time, place};
}

Vector3 Glide::PlaceAt(double time) const {
    const auto* const last = std::ranges::find_if(way_, [&](const Step& step) { return step.Time <= time; });
    if (last == way_.begin()) {
        return last->Place;
    }
    if (last == way_.end()) {
        return way_.back().Place;
    }
    const Step& next = *std::prev(last);
    return glm::mix(last->Place, next.Place, static_cast<float>((time - last->Time) / (next.Time - last->Time)));
}

Vector3 Glide::Advance(float seconds) {
    silence_ += seconds;
    if (silence_ > LateNews && seconds < Tick) {
        // It isn't the picture that has stood still.
        bumpyUntil_ = heardAt_ + BumpyFor;
    }
    const bool isBumpy = heardAt_ < bumpyUntil_;
    const double wanted = heardAt_ + silence_ - DelayAt(interval_) - (isBumpy ? BumpyDelay : 0);
    shownAt_ = std::min(std::max(shownAt_, wanted - LongestDelay), heardAt_);
    // When news are late, it slows down rather than stop at once.
    const float brake = std::max(0.7f * (interval_ - Tick) + (isBumpy ? BumpyBrake : 0), 0.001f);
    const auto known = static_cast<float>(heardAt_ - shownAt_);
    const float pace = std::clamp(1 + static_cast<float>(wanted - shownAt_) / Patience, 0.0f, known / brake);
    shownAt_ = std::min(shownAt_ + pace * seconds, heardAt_);

    const Vector3 before = std::exchange(place_, PlaceAt(shownAt_));
    if (seconds > 0) {
        velocity_ = (place_ - before) / seconds;
    }
    return place_;
}

}  // namespace Ordovan::Presentation
