#include "Match/Map/MapBlueprint.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <initializer_list>
#include <unordered_set>
#include <utility>

#include "Base/Bytes.h"
#include "Base/Enums.h"
#include "Base/Errors.h"
#include "Base/Numbers.h"
#include "Base/Sha256.h"
#include "Base/Text.h"
#include "Definitions/GameDefinition.h"

namespace Ordovan::Match {

namespace {

constexpr std::string_view CanonicalPrefix = "OV_MAP_BLUEPRINT_V2";
constexpr std::array<std::string_view, 5> ValidBiomes{"temperate", "desert", "arctic", "river", "wasteland"};

void Require(bool holds, const char* message, const char* parameter = "") {
    if (!holds) {
        throw ArgumentError(message, parameter);
    }
}

void RequireRange(bool holds, const char* message, const char* parameter) {
    if (!holds) {
        throw ArgumentRangeError(message, parameter);
    }
}

bool AllFinite(std::initializer_list<double> values) {
    return std::all_of(values.begin(), values.end(), [](double value) { return std::isfinite(value); });
}

/// From 0 to the largest world dimension; NaN is not.
bool IsWorldLength(double value) {
    return value >= 0 && value <= MapLimits::MaxWorldDimension;
}

bool IsWorldSize(double value) {
    return value > 0 && IsWorldLength(value);
}

/// Valid UTF-8 of at most MaxStringLength UTF-16 units, without control characters.
bool IsBoundedText(std::string_view text) {
    if (Utf16Length(text) > MapLimits::MaxStringLength) {
        return false;
    }
    for (std::size_t offset = 0; offset < text.size();) {
        const auto character = DecodeUtf8(text, offset);
        if (!character || IsControlCharacter(*character)) {
            return false;
        }
    }
    return true;
}

/// The same, and not empty.
bool IsName(std::string_view text) {
    return !text.empty() && IsBoundedText(text);
}

void CheckScalars(const MapBlueprintParts& parts) {
    Require(IsName(parts.MapName), "Map name required, bounded without control chars.", "mapName");
    Require(std::find(ValidBiomes.begin(), ValidBiomes.end(), parts.Biome) != ValidBiomes.end(),
            "Biome must be one of: temperate, desert, arctic, river, wasteland.", "biome");
    Require(IsName(parts.ContentRevision), "Content revision required, bounded without control chars.",
            "contentRevision");
    Require(IsName(parts.RulesRevision), "Rules revision required, bounded without control chars.", "rulesRevision");
    Require(AllFinite({parts.MapWidth, parts.MapHeight, parts.GridSize, parts.AirCruiseHeight}),
            "Map parameters must be finite.");
    RequireRange(IsWorldSize(parts.MapWidth) && IsWorldSize(parts.MapHeight), "Map dimensions out of bounds.",
                 "mapWidth");
    RequireRange(parts.GridSize >= MapLimits::MinGridSize && parts.GridSize <= parts.MapWidth &&
                     parts.GridSize <= parts.MapHeight,
                 "Grid size out of bounds.", "gridSize");
    RequireRange(IsWorldLength(parts.AirCruiseHeight), "Air cruise height out of bounds.", "airCruiseHeight");
    Require(parts.Provenance.IsInitialized(), "Provenance cannot be default/uninitialized.", "provenance");
}

int CountCells(double mapSide, double gridSize) {
    const double count = std::floor(mapSide / gridSize);
    RequireRange(count <= MapLimits::MaxGridDimension, "Grid dimension out of bounds.", "gridSize");
    return static_cast<int>(count);
}

void CheckCap(std::size_t size, int cap, const char* parameter) {
    if (size > static_cast<std::size_t>(cap)) {
        throw ArgumentRangeError(FormatText("Collection exceeds maximum capacity of {0}.", {ToText(cap)}), parameter);
    }
}

void CheckBaseSites(const MapBlueprintParts& parts) {
    std::unordered_set<std::int32_t> teams;
    for (const BaseSite& site : parts.BaseSites) {
        Require(site.IsInitialized(), "Base site is uninitialized default.", "baseSites");
        const WorldPosition& at = site.Position;
        RequireRange(at.X >= 0 && at.X <= parts.MapWidth && at.Z >= 0 && at.Z <= parts.MapHeight,
                     "Base site outside map bounds.", "baseSites");
        if (!teams.insert(site.TeamId).second) {
            throw ArgumentError(FormatText("Duplicate base site teamId: {0}.", {ToText(site.TeamId)}), "baseSites");
        }
    }
}

void CheckResourceFields(const std::vector<ResourceFieldCell>& cells, int gridWidth, int gridHeight) {
    std::unordered_set<CellCoordinate> seen;
    for (const ResourceFieldCell& cell : cells) {
        Require(cell.IsInitialized(), "Resource cell is uninitialized default.", "resourceFields");
        RequireRange(cell.CellX < gridWidth && cell.CellZ < gridHeight, "Resource cell outside grid dimensions.",
                     "resourceFields");
        if (!seen.insert({cell.CellX, cell.CellZ}).second) {
            throw ArgumentError(FormatText("Duplicate resource cell coordinates: ({0}, {1}).",
                                           {ToText(cell.CellX), ToText(cell.CellZ)}),
                                "resourceFields");
        }
    }
}

/// The byte length in groups of seven bits, lowest first, then the text.
void WriteName(ByteWriter& writer, std::string_view text) {
    std::size_t length = text.size();
    for (; length >= 0x80; length >>= 7) {
        writer.Write(static_cast<std::uint8_t>(length | 0x80));
    }
    writer.Write(static_cast<std::uint8_t>(length));
    writer.WriteText(text);
}

void WriteCount(ByteWriter& writer, std::size_t count) {
    writer.Write(static_cast<std::int32_t>(count));
}

/// What the hash is taken of. Servers and other players compute the same bytes: any change breaks online matches.
std::vector<std::uint8_t> CanonicalBytes(const MapBlueprint& map) {
    ByteWriter writer;
    WriteName(writer, CanonicalPrefix);
    WriteName(writer, map.MapName());
    WriteName(writer, map.Biome());
    WriteName(writer, map.ContentRevision());
    WriteName(writer, map.RulesRevision());
    writer.Write(map.MapWidth());
    writer.Write(map.MapHeight());
    writer.Write(map.GridSize());
    writer.Write<std::int32_t>(map.GridWidth());
    writer.Write<std::int32_t>(map.GridHeight());
    writer.Write(map.AirCruiseHeight());
    WriteName(writer, map.Provenance().Algorithm);
    WriteName(writer, map.Provenance().Revision);
    WriteName(writer, map.Provenance().TapeId);
    writer.Write(map.Provenance().SeedOrCursor);
    WriteCount(writer, map.BaseSites().size());
    for (const BaseSite& site : map.BaseSites()) {
        writer.Write(site.TeamId);
        writer.Write(site.Position.X);
        writer.Write(site.Position.Y);
        writer.Write(site.Position.Z);
        writer.Write(site.ApronSize);
    }
    WriteCount(writer, map.Obstacles().size());
    for (const ObstacleGeometry& obstacle : map.Obstacles()) {
        writer.Write(static_cast<std::int32_t>(obstacle.Kind));
        WriteName(writer, obstacle.Name);
        writer.Write(obstacle.CenterX);
        writer.Write(obstacle.CenterZ);
        writer.Write(obstacle.SizeX);
        writer.Write(obstacle.SizeZ);
        writer.Write(obstacle.Height);
        writer.Write(obstacle.ClearancePadding);
        writer.Write<std::uint8_t>(obstacle.BlocksNavigation ? 1 : 0);
    }
    WriteCount(writer, map.ResourceFields().size());
    for (const ResourceFieldCell& cell : map.ResourceFields()) {
        writer.Write(cell.CellX);
        writer.Write(cell.CellZ);
        writer.Write(cell.Amount);
        writer.Write(cell.MaxAmount);
    }
    return writer.Take();
}

}  // namespace

BaseSite::BaseSite(std::int32_t teamId, const WorldPosition& position, double apronSize)
    : TeamId(teamId), Position(position), ApronSize(apronSize) {
    RequireRange(teamId >= 1 && teamId <= CoreLimits::MaxActors, "TeamId out of range.", "teamId");
    Require(position.IsFinite(), "Position must be finite.", "position");
    RequireRange(IsWorldLength(position.X) && IsWorldLength(position.Y) && IsWorldLength(position.Z),
                 "Position coordinates out of bounds.", "position");
    RequireRange(IsWorldLength(apronSize), "ApronSize out of range.", "apronSize");
}

ObstacleGeometry::ObstacleGeometry(ObstacleKind kind, std::string name, double centerX, double centerZ, double sizeX,
                                   double sizeZ, double height, double clearancePadding, bool blocksNavigation)
    : Kind(kind),
      Name(std::move(name)),
      CenterX(centerX),
      CenterZ(centerZ),
      SizeX(sizeX),
      SizeZ(sizeZ),
      Height(height),
      ClearancePadding(clearancePadding),
      BlocksNavigation(blocksNavigation) {
    Require(IsDefined(kind), "Invalid obstacle kind.", "kind");
    Require(IsBoundedText(Name), "Name exceeds length cap or contains control characters.", "name");
    Require(AllFinite({centerX, centerZ, sizeX, sizeZ, height, clearancePadding}),
            "Obstacle dimensions must be finite values.");
    RequireRange(IsWorldSize(sizeX) && IsWorldSize(sizeZ), "Size must be positive within world dimensions.", "sizeX");
    RequireRange(IsWorldLength(height), "Height out of bounds.", "height");
    RequireRange(IsWorldLength(clearancePadding), "ClearancePadding out of bounds.", "clearancePadding");
    RequireRange(IsWorldLength(std::fabs(centerX)) && IsWorldLength(std::fabs(centerZ)),
                 "Obstacle center outside valid range.", "centerX");
}

double ObstacleGeometry::DistanceTo(const WorldPosition& place) const {
    const double x = Max(0, std::fabs(place.X - CenterX) - SizeX / 2);
    const double z = Max(0, std::fabs(place.Z - CenterZ) - SizeZ / 2);
    return std::sqrt(x * x + z * z);
}

ResourceFieldCell::ResourceFieldCell(std::int32_t cellX, std::int32_t cellZ, double amount, double maxAmount)
    : CellX(cellX), CellZ(cellZ), Amount(amount), MaxAmount(maxAmount) {
    const auto isCell = [](std::int32_t cell) { return cell >= 0 && cell < MapLimits::MaxGridDimension; };
    RequireRange(isCell(cellX) && isCell(cellZ), "Resource cell coordinates out of bounds.", "cellX");
    Require(AllFinite({amount, maxAmount}), "Resource amounts must be finite.");
    RequireRange(amount >= 0 && amount <= maxAmount && maxAmount > 0 && maxAmount <= MaxExactInteger,
                 "Invalid resource amounts.", "amount");
}

BlueprintProvenance::BlueprintProvenance(std::string algorithm, std::string revision, std::string tapeId,
                                         std::int64_t seedOrCursor)
    : Algorithm(std::move(algorithm)),
      Revision(std::move(revision)),
      TapeId(std::move(tapeId)),
      SeedOrCursor(seedOrCursor) {
    Require(IsName(Algorithm), "Algorithm must be non-empty bounded string without control characters.", "algorithm");
    Require(IsName(Revision), "Revision must be non-empty bounded string without control characters.", "revision");
    Require(IsBoundedText(TapeId), "TapeId exceeds length cap or contains control characters.", "tapeId");
    RequireRange(seedOrCursor >= 0 && seedOrCursor <= MaxExactInteger,
                 "SeedOrCursor must be between 0 and MaxExactInteger.", "seedOrCursor");
}

MapBlueprint::MapBlueprint(MapBlueprintParts parts) : parts_(std::move(parts)) {
    CheckScalars(parts_);
    gridWidth_ = CountCells(parts_.MapWidth, parts_.GridSize);
    gridHeight_ = CountCells(parts_.MapHeight, parts_.GridSize);
    CheckCap(parts_.BaseSites.size(), MapLimits::MaxBaseSites, "baseSites");
    CheckCap(parts_.Obstacles.size(), MapLimits::MaxObstacles, "obstacles");
    CheckCap(parts_.ResourceFields.size(), MapLimits::MaxResourceCells, "resourceFields");
    CheckBaseSites(parts_);
    for (const ObstacleGeometry& obstacle : parts_.Obstacles) {
        Require(IsDefined(obstacle.Kind) && obstacle.SizeX > 0, "Obstacle is uninitialized default.", "obstacles");
    }
    CheckResourceFields(parts_.ResourceFields, gridWidth_, gridHeight_);
    hash_ = Sha256(CanonicalBytes(*this));
}

MapBlueprint::MapBlueprint(MapBlueprintParts parts, std::string_view expectedHash) : MapBlueprint(std::move(parts)) {
    Require(expectedHash == hash_, "Supplied blueprintHash does not match computed canonical SHA256.", "blueprintHash");
}

double MapBlueprint::FlightHeight() const {
    const GameDefinition& game = GameDefinition::Default;
    double height = AirCruiseHeight() > 0 ? AirCruiseHeight() : game.AirCruiseHeight;
    for (const ObstacleGeometry& obstacle : Obstacles()) {
        height = std::max(height, obstacle.Height + game.AirRockClearance);
    }
    return height;
}

}  // namespace Ordovan::Match
