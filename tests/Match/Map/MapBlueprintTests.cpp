/*
 * Builds map descriptions from loose parts and checks the hash, the derived numbers and the exact
 * complaint for each kind of bad input. Most tests start from one small valid map and change a
 * single thing, so a complaint can only come from that change. Checking happens in two layers:
 * records such as base sites and obstacles refuse bad values in their own constructors, while the
 * map refuses parts that do not fit together. Complaints are compared as whole strings, so
 * parameter names and wording are part of what is fixed here.
 */
#include <functional>
#include <gtest/gtest.h>
#include <limits>

#include "Base/Errors.h"
#include "Match/Map/MapBlueprint.h"

namespace Ordovan::Match {
namespace {

// Smallest valid start for the tests below: 768 / 8 gives a grid of 96 by 96 cells. The fixed
// hashes are computed from these parts, so an edit here can break them without any change to the
// map code.
MapBlueprintParts EmptyDesert() {
    MapBlueprintParts parts;
    parts.MapName = "Test";
    parts.Biome = "desert";
    parts.ContentRevision = "3";
    parts.RulesRevision = "1.1.0";
    parts.MapWidth = 768;
    parts.MapHeight = 768;
    parts.GridSize = 8;
    parts.AirCruiseHeight = 32;
    parts.Provenance = {"xorshift32-v1", "map-layout-v4", "", 1};
    return parts;
}

// Numbers after the name are centre, size, height and padding. It is part of the second fixed
// hash, and it also fills the list that is one obstacle too long.
const ObstacleGeometry Dune(ObstacleKind::Rock, "RF_Dune_305_3", 300, 300, 30, 48, 10, 2, true);

/// The error that building these parts gives, as "parameter: message"; empty when they make a map.
std::string Complaint(const std::function<void()>& build) {
    // Only argument errors become text; any other exception escapes and fails the test.
    try {
        build();
    } catch (const ArgumentError& error) {
        return error.Parameter() + ": " + error.what();
    }
    return {};
}

// Lets a test pass parts directly; the map is built only for its checks and dropped at once.
std::string Complaint(const MapBlueprintParts& parts) {
    return Complaint([&] { MapBlueprint map(parts); });
}

// Other programs compute the same hashes: these values must never change.
TEST(MapBlueprint, HashesItsCanonicalBytes) {
    MapBlueprintParts parts = EmptyDesert();
    EXPECT_EQ(MapBlueprint(parts).BlueprintHash(), "aa3650c3c9b0624304f07a2cf9eb2b8695c5aa69a46c45240dff8dcd80d26cf1");

    // One entry in each list, so that the bytes of sites, obstacles and resource cells all enter
    // the hash.
    parts.BaseSites = {{1, {100, 0, 200}, 36}};
    parts.Obstacles = {Dune};
    parts.ResourceFields = {{10, 12, 300, 300}};
    EXPECT_EQ(MapBlueprint(parts).BlueprintHash(), "5ccf8247265c4bc95f1698e83595219f231abf529e9d822fa8fee3730f51d011");

    // In UTF-8 this letter takes two bytes, so 128 letters make 256 bytes. The name must be
    // accepted at that length, and a length counted in letters would differ from one counted in
    // bytes.
    std::string longName;
    for (int i = 0; i < 128; ++i) {
        longName += "é";
    }
    parts = EmptyDesert();
    parts.Obstacles = {{ObstacleKind::Custom, longName, 1, 2, 3, 4, 0, 0, false}};
    EXPECT_EQ(MapBlueprint(parts).BlueprintHash(), "e2b6d5c37ff24777743d1c9711b7deb096843752fe02fd97a6d50c4eb25f77ea");
}

TEST(MapBlueprint, AircraftFlyAboveAllThatStands) {
    const auto flightHeight = [](double cruiseHeight, double rock) {
        MapBlueprintParts parts = EmptyDesert();
        parts.AirCruiseHeight = cruiseHeight;
        parts.Obstacles = {{ObstacleKind::Rock, "", 300, 300, 30, 48, rock, 0, true}};
        return MapBlueprint(parts).FlightHeight();
    };
    // Aircraft keep 12 above the tallest rock: 25 + 12 = 37 beats a cruise height of 30, while 10
    // + 12 = 22 does not. A cruise height of 0 falls back to 32.
    EXPECT_EQ(flightHeight(30, 25), 37);
    EXPECT_EQ(flightHeight(30, 10), 30);
    EXPECT_EQ(flightHeight(0, 10), 32);
}

TEST(MapBlueprint, AcceptsOnlyTheHashOfItsOwnBytes) {
    const std::string hash = MapBlueprint(EmptyDesert()).BlueprintHash();
    EXPECT_EQ(MapBlueprint(EmptyDesert(), hash).BlueprintHash(), hash);
    // The comparison is exact: a trailing space is refused, and so is a capital letter, since this
    // hash begins with a small "a" and the last entry changes only its case.
    for (const std::string& other : {std::string(), hash + " ", "A" + hash.substr(1)}) {
        EXPECT_THROW(MapBlueprint(EmptyDesert(), other), ArgumentError) << other;
    }
}

TEST(MapBlueprint, RoundsTheGridDown) {
    MapBlueprintParts parts = EmptyDesert();
    parts.GridSize = 7;
    // 768 / 7 is about 109.7; the strip left over at the edge gets no cell.
    EXPECT_EQ(MapBlueprint(parts).GridWidth(), 109);
}

TEST(MapBlueprint, RefusesWhatIsNoMap) {
    using Change = void (*)(MapBlueprintParts&);
    struct Case {
        Change Spoil;
        const char* Complaint;
    };
    // The complaint about infinity has no parameter name, so its text starts with the colon. A
    // grid size of 0.5 fails by itself, whereas 1 is accepted as a size and fails only because
    // 3000 / 1 gives too many cells.
    const Case cases[] = {
        {[](auto& map) { map.MapName = "a\tb"; }, "mapName: Map name required, bounded without control chars."},
        {[](auto& map) { map.Biome = "Desert"; },
         "biome: Biome must be one of: temperate, desert, arctic, river, wasteland."},
        {[](auto& map) { map.MapWidth = std::numeric_limits<double>::infinity(); }, ": Map parameters must be finite."},
        {[](auto& map) { map.GridSize = 0.5; }, "gridSize: Grid size out of bounds."},
        {[](auto& map) { map.MapWidth = map.MapHeight = 3000, map.GridSize = 1; },
         "gridSize: Grid dimension out of bounds."},
        {[](auto& map) { map.Provenance = {}; }, "provenance: Provenance cannot be default/uninitialized."},
        {[](auto& map) {
             // One unit past the 768 unit width.
             map.BaseSites = {{1, {769, 0, 0}, 36}};
         },
         "baseSites: Base site outside map bounds."},
        {[](auto& map) {
             map.BaseSites = {{7, {768, 0, 0}, 36}, {7, {1, 0, 1}, 36}};
         },
         "baseSites: Duplicate base site teamId: 7."},
        {[](auto& map) { map.Obstacles.resize(1); }, "obstacles: Obstacle is uninitialized default."},
        {[](auto& map) { map.Obstacles.assign(2049, Dune); },
         "obstacles: Collection exceeds maximum capacity of 2048."},
        {[](auto& map) {
             // Cells count from 0, so 95 is the last row and 96 is already outside.
             map.ResourceFields = {{95, 96, 1, 1}};
         },
         "resourceFields: Resource cell outside grid dimensions."},
        {[](auto& map) {
             // Different amounts do not make them different: the coordinates alone decide.
             map.ResourceFields = {{95, 95, 1, 1}, {95, 95, 2, 2}};
         },
         "resourceFields: Duplicate resource cell coordinates: (95, 95)."},
    };
    for (const Case& spoiled : cases) {
        // Fresh parts for each case, so one spoiled value cannot leak into the next.
        MapBlueprintParts parts = EmptyDesert();
        spoiled.Spoil(parts);
        EXPECT_EQ(Complaint(parts), spoiled.Complaint);
    }
}

TEST(MapBlueprint, ItsRecordsRefuseBadValues) {
    // Being constexpr, it can be read inside the lambdas below without a capture, also where they
    // only build a record and drop it.
    constexpr double nan = std::numeric_limits<double>::quiet_NaN();
    // No map is involved: each constructor must throw by itself. Several values sit just past a
    // limit, such as team 65, cell 2048 and centre -1000001. The byte FF never occurs in valid
    // UTF-8, and an amount of 2 does not fit beside the 1 that follows it.
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[] {
             BaseSite(65, {1, 0, 1}, 36);
         },
         "teamId: TeamId out of range."},
        {[] {
             BaseSite(1, {nan, 0, 1}, 36);
         },
         "position: Position must be finite."},
        {[] {
             BaseSite(1, {1, -1, 1}, 36);
         },
         "position: Position coordinates out of bounds."},
        {[] {
             BaseSite(1, {1, 0, 1}, nan);
         },
         "apronSize: ApronSize out of range."},
        {[] { ObstacleGeometry(ObstacleKind{5}, "", 1, 1, 1, 1, 0, 0, true); }, "kind: Invalid obstacle kind."},
        {[] { ObstacleGeometry(ObstacleKind::Rock, "\xFF", 1, 1, 1, 1, 0, 0, true); },
         "name: Name exceeds length cap or contains control characters."},
        {[] { ObstacleGeometry(ObstacleKind::Rock, "", 1, 1, 0, 1, 0, 0, true); },
         "sizeX: Size must be positive within world dimensions."},
        {[] { ObstacleGeometry(ObstacleKind::Rock, "", -1000001, 1, 1, 1, 0, 0, true); },
         "centerX: Obstacle center outside valid range."},
        {[] { ResourceFieldCell(0, 2048, 1, 1); }, "cellX: Resource cell coordinates out of bounds."},
        {[] { ResourceFieldCell(0, 0, 2, 1); }, "amount: Invalid resource amounts."},
        {[] { BlueprintProvenance("", "r", "", 1); },
         "algorithm: Algorithm must be non-empty bounded string without control characters."},
        {[] { BlueprintProvenance("a", "r", "", -1); },
         "seedOrCursor: SeedOrCursor must be between 0 and MaxExactInteger."},
    };
    for (const auto& [build, complaint] : cases) {
        EXPECT_EQ(Complaint(build), complaint);
    }
}

}  // namespace
}  // namespace Ordovan::Match
