#pragma once

#include "Match/Picture/ViewProjection.h"

namespace Ordovan::Presentation {

/// The player's units that have come since `before`. Who only leaves a transport or an aeroplane isn't new.
std::vector<std::shared_ptr<const Match::ViewEntity>> FindRecruits(const Match::ViewProjection& view,
                                                                   const Match::ViewProjection& before,
                                                                   std::int64_t owner);

}  // namespace Ordovan::Presentation
