#pragma once

// The crystal of the map as harvesters look at it: what has grown, where others work already, and which way leads there
// past the towers that have shot at them.
//
//     fields.Survey();                                     // every step
//     fields.Take(cell);                                   // for each that works somewhere
//     if (const auto field = fields.FindNearest({unit, alarm, outOfReach}, unit.Position)) ...

#include <limits>
#include <optional>
#include <vector>

#include "Rules/Economy/EconomyRules.h"
#include "Rules/Harvesting/Detours.h"
#include "Rules/Harvesting/FireAlarm.h"
#include "Rules/Harvesting/IHarvesterMotion.h"

namespace Ordovan::Rules {

using namespace Match;

class Fields {
public:
    /// A harvester that looks for crystal.
    struct Seeker {
        const EntityState& Unit;
        const FireAlarm& Alarm;
        /// Crystal that it could not get to.
        const std::vector<CellCoordinate>& OutOfReach;
    };

    Fields(EconomyRules& economy, const IHarvesterMotion& motion, const Detours& detours)
        : economy_(economy), motion_(motion), detours_(detours) {}

    /// Looks at all crystal anew. Nobody works on it until they Take it.
    void Survey();
    void Take(CellCoordinate field) { taken_[economy_.Occupancy().IndexOf(field)] = true; }

    /// The nearest to `place` within `reach` that a way leads to.
    std::optional<CellCoordinate> FindNearest(const Seeker& seeker, const WorldPosition& place,
                                              double reach = std::numeric_limits<double>::infinity());
    /// Crystal lies there, and no wreck on it, nor poison for this unit. Where something has been built on it, it is
    /// gone for good.
    bool IsUsable(CellCoordinate field, const EntityState& unit);
    bool CanReach(const EntityState& unit, CellCoordinate field) const;
    /// The way there leads past where it has been under fire.
    bool IsInDanger(const EntityState& unit, const FireAlarm& alarm, const WorldPosition& to) const;
    /// The way there around the towers that have shot at its side's harvesters.
    Detours::Way FindWay(const EntityState& unit, const WorldPosition& to) const;

private:
    int TeamOf(const EntityState& unit) const { return economy_.Authority().State().TeamOf(unit.Owner); }

    EconomyRules& economy_;
    const IHarvesterMotion& motion_;
    const Detours& detours_;
    SharedList<ResourceCellSnapshot> all_;
    /// For each cell of the map.
    std::vector<bool> taken_;
};

}  // namespace Ordovan::Rules
