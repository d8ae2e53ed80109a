#include "Networking/Wire/BootstrapText.h"

#include "Base/Errors.h"
#include "Definitions/ContentRevision.h"
#include "Networking/Wire/JsonFields.h"

namespace Ordovan::Networking {

using namespace Match;
namespace {

constexpr std::size_t MaxTextLength = MapLimits::MaxStringLength;
/// All maps are of one size, and nothing on them is smaller than a unit.
constexpr double MaxLength = GameDefinition::Default.MapWidth;
constexpr double Smallest = 1;

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, BlueprintProvenance>& provenance) {
    fields.Text("algorithm", provenance.Algorithm, MaxTextLength);
    fields.Text("revision", provenance.Revision, MaxTextLength);
    fields.Text("tapeId", provenance.TapeId, MaxTextLength);
    fields.Integer("seedOrCursor", provenance.SeedOrCursor, 0, MaxExactInteger);
    fields.Same("isInitialized", true);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, BaseSite>& site) {
    fields.Integer("teamId", site.TeamId, 1, CoreLimits::MaxActors);
    fields.Value("position", site.Position);
    fields.Number("apronSize", site.ApronSize, 0, MaxLength);
    fields.Same("isInitialized", true);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, ObstacleGeometry>& obstacle) {
    fields.Choice("kind", obstacle.Kind);
    fields.Text("name", obstacle.Name, MaxTextLength);
    fields.Number("centerX", obstacle.CenterX, 0, MaxLength);
    fields.Number("centerZ", obstacle.CenterZ, 0, MaxLength);
    fields.Number("sizeX", obstacle.SizeX, Smallest, MaxLength);
    fields.Number("sizeZ", obstacle.SizeZ, Smallest, MaxLength);
    fields.Number("height", obstacle.Height, 0, MaxLength);
    fields.Number("clearancePadding", obstacle.ClearancePadding, 0, MaxLength);
    fields.Value("blocksNavigation", obstacle.BlocksNavigation);
    fields.Same("isInitialized", true);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, ResourceFieldCell>& cell) {
    fields.Integer("cellX", cell.CellX, 0, MapLimits::MaxGridDimension - 1);
    fields.Integer("cellZ", cell.CellZ, 0, MapLimits::MaxGridDimension - 1);
    fields.Number("maxAmount", cell.MaxAmount, 0, MostAmount);
    fields.Number("amount", cell.Amount, 0, cell.MaxAmount);
    fields.Same("isInitialized", true);
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, MapBlueprintParts>& map) {
    const auto each = [](auto& inner, auto& item) { Describe(inner, item); };
    fields.Text("mapName", map.MapName, MaxTextLength);
    fields.Text("biome", map.Biome, MaxTextLength);
    fields.Text("contentRevision", map.ContentRevision, MaxTextLength);
    fields.Text("rulesRevision", map.RulesRevision, MaxTextLength);
    fields.Number("mapWidth", map.MapWidth, 1, MaxLength);
    fields.Number("mapHeight", map.MapHeight, 1, MaxLength);
    fields.Number("gridSize", map.GridSize, 1, MaxLength);
    fields.Number("airCruiseHeight", map.AirCruiseHeight, 0, MaxLength);
    fields.Object("provenance", [&](JsonFields<W>& inner) { Describe(inner, map.Provenance); });
    fields.Objects("baseSites", map.BaseSites, MapLimits::MaxBaseSites, each);
    fields.Objects("obstacles", map.Obstacles, MapLimits::MaxObstacles, each);
    fields.Objects("resourceFields", map.ResourceFields, MapLimits::MaxResourceCells, each);
}

/// Refuses a map whose hash isn't the expected one.
std::shared_ptr<const MapBlueprint> BuildMap(MapBlueprintParts parts, const std::string& hash) {
    try {
        return std::make_shared<const MapBlueprint>(std::move(parts), hash);
    } catch (const ArgumentError& error) {
        throw FormatError(error.what());
    }
}

void DescribeMap(JsonFields<Way::Write>& fields, const Bootstrap& bootstrap) {
    const MapBlueprint& map = *bootstrap.Map;
    Describe(fields, map.Parts());
    fields.Same("blueprintHash", map.BlueprintHash());
    fields.Same("gridWidth", map.GridWidth());
    fields.Same("gridHeight", map.GridHeight());
}

void DescribeMap(JsonFields<Way::Read>& fields, Bootstrap& bootstrap) {
    MapBlueprintParts parts;
    Describe(fields, parts);
    const GameDefinition& game = GameDefinition::Default;
    RequireSound(parts.MapWidth == game.MapWidth && parts.MapHeight == game.MapHeight &&
                 parts.GridSize == game.GridSize);
    bootstrap.Map = BuildMap(std::move(parts), bootstrap.Match.BlueprintHash);
    fields.Same("blueprintHash", bootstrap.Map->BlueprintHash());
    fields.Same("gridWidth", bootstrap.Map->GridWidth());
    fields.Same("gridHeight", bootstrap.Map->GridHeight());
}

template <Way W>
void Describe(JsonFields<W>& fields, RecordFor<W, Bootstrap>& bootstrap) {
    fields.Same("type", std::string_view("bootstrap"));
    fields.Same("protocolVersion", 1);
    fields.Unused("matchReady", true);
    fields.Same("privateApplyPolicy", std::string_view("stage-until-matching-snapshot-commit"));
    fields.Same("inputPolicy", std::string_view("frozen-until-authoritative-snapshot-ack"));
    fields.Same("channels", {"recipient-snapshot", "recipient-private"});
    fields.Unused("limitations", std::initializer_list<std::string_view>());
    fields.Object("payload", [&](JsonFields<W>& payload) {
        payload.Object("binding", [&](JsonFields<W>& inner) { Describe(inner, bootstrap.Binding); });
        payload.Same("ownOwner", bootstrap.Owner);
        payload.SameObject("descriptor", bootstrap.Match, [](auto& inner, auto& match) { Describe(inner, match); });
        payload.Object("blueprint", [&](JsonFields<W>& inner) { DescribeMap(inner, bootstrap); });
        if (payload.Has("lastSequence")) {
            payload.Integer("lastSequence", bootstrap.LastSequence, 0, MaxExactInteger);
        }
    });
}

}  // namespace

std::string WriteBootstrap(const Bootstrap& bootstrap) {
    return WriteFields([&](auto& fields) { Describe(fields, bootstrap); });
}

Bootstrap ReadBootstrap(std::string_view text, const MatchDescriptor& match, std::int64_t owner) {
    Bootstrap bootstrap{.Binding = {.Stamp = match.Stamp,
                                    .ContentIdentity = ContentRevision(),
                                    .RulesVersion = std::string(RulesVersion),
                                    .ViewerTeam = match.TeamOf(owner)},
                        .Match = match,
                        .Owner = owner};
    ReadFields(Json::Read(text, MaxServerTextSize), [&](auto& fields) { Describe(fields, bootstrap); });
    RequireSound(bootstrap.Binding.IsValid());
    return bootstrap;
}

}  // namespace Ordovan::Networking
