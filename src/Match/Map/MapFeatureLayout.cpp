/*
 * Holds the tables that say which relief a biome gets and which pieces build each landmark
 * cluster, and translates features to and from obstacle names. Lookups index constant tables by
 * enumerator or search the biome rows, and hand out references or spans into static storage, so
 * nothing they return expires. ReliefName and LandmarkName join fields with underscores;
 * TryParseRelief and TryParseLandmark split at the same underscores and give nullopt when a part
 * does not fit. Writer and parser therefore have to change together, down to the number and order
 * of parts.
 */
#include "Match/Map/MapFeatureLayout.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "Base/Enums.h"
#include "Base/Text.h"

namespace Ordovan::Match::MapFeatureLayout {

namespace {

using enum MapReliefKind;
using enum LandmarkRole;

// Rows follow the order of the enumerators, because lookups index by them. The words become parts
// of obstacle names, so one that contained an underscore would be split and no longer parse.
constexpr EnumTable<MapReliefKind, std::string_view> ReliefKindNames{
    {"Hill", "Mound", "Dune", "Ridge", "Spire", "Rocks"}};

constexpr EnumTable<LandmarkArchetype, std::string_view> ArchetypeNames{
    {"AbandonedFob", "RuinedTown", "TankGraveyard", "CrashSite", "TrenchRedoubt", "AirfieldRadar"}};

constexpr EnumTable<LandmarkRole, std::string_view> RoleNames{
    {"MilitaryBuilding", "CivilianBuilding", "Tower", "Bunker", "Shelter", "Wreck", "AircraftWreck", "Radar", "Hangar",
     "Generator", "Trench", "Sandbag", "ControlTower", "Tent", "RuinedHangar"}};

struct BiomeRelief {
    std::string_view Biome;
    Range Budget;
    std::vector<MapReliefKind> Kinds;
};

// The rows are static because ReliefKinds returns a span into a row's vector, which has to outlive
// the call.
const BiomeRelief& ReliefOf(std::string_view biome) {
    static const std::array<BiomeRelief, 5> rows{{
        {"temperate", {12, 16}, {Hill, Mound, Rocks}},
        {"desert", {16, 20}, {Dune, Dune, Rocks, Mound}},
        {"arctic", {14, 18}, {Ridge, Spire, Rocks}},
        {"river", {10, 14}, {Hill, Mound, Rocks}},
        {"wasteland", {12, 16}, {Rocks, Mound, Ridge}},
    }};
    const auto row = std::find_if(rows.begin(), rows.end(), [&](const BiomeRelief& r) { return r.Biome == biome; });
    // An unknown biome gets the first row, temperate, so that row's position matters.
    return row != rows.end() ? *row : rows.front();
}

constexpr EnumTable<MapReliefKind, Shape> Shapes{{
    // Side, height
    {{40, 60}, {11, 16}, false},  // Hill
    {{24, 36}, {5, 8}, false},    // Mound
    {{30, 44}, {8, 12}, true},    // Dune
    {{26, 36}, {13, 18}, true},   // Ridge
    {{14, 20}, {15, 19}, false},  // Spire
    {{18, 30}, {7, 11}, false},   // Rocks
}};

// Offset x and z, size x and z, height.

constexpr LandmarkPiece Fob[] = {
    {MilitaryBuilding, 0, 0, 18, 18, 12},
    {Tower, -24, 20, 7, 7, 14},
    {Wreck, 24, 20, 10, 6, 4},
    {Tent, 26, -14, 10, 8, 6},
    {Sandbag, -24, -14, 14, 4, 2},
    {Sandbag, 0, -26, 14, 4, 2},
};

// Houses stand on a grid of 28 units with two opposite corners left empty. No side exceeds 16, so
// at least 12 units stay open between neighbours.
constexpr LandmarkPiece Town[] = {
    {CivilianBuilding, -42, 28, 15, 15, 11}, {CivilianBuilding, -14, 28, 15, 15, 11},
    {CivilianBuilding, 14, 28, 16, 14, 12},  {CivilianBuilding, -42, 0, 14, 14, 10},
    {CivilianBuilding, -14, 0, 16, 16, 12},  {CivilianBuilding, 14, 0, 15, 15, 11},
    {CivilianBuilding, 42, 0, 14, 14, 10},   {CivilianBuilding, -14, -28, 14, 15, 10},
    {CivilianBuilding, 14, -28, 15, 14, 11}, {CivilianBuilding, 42, -28, 16, 15, 12},
};

constexpr LandmarkPiece Graveyard[] = {
    {Bunker, -14, 22, 12, 10, 7}, {Bunker, 18, 22, 10, 10, 7}, {Wreck, -28, 0, 10, 6, 4},   {Wreck, -8, 0, 10, 6, 4},
    {Wreck, 12, -2, 10, 6, 4},    {Wreck, 32, 0, 10, 6, 4},    {Wreck, -18, -20, 10, 6, 4}, {Wreck, 20, -20, 10, 6, 4},
};

constexpr LandmarkPiece Crash[] = {
    {AircraftWreck, 0, 0, 22, 12, 6},
    {AircraftWreck, 28, 16, 12, 8, 4},
    {Shelter, -24, -18, 12, 10, 8},
    {Tent, 22, -20, 10, 8, 6},
};

// The trenches are 30 long with centres 34 apart in x. That leaves 4 units between them, exactly
// what two paddings of 2 fill.
constexpr LandmarkPiece Redoubt[] = {
    {Trench, -34, 0, 30, 6, 3},   {Trench, 0, 6, 30, 6, 3},    {Trench, 34, 0, 30, 6, 3},
    {Sandbag, -17, 20, 14, 4, 2}, {Sandbag, 17, 20, 14, 4, 2}, {Bunker, -24, -22, 12, 10, 7},
    {Bunker, 24, -22, 12, 10, 7}, {Tower, 0, -26, 7, 7, 12},
};

constexpr LandmarkPiece Airfield[] = {
    {Hangar, -26, 18, 18, 14, 10}, {RuinedHangar, 4, 18, 18, 14, 9}, {ControlTower, 30, 18, 10, 10, 14},
    {Radar, -28, -10, 8, 8, 12},   {Generator, -8, -10, 6, 6, 5},    {Tent, 12, -12, 10, 8, 6},
    {Tent, 32, -12, 10, 8, 6},
};

// The order has to match LandmarkArchetype, since Template indexes by it.
constexpr EnumTable<LandmarkArchetype, std::span<const LandmarkPiece>> Templates{
    {Fob, Town, Graveyard, Crash, Redoubt, Airfield}};

// Returns views into the given text, which must outlive them. Empty parts are kept: "a__b" gives
// three parts, and empty text gives one.
std::vector<std::string_view> SplitAtUnderscores(std::string_view text) {
    std::vector<std::string_view> parts;
    for (std::size_t end; (end = text.find('_')) != std::string_view::npos; text.remove_prefix(end + 1)) {
        parts.push_back(text.substr(0, end));
    }
    parts.push_back(text);
    return parts;
}

/// Names come from outside too, where blanks around a number and a plus sign are usual.
std::optional<int> ParseInteger(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n\v\f";
    // For text of blanks alone the search finds nothing, and the minimum cuts the text to empty
    // instead of removing too much. The next line then computes 0 - (npos + 1), which wraps to 0.
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    text.remove_suffix(text.size() - (text.find_last_not_of(blanks) + 1));
    // "+5" becomes "5", but "+-5" keeps its plus so that it does not turn into -5. The size check
    // keeps text[1] in range.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') {
        text.remove_prefix(1);
    }
    return ParseNumber<int>(text);
}

/// An enumerator by its name or by its number.
template <typename Enum>
std::optional<Enum> ParseEnum(const EnumTable<Enum, std::string_view>& names, std::string_view text) {
    if (const auto named = names.Find(text)) {
        return named;
    }
    const auto number = ParseInteger(text);
    // Text that is no number becomes -1, which lies below the first enumerator, so one check
    // covers both bad text and numbers out of range. As a relief kind, "2" reads as Dune.
    const auto value = static_cast<Enum>(number.value_or(-1));
    return IsDefined(value) ? std::optional(value) : std::nullopt;
}

}  // namespace

std::span<const MapReliefKind> ReliefKinds(std::string_view biome) {
    return ReliefOf(biome).Kinds;
}

Range ReliefBudget(std::string_view biome) {
    return ReliefOf(biome).Budget;
}

const Shape& ReliefShape(MapReliefKind kind) {
    return Shapes[kind];
}

std::span<const LandmarkPiece> Template(LandmarkArchetype archetype) {
    return Templates[archetype];
}

LandmarkPiece RotateQuarter(const LandmarkPiece& piece, int quarter) {
    LandmarkPiece turned = piece;
    // The mask takes the quarter modulo 4, also for negative values: 5 gives one turn and -1 gives
    // three.
    for (int left = quarter & 3; left > 0; --left) {
        // One turn maps (x, z) to (-z, x); the exchange stores the old x in z while handing back
        // the old z. A 10 by 6 wreck at (24, 20) ends at (-20, 24) and measures 6 by 10.
        turned.OffsetX = -std::exchange(turned.OffsetZ, turned.OffsetX);
        std::swap(turned.SizeX, turned.SizeZ);
    }
    return turned;
}

std::string ReliefName(const ReliefFeature& feature, int index) {
    return FormatText("RF_{0}_{1}_{2}", {ReliefKindNames[feature.Kind], ToText(feature.Variant), ToText(index)});
}

std::string LandmarkName(const LandmarkFeature& feature, int piece) {
    return FormatText("LM{0}_{1}_{2}_{3}_{4}_{5}",
                      {ToText(feature.Cluster), ArchetypeNames[feature.Archetype], RoleNames[feature.Role],
                       ToText(piece), ToText(feature.Variant), ToText(feature.Quarter)});
}

std::optional<ReliefFeature> TryParseRelief(std::string_view name) {
    const auto parts = SplitAtUnderscores(name);
    // The index must be there as a fourth part, but its text is not read and does not reach the
    // result.
    if (parts.size() != 4 || parts[0] != "RF") {
        return std::nullopt;
    }
    const auto kind = ParseEnum(ReliefKindNames, parts[1]);
    const auto variant = ParseInteger(parts[2]);
    if (!kind || !variant) {
        return std::nullopt;
    }
    return ReliefFeature{*kind, *variant};
}

std::optional<LandmarkFeature> TryParseLandmark(std::string_view name) {
    if (!name.starts_with("LM")) {
        return std::nullopt;
    }
    // The cluster number follows "LM" without an underscore, so the prefix is cut off first.
    // "LM0_RuinedTown_CivilianBuilding_4_12_1" then yields six parts, of which parts[3], the piece
    // number 4, is left out of the result.
    const auto parts = SplitAtUnderscores(name.substr(2));
    if (parts.size() != 6) {
        return std::nullopt;
    }
    const auto cluster = ParseInteger(parts[0]);
    const auto archetype = ParseEnum(ArchetypeNames, parts[1]);
    const auto role = ParseEnum(RoleNames, parts[2]);
    const auto variant = ParseInteger(parts[4]);
    const auto quarter = ParseInteger(parts[5]);
    if (!cluster || !archetype || !role || !variant || !quarter) {
        return std::nullopt;
    }
    return LandmarkFeature{*cluster, *archetype, *role, *variant, *quarter};
}

}  // namespace Ordovan::Match::MapFeatureLayout
