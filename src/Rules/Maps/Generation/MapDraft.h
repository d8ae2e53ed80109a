#pragma once

// A map in the making, and the stages that fill it. All stages draw from one random stream in a fixed order: a draw
// that is added, left out or moved changes every map there is.

#include <array>
#include <span>
#include <vector>

#include "Base/RandomStream.h"
#include "Definitions/BiomeDefinitions.h"
#include "Definitions/GameDefinition.h"
#include "Match/Map/MapBlueprint.h"
#include "Rules/Maps/Generation/RasterGrid.h"

namespace Ordovan::Rules {

using namespace Match;

struct MapDraft {
    static constexpr double Width = GameDefinition::Default.MapWidth;
    static constexpr double Height = GameDefinition::Default.MapHeight;
    static constexpr double CellSize = GameDefinition::Default.GridSize;

    /// May obstacles wall off ground, so that nobody can go there any more?
    enum class Pockets { Allowed, Refused };

    MapDraft(const BiomeDefinition& biome, RandomStream& random);

    const BiomeDefinition& Biome;
    RandomStream& Random;
    std::array<BaseSite, 2> Bases;
    std::vector<ObstacleGeometry> Obstacles;
    std::vector<ResourceFieldCell> Crystal;

    RasterGrid Grid;
    /// Where the first commander can go from their base.
    CellMask Reachable;
    CellMask CrystalCells;

    /// Adds all of `pieces`, or none where they would part the bases.
    bool TryAdd(std::span<const ObstacleGeometry> pieces, Pockets pockets);
    /// Where one gets from a base without crossing a river.
    CellMask BankOf(const BaseSite& site) const;
    /// Whether the point lies farther than `distance` from both bases.
    bool IsAwayFromBases(double x, double z, double distance) const;
};

// The stages, in their order.

/// The bases, and on some maps a river between them with bridges across.
void PlaceBasesAndRiver(MapDraft& map);
/// Walls and scattered rocks, each biome in its way.
void PlaceRocks(MapDraft& map);
/// A crystal field beside each base and two in the middle. Throws when one finds no room.
void PlaceCrystal(MapDraft& map);
/// Lakes, landmark clusters, hills and the like.
void PlaceFeatures(MapDraft& map);

}  // namespace Ordovan::Rules
