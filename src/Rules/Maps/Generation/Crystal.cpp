#include <algorithm>

#include "Base/Errors.h"
#include "Definitions/ResourceDefinitions.h"
#include "Rules/Maps/Generation/MapDraft.h"

namespace Ordovan::Rules {

namespace {

constexpr double CellSize = MapDraft::CellSize;

/// `ground` is where the field may lie.
bool TakesCrystal(const MapDraft& map, const CellMask& ground, CellCoordinate cell) {
    constexpr double fromBase = 80;
    return ground.Has(cell) && !map.CrystalCells.Has(cell) &&
           map.IsAwayFromBases((cell.X + 0.5) * CellSize, (cell.Z + 0.5) * CellSize, fromBase);
}

/// 1 if the cell took crystal, else 0.
int TryAddCrystal(MapDraft& map, const CellMask& ground, CellCoordinate cell) {
    if (!TakesCrystal(map, ground, cell)) {
        return 0;
    }
    constexpr double amount = ResourceDefinitions::Default.CrystalPerCell;
    map.CrystalCells.Add(cell);
    map.Crystal.emplace_back(cell.X, cell.Z, amount, amount);
    return 1;
}

/// Outward from `start` over all ground, open or not.
template <typename Visit>
void VisitOutward(const MapDraft& map, CellCoordinate start, const Visit& visit) {
    CellMask seen(map.Grid.Width(), map.Grid.Height());
    SpreadFrom(
        start, seen, [](CellCoordinate) { return true; }, visit);
}

/// `start` itself, or the nearest free cell of the ground.
CellCoordinate NearestOn(const MapDraft& map, const CellMask& ground, CellCoordinate start) {
    if (ground.Has(start)) {
        return start;
    }
    CellCoordinate nearest = start;
    VisitOutward(map, start, [&](CellCoordinate cell) {
        const bool found = ground.Has(cell) && !map.CrystalCells.Has(cell);
        if (found) {
            nearest = cell;
        }
        return !found;
    });
    return nearest;
}

/// One step in a random direction, or none where the edge of the map is near.
CellCoordinate Wander(MapDraft& map, CellCoordinate cell) {
    const int direction = map.Random.Inclusive(1, 4);
    if (direction == 1 && cell.X < map.Grid.Width() - 2) {
        ++cell.X;
    } else if (direction == 2 && cell.X > 1) {
        --cell.X;
    } else if (direction == 3 && cell.Z < map.Grid.Height() - 2) {
        ++cell.Z;
    } else if (direction == 4 && cell.Z > 1) {
        --cell.Z;
    }
    return cell;
}

/// A field grows along a random walk, on the bank where `base` lies. What the walk leaves over goes to the nearest
/// cells.
void PlaceField(MapDraft& map, const BaseSite& base, double x, double z, int count) {
    const CellMask ground = map.BankOf(base);
    const CellCoordinate start = NearestOn(map, ground,
                                           {std::clamp(static_cast<int>(x / CellSize), 1, map.Grid.Width() - 2),
                                            std::clamp(static_cast<int>(z / CellSize), 1, map.Grid.Height() - 2)});
    int placed = 0;
    CellCoordinate cell = start;
    for (int step = 0; placed < count && step < 14 * count; ++step) {
        placed += TryAddCrystal(map, ground, cell);
        cell = Wander(map, cell);
    }
    if (placed < count) {
        VisitOutward(map, start, [&](CellCoordinate near) {
            placed += TryAddCrystal(map, ground, near);
            return placed < count;
        });
    }
    if (placed < count) {
        throw InvalidOperationError("Insufficient reachable resource cells; generation aborted.");
    }
}

}  // namespace

void PlaceCrystal(MapDraft& map) {
    constexpr int count = ResourceDefinitions::Default.CrystalFieldCellCount;
    for (const BaseSite& site : map.Bases) {
        // 140 units toward the middle, along x or along z depending on the quarter where the base lies.
        const double x = site.Position.X;
        const double z = site.Position.Z;
        const double dx = MapDraft::Width / 2 - x >= 0 ? 70 : -70;
        const double dz = MapDraft::Height / 2 - z >= 0 ? 70 : -70;
        PlaceField(map, site, (x - dz) + dx, (z + dx) + dz, count);
    }
    const int middleX = map.Grid.Width() / 2;
    const int middleZ = map.Grid.Height() / 2;
    PlaceField(map, map.Bases[0], CellSize * (middleX - 8), CellSize * middleZ, count * 3 / 2);
    PlaceField(map, map.Bases[1], CellSize * (middleX + 8), CellSize * middleZ, count * 3 / 2);
}

}  // namespace Ordovan::Rules
