/*
 * Checks how a faction changes the shared unit and building tables. Vanguard hands out the base
 * rows themselves, while Syndicate has its own costs, strengths and names and keeps the base
 * values of a building that it does not tune. The rest fixes what lookups do with ids that no
 * table has, and which texts are read as a faction.
 */
#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Definitions/FactionDefinitions.h"

namespace Ordovan {

using FactionDefinitions::Building;
using FactionDefinitions::DisplayName;
using FactionDefinitions::Unit;

TEST(FactionDefinitions, VanguardPlaysTheBaseRows) {
    // Addresses are compared, not values: a copy of the row would fail here even with equal
    // fields.
    EXPECT_EQ(&Unit(Faction::Vanguard, "HeavyTank"), &UnitDefinitions::Get("HeavyTank"));
    EXPECT_EQ(&Building(Faction::Vanguard, "Wall"), &BuildingDefinitions::Get("Wall"));
}

TEST(FactionDefinitions, SyndicateUnitsAreTuned) {
    const UnitDefinition& minigunner = Unit(Faction::Syndicate, "Minigunner");
    EXPECT_EQ(minigunner.Cost, 80);
    EXPECT_EQ(minigunner.BuildTime, 4);
    EXPECT_EQ(minigunner.Hp, 42.5);
    // The comparison is exact, so a tuned number must come out as the very value of the literal,
    // not merely close to it.
    EXPECT_EQ(minigunner.Speed, 13.2);
    EXPECT_EQ(minigunner.AttackRate, 0.425);

    EXPECT_EQ(Unit(Faction::Syndicate, "Decoy").Cost, 65);
    EXPECT_EQ(Unit(Faction::Syndicate, "Gunship").Hp, 363);
    EXPECT_EQ(Unit(Faction::Syndicate, "Harvester").HarvestCapacity, 560);
    EXPECT_EQ(Unit(Faction::Syndicate, "Harvester").Speed, 12.65);
    EXPECT_EQ(Unit(Faction::Syndicate, "RocketSoldier").Splash, 2);
    EXPECT_EQ(Unit(Faction::Syndicate, "Artillery").Splash, 8);
    EXPECT_EQ(Unit(Faction::Syndicate, "Artillery").MinRange, 14);
}

TEST(FactionDefinitions, SyndicateBuildingsAreTuned) {
    EXPECT_EQ(Building(Faction::Syndicate, "Wall").Cost, 45);
    EXPECT_EQ(Building(Faction::Syndicate, "GuardTower").Cost, 385);
    EXPECT_EQ(Building(Faction::Syndicate, "GuardTower").DefenseRange, 37.4);
    EXPECT_EQ(Building(Faction::Syndicate, "PowerPlant").Cost, 210);
    EXPECT_EQ(Building(Faction::Syndicate, "PowerPlant").EnergyProduction, 80);
    // Compared by value, unlike the Vanguard rows: a Syndicate row may be an object of its own as
    // long as it equals the base.
    EXPECT_EQ(Building(Faction::Syndicate, "OilDerrick"), BuildingDefinitions::Get("OilDerrick"));
}

TEST(FactionDefinitions, EachSyndicateNameDiffersFromItsId) {
    for (const UnitDefinition& unit : UnitDefinitions::All()) {
        // The base row's display name is what must differ, in both languages.
        EXPECT_NE(DisplayName(Faction::Syndicate, unit.Id, UiLocale::Ro), unit.DisplayName) << unit.Id.Text();
        EXPECT_NE(DisplayName(Faction::Syndicate, unit.Id, UiLocale::En), unit.DisplayName) << unit.Id.Text();
    }
}

TEST(FactionDefinitions, DisplayNames) {
    EXPECT_EQ(DisplayName(Faction::Vanguard, "HeavyTank", UiLocale::Ro), "Heavy Tank");
    EXPECT_EQ(DisplayName(Faction::Syndicate, "Minigunner", UiLocale::En), "Strike Trooper");
    EXPECT_EQ(DisplayName(Faction::Syndicate, "AATower", UiLocale::Ro), "Amplasament Flak");
    // An id without a name comes back as its own text, whereas Unit throws for the same id.
    EXPECT_EQ(DisplayName(Faction::Syndicate, "Toaster", UiLocale::Ro), "Toaster");
}

TEST(FactionDefinitions, UnknownIds) {
    for (const Faction faction : {Faction::Vanguard, Faction::Syndicate}) {
        // Ids are case-sensitive, and a unit's id finds nothing among the buildings.
        EXPECT_EQ(FactionDefinitions::TryUnit(faction, "heavytank"), nullptr);
        EXPECT_EQ(FactionDefinitions::TryBuilding(faction, "HeavyTank"), nullptr);
        EXPECT_THROW(Unit(faction, "Toaster"), KeyNotFoundError);
    }
}

TEST(Faction, WireNamesAreExact) {
    EXPECT_EQ(TryParseFaction(ToWire(Faction::Syndicate)), Faction::Syndicate);
    EXPECT_EQ(TryParseFaction("vanguard"), Faction::Vanguard);
    // Nothing is trimmed or lowercased before matching, so a capital or a space at either end
    // gives no faction.
    for (const char* text : {"", "Vanguard", "SYNDICATE", " vanguard", "vanguard "}) {
        EXPECT_EQ(TryParseFaction(text), std::nullopt) << text;
    }
}

}  // namespace Ordovan
