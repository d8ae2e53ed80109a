#pragma once

#include "Content/Model.h"

namespace Ordovan::Content {

/// A building rises in so many steps.
inline constexpr int ConstructionStages = 10;

/// The part of a site that turns, where there is a crane.
inline constexpr const char* CraneJib = "CraneJib";

/// What stands of a building at one of these stages, 0 being the bare foundation: open walls with scaffolding around
/// them, and a crane above those that are large. Made when it is first asked for, and kept like all models.
const Model& UnderConstruction(const Model& finished, int stage);

}  // namespace Ordovan::Content
