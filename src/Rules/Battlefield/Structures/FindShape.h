#pragma once

#include <vector>

#include "Match/Entities/Entity.h"

namespace Ordovan::Rules {

using namespace Match;

/// The bridge or building that lies at most `tolerance` away from a place; of several the one with the nearest middle,
/// and null when there is none.
template <typename Shape>
Shape* FindShape(std::vector<Shape>& shapes, const WorldPosition& place, double tolerance) {
    Shape* nearest = nullptr;
    for (Shape& shape : shapes) {
        if (shape.DistanceTo(place) <= tolerance &&
            (!nearest || GroundDistance(shape.Center(), place) < GroundDistance(nearest->Center(), place))) {
            nearest = &shape;
        }
    }
    return nearest;
}

}  // namespace Ordovan::Rules
