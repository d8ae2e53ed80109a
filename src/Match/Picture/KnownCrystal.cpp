/*
 * Keeps what is known of the crystal up to date. It starts as the map's own fields; then the
 * crystal in sight is picked from the full list and replaces what was remembered of the same
 * cells. Both steps test sight alike, so cells in the fog keep their old amounts.
 */
#include "Match/Picture/KnownCrystal.h"

#include <algorithm>
#include <utility>

#include "Match/Map/CellMask.h"

namespace Ordovan::Match {
namespace {

class Sight {
public:
    explicit Sight(const ViewFog& fog) : seesAll_(fog.RevealAll), cells_(fog.GridWidth, fog.GridHeight) {
        for (const int cell : *fog.VisibleCells) {
            // Cells are numbered row by row: with a width of 64, cell 130 is X 2, Z 2.
            cells_.Add({cell % fog.GridWidth, cell / fog.GridWidth});
        }
    }

    bool Has(const ResourceCellSnapshot& crystal) const {
        return cells_.Has(crystal.Cell) || (seesAll_ && cells_.IsInside(crystal.Cell));
    }

private:
    bool seesAll_;
    CellMask cells_;
};

}  // namespace

SharedList<ResourceCellSnapshot> CrystalOf(const MapBlueprint& map) {
    std::vector<ResourceCellSnapshot> crystal;
    for (const ResourceFieldCell& cell : map.ResourceFields()) {
        crystal.push_back({{cell.CellX, cell.CellZ}, cell.Amount, cell.MaxAmount});
    }
    return Share(std::move(crystal));
}

std::vector<ResourceCellSnapshot> VisibleCrystal(const std::vector<ResourceCellSnapshot>& crystal, const ViewFog& fog) {
    std::vector<ResourceCellSnapshot> visible;
    std::ranges::copy_if(crystal, std::back_inserter(visible),
                         [sight = Sight(fog)](const ResourceCellSnapshot& each) { return sight.Has(each); });
    return visible;
}

SharedList<ResourceCellSnapshot> CrystalAfter(const SharedList<ResourceCellSnapshot>& known,
                                              const std::vector<ResourceCellSnapshot>& visible, const ViewFog& fog) {
    std::vector<ResourceCellSnapshot> crystal = *known;
    // Forgets all remembered crystal in sight first: what was harvested away isn't in `visible`
    // and so disappears, and the rest doesn't come twice.
    std::erase_if(crystal, [sight = Sight(fog)](const ResourceCellSnapshot& each) { return sight.Has(each); });
    crystal.insert(crystal.end(), visible.begin(), visible.end());
    std::ranges::sort(crystal, {},
                      [](const ResourceCellSnapshot& each) { return std::pair(each.Cell.Z, each.Cell.X); });
    return ShareIfNew(known, std::move(crystal));
}

}  // namespace Ordovan::Match
