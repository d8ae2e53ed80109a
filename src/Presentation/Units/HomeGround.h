#pragma once

#include <vector>

#include "Match/Picture/ViewProjection.h"

namespace Ordovan::Presentation {

/// Where a player's base stands. Whoever shoots its defenders there attacks the base, even if no building is hit yet.
///
///     const HomeGround home(view, player.Owner);
///     if (home.IsAttackedBy(event, *victim)) ...
class HomeGround {
public:
    HomeGround(const Match::ViewProjection& view, std::int64_t owner);

    /// `victim` is whom the event has hit.
    bool IsAttackedBy(const Match::ProjectedReadout& event, const Match::ViewEntity& victim) const;

private:
    std::int64_t owner_;
    std::vector<std::shared_ptr<const Match::ViewEntity>> buildings_;
};

}  // namespace Ordovan::Presentation
