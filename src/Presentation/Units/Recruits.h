#pragma once

#include "Core/View/ViewProjection.h"

namespace Ordovan::Presentation {

/// The player's units that have come since `before`. Who only leaves a transport or an aeroplane isn't new.
std::vector<std::shared_ptr<const Core::ViewEntity>> FindRecruits(const Core::ViewProjection& view,
                                                                  const Core::ViewProjection& before,
                                                                  std::int64_t owner);

}  // namespace Ordovan::Presentation
