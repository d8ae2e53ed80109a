#pragma once

#include <string_view>

#include "Base/Enums.h"
#include "Match/Picture/Snapshots.h"

namespace Ordovan::UI {

/// The key of the text on what a control point is good for.
inline std::string_view HintOf(Match::ControlPointKind kind) {
    constexpr EnumTable<Match::ControlPointKind, std::string_view> Hints{
        {"radioTowerHint", "fuelDepotHint", "fieldHospitalHint"}};
    return Hints[kind];
}

}  // namespace Ordovan::UI
