#include "Rules/Harvesting/FireAlarm.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Ordovan::Rules {
namespace {

constexpr double AlarmSeconds = 8;
constexpr double DangerSeconds = 60;
/// The same while enemies are in sight there.
constexpr double LongestDanger = 180;
/// Whoever takes longer than this to shoot it down keeps it away for a shorter time.
constexpr double QuickDeath = 30;
/// The part of what it had left that a harvester loses before it flees: one shell doesn't stop its work.
constexpr double BearableLoss = 0.17;

}  // namespace

bool FireAlarm::Notice(double hitPoints, double now) {
    const double before = std::exchange(hitPoints_, hitPoints);
    if (hitPoints >= before) {
        return false;
    }
    if (!IsRecent(now)) {
        unhurtHitPoints_ = before;
    }
    hitAt_ = now;
    return true;
}

bool FireAlarm::IsUnbearable() const {
    return unhurtHitPoints_ - hitPoints_ > BearableLoss * unhurtHitPoints_;
}

bool FireAlarm::IsRecent(double now) const {
    return hitAt_ && now - *hitAt_ < AlarmSeconds;
}

void FireAlarm::Avoid(const WorldPosition& place, double now) {
    danger_ = {place, now};
    unhurtHitPoints_ = hitPoints_;
}

void FireAlarm::Bear() {
    danger_.reset();
    unhurtHitPoints_ = hitPoints_;
}

void FireAlarm::Watch(const std::optional<Threat>& threat, double now) {
    const bool isThreatened = threat && std::isfinite(threat->SecondsToLive);
    // The enemies have left, or have had time enough to.
    const bool isClear = danger_->IsSeen && threat && !isThreatened;
    double longest = DangerSeconds;
    if (isThreatened) {
        danger_->Place = threat->Place;
        danger_->IsSeen = true;
        longest = LongestDanger * std::min(1.0, QuickDeath / threat->SecondsToLive);
    }
    if (isClear || now - danger_->Since >= longest) {
        danger_.reset();
    }
}

}  // namespace Ordovan::Rules
