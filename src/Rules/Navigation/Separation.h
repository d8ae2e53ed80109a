#pragma once

#include <functional>

#include "Rules/Navigation/SpatialIndex.h"

namespace Ordovan::Rules::Separation {

using namespace Match;

/// The push that keeps a unit apart from its neighbours of the same layer: full strength at contact, nothing at
/// `radius`, never longer than `maxMagnitude`. Two units on one spot always part the same way. Whoever `ignore`
/// accepts does not push. Throws ArgumentError for bad numbers and for a truncated query.
WorldPosition Calculate(const SpatialBody& body, const SpatialQuery& nearby, double radius, double maxMagnitude,
                        const std::function<bool(const SpatialBody&)>& ignore = {});

}  // namespace Ordovan::Rules::Separation
