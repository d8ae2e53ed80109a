#pragma once

// The immutable description of one battlefield. Two blueprints are the same map exactly when their hashes are equal.

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Match/Entities/Entity.h"

namespace Ordovan::Match {

namespace MapLimits {

inline constexpr int MaxGridDimension = 2048;
inline constexpr int MaxBaseSites = 16;
inline constexpr int MaxObstacles = 2048;
inline constexpr int MaxResourceCells = 8192;
inline constexpr double MinGridSize = 1.0;
inline constexpr double MaxWorldDimension = 1000000.0;
inline constexpr int MaxStringLength = 128;
/// Cells that drawing all obstacles of one blueprint into a grid may touch.
inline constexpr std::int64_t MaxRasterWorkBudget = 16000000;

}  // namespace MapLimits

/// A solid rock, water, a deck across water, or a feature such as a ruin. 0 is not initialised.
enum class ObstacleKind : std::int32_t { Rock = 1, River, Bridge, Custom };
constexpr ObstacleKind FirstOf(ObstacleKind) {
    return ObstacleKind::Rock;
}
constexpr ObstacleKind LastOf(ObstacleKind) {
    return ObstacleKind::Custom;
}

// The constructors of these four records check every value and throw argument errors.

/// Where one team starts.
struct BaseSite {
    BaseSite() = default;
    BaseSite(std::int32_t teamId, const WorldPosition& position, double apronSize);

    std::int32_t TeamId = 0;
    WorldPosition Position;
    /// Side of the square around the site that is kept free of water.
    double ApronSize = 0;

    bool IsInitialized() const { return TeamId > 0; }
    bool operator==(const BaseSite&) const = default;
};

/// An axis-aligned box on the ground.
struct ObstacleGeometry {
    ObstacleGeometry() = default;
    ObstacleGeometry(ObstacleKind kind, std::string name, double centerX, double centerZ, double sizeX, double sizeZ,
                     double height, double clearancePadding, bool blocksNavigation);

    ObstacleKind Kind{};
    std::string Name;
    double CenterX = 0;
    double CenterZ = 0;
    double SizeX = 0;
    double SizeZ = 0;
    double Height = 0;
    /// World units by which the box grows on every side when it is drawn into a grid.
    double ClearancePadding = 0;
    bool BlocksNavigation = false;

    bool IsInitialized() const { return Kind != ObstacleKind{} && SizeX > 0; }
    /// The distance over the ground from `place` to the obstacle's edge; 0 inside.
    double DistanceTo(const WorldPosition& place) const;
    bool operator==(const ObstacleGeometry&) const = default;
};

/// One cell of crystal as the match starts.
struct ResourceFieldCell {
    ResourceFieldCell() = default;
    ResourceFieldCell(std::int32_t cellX, std::int32_t cellZ, double amount, double maxAmount);

    std::int32_t CellX = 0;
    std::int32_t CellZ = 0;
    double Amount = 0;
    double MaxAmount = 0;

    bool IsInitialized() const { return MaxAmount > 0; }
    bool operator==(const ResourceFieldCell&) const = default;
};

/// How a blueprint came to be.
struct BlueprintProvenance {
    BlueprintProvenance() = default;
    BlueprintProvenance(std::string algorithm, std::string revision, std::string tapeId, std::int64_t seedOrCursor);

    std::string Algorithm;
    std::string Revision;
    std::string TapeId;
    std::int64_t SeedOrCursor = 0;

    bool IsInitialized() const { return !Algorithm.empty() && !Revision.empty(); }
    bool operator==(const BlueprintProvenance&) const = default;
};

/// What a blueprint is made of. The order of all three lists counts: indexes into Obstacles name bridges and
/// structures.
struct MapBlueprintParts {
    std::string MapName;
    std::string Biome;
    std::string ContentRevision;
    std::string RulesRevision;
    double MapWidth = 0;
    double MapHeight = 0;
    double GridSize = 0;
    double AirCruiseHeight = 0;
    std::vector<BaseSite> BaseSites;
    std::vector<ObstacleGeometry> Obstacles;
    std::vector<ResourceFieldCell> ResourceFields;
    BlueprintProvenance Provenance;
};

class MapBlueprint {
public:
    /// Checks all caps before it does any work; throws argument errors. With `expectedHash`, also refuses parts
    /// whose hash is another.
    explicit MapBlueprint(MapBlueprintParts parts);
    MapBlueprint(MapBlueprintParts parts, std::string_view expectedHash);

    const MapBlueprintParts& Parts() const { return parts_; }
    const std::string& MapName() const { return parts_.MapName; }
    const std::string& Biome() const { return parts_.Biome; }
    const std::string& ContentRevision() const { return parts_.ContentRevision; }
    const std::string& RulesRevision() const { return parts_.RulesRevision; }
    double MapWidth() const { return parts_.MapWidth; }
    double MapHeight() const { return parts_.MapHeight; }
    double GridSize() const { return parts_.GridSize; }
    int GridWidth() const { return gridWidth_; }
    int GridHeight() const { return gridHeight_; }
    double AirCruiseHeight() const { return parts_.AirCruiseHeight; }
    /// The height at which aircraft fly: cruise height, but always well above the highest obstacle.
    double FlightHeight() const;
    const std::vector<BaseSite>& BaseSites() const { return parts_.BaseSites; }
    const std::vector<ObstacleGeometry>& Obstacles() const { return parts_.Obstacles; }
    const std::vector<ResourceFieldCell>& ResourceFields() const { return parts_.ResourceFields; }
    const BlueprintProvenance& Provenance() const { return parts_.Provenance; }
    /// 64 lowercase hexadecimal digits.
    const std::string& BlueprintHash() const { return hash_; }

private:
    MapBlueprintParts parts_;
    int gridWidth_ = 0;
    int gridHeight_ = 0;
    std::string hash_;
};

}  // namespace Ordovan::Match
