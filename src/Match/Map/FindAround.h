#pragma once

#include <cstdlib>
#include <optional>

#include "Match/Entities/Entity.h"

namespace Ordovan::Match {

/// Looks around `center` in growing squares, from `firstRing` (0 is the centre itself) to `lastRing`, for a cell that
/// `accepts` takes. The cells of one square come column by column. Also asks about cells beside the map.
template <typename Test>
std::optional<CellCoordinate> FindAround(CellCoordinate center, int firstRing, int lastRing, Test&& accepts) {
    for (int ring = firstRing; ring <= lastRing; ++ring) {
        for (int x = -ring; x <= ring; ++x) {
            // The first and last columns belong to the ring as a whole, of the others only the ends.
            const int step = std::abs(x) == ring ? 1 : 2 * ring;
            for (int z = -ring; z <= ring; z += step) {
                const CellCoordinate cell{center.X + x, center.Z + z};
                if (accepts(cell)) {
                    return cell;
                }
            }
        }
    }
    return std::nullopt;
}

}  // namespace Ordovan::Match
