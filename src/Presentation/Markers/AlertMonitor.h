#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "Core/View/ViewProjection.h"

namespace Ordovan::Presentation {

/// The player's base, or one of their harvesters, is hit.
struct BaseAlert {
    Core::WorldPosition Place;
    bool IsHarvester = false;
};

/// Notices from one picture of the match to the next where the player is being hit.
///
///     for (const BaseAlert& alert : alerts.Process(view, now)) markers.NotifyAlert(alert.Place);
class AlertMonitor {
public:
    /// Watches over what this player owns.
    explicit AlertMonitor(std::int64_t owner) : owner_(owner) {}

    /// Answers at most one alert for the base and one for the harvesters. `now` is any clock that rises.
    std::vector<BaseAlert> Process(const std::shared_ptr<const Core::ViewProjection>& view, double now);

    /// Where to look: for a while the base comes first, then whatever was hit last.
    std::optional<Core::WorldPosition> LastAlertPosition(double now) const;

private:
    std::int64_t owner_;
    /// Who was destroyed is only in there.
    std::shared_ptr<const Core::ViewProjection> last_;
    std::optional<Core::WorldPosition> latest_;
    std::optional<Core::WorldPosition> latestAtBase_;
    double baseHitAt_ = 0;
};

}  // namespace Ordovan::Presentation
