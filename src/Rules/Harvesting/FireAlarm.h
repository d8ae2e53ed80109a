#pragma once

// What a harvester keeps in mind of those who shoot at it: how much they have taken from it, and the place that it has
// left for them.
//
//     if (alarm.Notice(unit.HitPoints, now) && alarm.IsUnbearable()) alarm.Avoid(unit.Position, now);
//     if (alarm.IsUnsafe(refinery)) ...

#include <optional>

#include "Match/Entities/Entity.h"

namespace Ordovan::Rules {

using namespace Match;

/// Enemies who could shoot at a harvester somewhere.
struct Threat {
    /// Where the nearest of them is.
    WorldPosition Place{};
    /// In how many seconds they would shoot it down; infinity when there is nobody.
    double SecondsToLive = 0;
};

class FireAlarm {
public:
    /// As far as most weapons reach, in world units.
    static constexpr double Radius = 45;

    explicit FireAlarm(double hitPoints = 0) : hitPoints_(hitPoints) {}

    /// Whether it has been hit since the last call. All times are in seconds of the match clock.
    bool Notice(double hitPoints, double now);
    /// It has lost too much since it came under fire to go on with its work.
    bool IsUnbearable() const;
    /// It has just been hit: whoever gives it an order now gives it for that reason.
    bool IsRecent(double now) const;

    /// It neither takes crystal nor unloads around there by itself.
    void Avoid(const WorldPosition& place, double now);
    /// It avoids no place any more.
    void Forget() { danger_.reset(); }
    /// Nowhere is safer: it may as well work.
    void Bear();
    /// What its side sees of the place that it avoids; none when it doesn't see it. That place follows the enemy.
    void Watch(const std::optional<Threat>& threat, double now);

    /// None for one that avoids no place.
    std::optional<WorldPosition> Place() const { return danger_ ? std::optional(danger_->Place) : std::nullopt; }
    bool IsUnsafe(const WorldPosition& place) const {
        return danger_ && GroundDistance(danger_->Place, place) < Radius;
    }

private:
    struct Danger {
        WorldPosition Place;
        double Since = 0;
        /// Its side has seen who reaches that place.
        bool IsSeen = false;
    };

    double hitPoints_;
    /// When it was last hit, and what it had before it came under fire.
    std::optional<double> hitAt_{};
    double unhurtHitPoints_ = 0;
    std::optional<Danger> danger_{};
};

}  // namespace Ordovan::Rules
