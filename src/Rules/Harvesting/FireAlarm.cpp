#include "Rules/Harvesting/FireAlarm.h"

#include <utility>

namespace Ordovan::Rules {
namespace {

constexpr double AlarmSeconds = 8;
constexpr double DangerSeconds = 60;
/// The same while enemies are in sight there.
constexpr double LongestDanger = 180;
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

void FireAlarm::Watch(std::optional<bool> isThreatened, double now) {
    danger_->IsSeen |= isThreatened.value_or(false);
    // The enemies have left, or have had time enough to.
    const bool isClear = danger_->IsSeen && isThreatened == false;
    const double longest = isThreatened.value_or(false) ? LongestDanger : DangerSeconds;
    if (isClear || now - danger_->Since >= longest) {
        danger_.reset();
    }
}

}  // namespace Ordovan::Rules
