#pragma once

#include "Content/Model.h"

namespace Ordovan::Presentation {

/// Where the lights of a vehicle are on its model: those on the right, and on the left as far from its middle.
struct VehicleLamps {
    /// On its lamps as they were built, or on the edge of the hull where there are none. Barrels reach beyond them.
    static VehicleLamps Of(const Content::Model& vehicle);

    Engine::Vector3 Front{0};
    Engine::Vector3 Back{0};
    /// The end of its wing, if it has any.
    Engine::Vector3 Tip{0};
    /// Its highest point: on aircraft, the end of a fin.
    Engine::Vector3 Fin{0};
};

}  // namespace Ordovan::Presentation
