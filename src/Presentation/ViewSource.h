#pragma once

#include <functional>
#include <memory>

#include "Core/View/ViewProjection.h"

namespace Ordovan::Presentation {

/// Asked each frame for what the viewer's team knows now; null while there is no match.
using ViewSource = std::function<std::shared_ptr<const Core::ViewProjection>()>;

}  // namespace Ordovan::Presentation
