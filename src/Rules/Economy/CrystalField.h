#pragma once

// All crystal of one map: it is harvested away, grows back, and now and then a rich cell seeds a neighbour. Where the
// map had crystal from the start, it sprouts again some minutes after the last of it was taken: no field is lost for
// good. The rules reach it through EconomyRules.

#include <cstdint>
#include <optional>

#include "Base/RandomStream.h"
#include "Base/SharedList.h"
#include "Base/SlotMap.h"
#include "Definitions/ResourceDefinitions.h"
#include "Match/Entities/Roster.h"
#include "Match/Ground/OccupancyGrid.h"
#include "Match/Picture/ResourceCellSnapshot.h"

namespace Ordovan::Rules {

using namespace Match;

class CrystalField {
public:
    /// Starts with `plenty` times the crystal of the grid's blueprint, which also grows as many times as fast.
    CrystalField(const OccupancyGrid& grid, const ResourceDefinition& tuning, std::uint32_t seed, double plenty = 1);

    /// The same for the same match, so that its crystal spreads the same way.
    static std::uint32_t SeedOf(const MatchStamp& stamp);

    std::optional<ResourceCellSnapshot> TryGet(CellCoordinate cell) const;
    /// All cells with crystal, by Z, then X; the same list while nothing changes.
    SharedList<ResourceCellSnapshot> Snapshot() const;

    /// Takes up to `requested` and answers how much it was. A cell is gone when it is empty.
    double Harvest(CellCoordinate cell, double requested);
    bool Remove(CellCoordinate cell);
    void Grow(double dt);

private:
    struct Crystal {
        double Amount = 0;
        double MaxAmount = 0;
    };

    /// The neighbour that this cell seeds now, if any.
    std::optional<CellCoordinate> DrawSeededNeighbour(CellCoordinate cell);
    void Add(CellCoordinate cell, const Crystal& crystal);
    /// Crystal appears in this cell, half grown.
    void Sprout(CellCoordinate cell);
    void RestoreFallow(double dt);

    const OccupancyGrid& grid_;
    ResourceDefinition tuning_;
    RandomStream random_;
    /// The crystal of each cell. The table's order decides which cell gets which draw.
    SlotMap<CellCoordinate, Crystal> cells_;
    /// For each cell that had crystal from the start and is empty now, the seconds until crystal sprouts there again.
    SlotMap<CellCoordinate, double> fallow_;
    /// The latest list of all cells; null when something has changed since.
    mutable SharedList<ResourceCellSnapshot> snapshot_;
};

}  // namespace Ordovan::Rules
