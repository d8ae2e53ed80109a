/*
 * Chooses the refinery or yard that a harvester drives home to, and the point beside it where it
 * stops. Update replaces the list of finished homes, and the pointers that the searches return
 * point into that list, so they don't outlast the next Update. FindRefinery and FindYard share
 * FindNearest, which asks PlaceAt for a dock on the harvester's side and then whether a way leads
 * there. An unknown answer about a way counts as yes.
 */
#include "Rules/Harvesting/Docks.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "Match/Entities/McvConfig.h"
#include "Match/Ground/DirectMovement.h"

namespace Ordovan::Rules {
namespace {

constexpr Hull HarvesterHull{.Radius = 1, .IsVehicle = true};

/// A dock lies this far outside the refinery, and this far from its corners, in world units.
constexpr double Outside = 6;
constexpr double FromCorner = 2;

}  // namespace

void Docks::Update(std::vector<BuildingSnapshot> buildings) {
    homes_ = std::move(buildings);
    std::erase_if(homes_, [](const BuildingSnapshot& building) {
        return !building.IsBuilt || (building.DefinitionId != RefineryId && building.DefinitionId != McvConfig::YardId);
    });
}

const BuildingSnapshot* Docks::FindRefinery(const EntityState& harvester, const FireAlarm& alarm,
                                            const std::optional<EntityKey>& chosen) const {
    return FindNearest(RefineryId, harvester, alarm, chosen);
}

const BuildingSnapshot* Docks::FindYard(const EntityState& harvester, const FireAlarm& alarm) const {
    return FindNearest(McvConfig::YardId, harvester, alarm, {});
}

const BuildingSnapshot* Docks::FindNearest(std::string_view type, const EntityState& harvester, const FireAlarm& alarm,
                                           const std::optional<EntityKey>& chosen) const {
    const BuildingSnapshot* nearest = nullptr;
    // Pairs compare their first part first, and false is less than true: a safe dock 300 away
    // beats an unsafe one 50 away. Starting at true and infinity lets an unsafe one win where
    // there is no other.
    std::pair least{true, std::numeric_limits<double>::infinity()};
    for (const BuildingSnapshot& building : homes_) {
        if (building.Owner != harvester.Owner || building.DefinitionId != type) {
            continue;
        }
        const WorldPosition dock = PlaceAt(building, harvester.Position);
        const double distance = GroundDistance(harvester.Position, building.Footprint.Centre(grid_.GridSize()));
        // The chosen one gets the least effort there is, even under fire, but still has to pass
        // the tests of owner, type and way. Without a choice the comparison is false for every
        // building.
        const std::pair effort =
            building.Key == chosen ? std::pair(false, 0.0) : std::pair(alarm.IsUnsafe(dock), distance);
        // PlaceAt may return a place that no way leads to, so the way is tested here again.
        if (effort < least && IsWay(harvester.Position, dock)) {
            nearest = &building;
            least = effort;
        }
    }
    return nearest;
}

WorldPosition Docks::PlaceAt(const BuildingSnapshot& refinery, const WorldPosition& from) const {
    const CellRectangle& cells = refinery.Footprint;
    const WorldPosition centre = cells.Centre(grid_.GridSize());
    const double halfX = cells.Width * grid_.GridSize() / 2;
    const double halfZ = cells.Height * grid_.GridSize() / 2;
    const double x = from.X - centre.X;
    const double z = from.Z - centre.Z;

    // With halves of 12, a harvester 30 along X and 15 along Z from the centre is beside X: its
    // dock lies 12 + 6 = 18 out, and 15 is clamped to 12 - 2 = 10 along the side.
    const auto outside = [](double side, double half) { return side >= 0 ? half + Outside : -half - Outside; };
    const auto along = [](double side, double half) { return Clamp(side, FromCorner - half, half - FromCorner); };
    const bool isBesideX = std::fabs(x) > std::fabs(z);
    const WorldPosition dock{centre.X + (isBesideX ? outside(x, halfX) : along(x, halfX)), 0,
                             centre.Z + (isBesideX ? along(z, halfZ) : outside(z, halfZ))};
    // A move from the dock to itself tests whether the hull can stand there at all.
    if (CanTraverse(grid_, dock, dock, HarvesterHull) && IsWay(from, dock)) {
        return dock;
    }

    // Something stands there or all around, or the map ends: the nearest free cell around the refinery will do.
    WorldPosition nearest = dock;
    // Cells that a way leads to come before all others, then the nearer ones. If no cell is
    // walkable, the dock that failed above is still returned, so callers always get some place.
    std::pair best{true, std::numeric_limits<double>::infinity()};
    // One cell beyond the footprint on each side: for a width of 3 at X = 5, cells 4 to 8. The
    // footprint's own cells go through the same test.
    for (int cellZ = cells.Z - 1; cellZ <= cells.Z + cells.Height; ++cellZ) {
        for (int cellX = cells.X - 1; cellX <= cells.X + cells.Width; ++cellX) {
            const auto place = grid_.CellToWorld({cellX, cellZ});
            if (!place || !grid_.IsWalkableFor({cellX, cellZ}, true)) {
                continue;
            }
            const std::pair choice{!IsWay(from, *place), GroundDistance(from, *place)};
            if (choice < best) {
                nearest = *place;
                best = choice;
            }
        }
    }
    return nearest;
}

}  // namespace Ordovan::Rules
