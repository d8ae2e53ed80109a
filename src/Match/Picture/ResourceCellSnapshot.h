/*
 * One cell of crystal with its present and its greatest amount, compared by value.
 */
#pragma once

#include "Match/Entities/Entity.h"

namespace Ordovan::Match {

struct ResourceCellSnapshot {
    CellCoordinate Cell;
    double Amount = 0;
    double MaxAmount = 0;

    bool operator==(const ResourceCellSnapshot&) const = default;
};

}  // namespace Ordovan::Match
