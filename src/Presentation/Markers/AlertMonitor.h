#pragma once

#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "Match/Picture/ViewProjection.h"

namespace Ordovan::Presentation {

/// What the player must not lose is hit.
struct BaseAlert {
    /// What matters most comes last.
    enum class Victim { Harvester, Base };

    Match::WorldPosition Place;
    Victim Of = Victim::Base;
};

/// Notices from one picture of the match to the next where the player is being hit.
///
///     for (const BaseAlert& alert : alerts.Process(view, now)) markers.NotifyAlert(alert.Place);
class AlertMonitor {
public:
    /// Watches over what this player owns.
    explicit AlertMonitor(std::int64_t owner) : owner_(owner) {}

    /// Answers at most one alert for each kind of victim. `now` is any clock that rises.
    std::vector<BaseAlert> Process(const std::shared_ptr<const Match::ViewProjection>& view, double now);

    /// Where to look: for a while the base comes first, then whatever was hit last.
    std::optional<Match::WorldPosition> LastAlertPosition(double now) const;

private:
    std::int64_t owner_;
    /// Who was destroyed is only in there.
    std::shared_ptr<const Match::ViewProjection> last_;
    std::optional<Match::WorldPosition> latest_;
    std::optional<Match::WorldPosition> latestAtBase_;
    double baseHitAt_ = 0;
};

}  // namespace Ordovan::Presentation
