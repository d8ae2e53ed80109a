#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "Core/View/ViewProjection.h"

namespace Ordovan::Presentation {

/// Notices from one picture of the match to the next where the player is being hit.
///
///     for (const WorldPosition& place : alerts.Process(view, now)) markers.NotifyAlert(place);
class AlertMonitor {
public:
    /// Watches over what this player owns.
    explicit AlertMonitor(std::int64_t owner) : owner_(owner) {}

    /// Where the base and the harvesters were hit: one place for each of the two. `now` is any clock that rises.
    std::vector<Core::WorldPosition> Process(const std::shared_ptr<const Core::ViewProjection>& view, double now);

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
