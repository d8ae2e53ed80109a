#pragma once

#include "Match/Picture/ViewProjection.h"

namespace Ordovan::Presentation {

/// Whom the event has harmed, as they were last seen: the dead are only in `before`. Null where nobody is known, and
/// where nobody attacked: when lightning hits, or a mine goes off.
std::shared_ptr<const Match::ViewEntity> FindVictim(const Match::ProjectedReadout& event,
                                                    const Match::ViewProjection& view,
                                                    const Match::ViewProjection& before);

}  // namespace Ordovan::Presentation
