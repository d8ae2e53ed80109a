#pragma once

// What a player knows of the crystal: where their team sees it, how it is now; elsewhere, how they saw it last, and
// before that, how the map had it from the start. Who harvests in the fog stays hidden.
//
//     known = CrystalAfter(known, VisibleCrystal(all, fog), fog);

#include <vector>

#include "Base/SharedList.h"
#include "Match/Map/MapBlueprint.h"
#include "Match/Picture/ResourceCellSnapshot.h"
#include "Match/Picture/ViewRecords.h"

namespace Ordovan::Match {

SharedList<ResourceCellSnapshot> CrystalOf(const MapBlueprint& map);

/// Those of `crystal` that lie in sight.
std::vector<ResourceCellSnapshot> VisibleCrystal(const std::vector<ResourceCellSnapshot>& crystal, const ViewFog& fog);

/// What is known once `visible` is all that lies in sight: by Z, then X, and `known` itself when nothing is new.
SharedList<ResourceCellSnapshot> CrystalAfter(const SharedList<ResourceCellSnapshot>& known,
                                              const std::vector<ResourceCellSnapshot>& visible, const ViewFog& fog);

}  // namespace Ordovan::Match
