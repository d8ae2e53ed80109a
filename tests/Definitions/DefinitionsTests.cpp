/*
 * Checks the built-in tables of units, buildings, damage, biomes and sounds, and the validation
 * that guards them. Most refusals are tested by taking a sound row from a table, spoiling one
 * thing in a copy and comparing the exact message. Lookups are tested with ids in the wrong case
 * as well, since ids must match exactly. Other tests follow names from one table into another, so
 * that a renamed row does not leave a dead reference.
 */
#include <algorithm>
#include <functional>
#include <gtest/gtest.h>
#include <limits>

#include "Base/Errors.h"
#include "Definitions/AudioDefinitions.h"
#include "Definitions/BiomeDefinitions.h"
#include "Definitions/BuildingDefinitions.h"
#include "Definitions/DamageDefinitions.h"
#include "Definitions/DefinitionTable.h"
#include "Definitions/GameDefinition.h"
#include "Definitions/UnitDefinitions.h"

namespace Ordovan {

namespace {

// One way to spoil a sound row, with the full message expected for it.
template <typename Row>
struct BadRow {
    std::function<void(Row&)> Spoil;
    const char* Message;
};

template <typename Row>
void ExpectRefused(const Row& good, const std::vector<BadRow<Row>>& cases) {
    // The untouched row must pass first; otherwise a refusal below would not prove that the change
    // caused it.
    EXPECT_NO_THROW(Validate(good));
    for (const auto& [spoil, message] : cases) {
        // A fresh copy for each case keeps one spoiled field from hiding the next.
        Row row = good;
        spoil(row);
        try {
            Validate(row);
            // Reached only if validation let the row through. The failure names the expected
            // message, as all cases share this line.
            ADD_FAILURE() << "accepted, instead of: " << message;
        } catch (const ArgumentError& error) {
            EXPECT_STREQ(error.what(), message);
        }
    }
}

}  // namespace

TEST(UnitDefinitions, AreFoundByTheirExactId) {
    EXPECT_FALSE(UnitDefinitions::All().empty());
    for (const UnitDefinition& unit : UnitDefinitions::All()) {
        // Compares addresses, so the lookup must hand out the row in the table and not a copy. It
        // also shows that no id is hidden by an earlier equal one.
        EXPECT_EQ(UnitDefinitions::TryGet(unit.Id), &unit);
    }
    // The unit exists as APC, so only the case of the letters is wrong.
    EXPECT_EQ(UnitDefinitions::TryGet("apc"), nullptr);
    EXPECT_EQ(UnitDefinitions::TryGet(""), nullptr);
    EXPECT_THROW(UnitDefinitions::Get("apc"), KeyNotFoundError);
}

TEST(UnitDefinitions, RefuseWrongRows) {
    using Row = UnitDefinition;
    // Some cases break two rules and so fix the order of the checks: 65 hyphens are too long and
    // also invalid characters, but the length is reported. Flags such as isTransport are set
    // alone, because the sound row lacks the values they require.
    ExpectRefused<Row>(
        UnitDefinitions::Get("Artillery"),
        {{[](Row& row) { row.Id = "2Fast"; }, "id must begin with an ASCII letter"},
         {[](Row& row) { row.Id = "a-b"; }, "id contains invalid character: '-'"},
         {[](Row& row) { row.Id = std::string(65, '-'); }, "id length must be 1..64"},
         {[](Row& row) { row.DisplayName = std::string(129, 'x'); }, "displayName length must be 1..128"},
         {[](Row& row) { row.DisplayName = "a\tb"; }, "displayName cannot contain control characters"},
         {[](Row& row) { row.Speed = 0; }, "speed out of range [0, 1000000000]"},
         {[](Row& row) { row.Damage = -1; }, "damage out of range [0, 1000000000]"},
         {[](Row& row) { row.Hp = std::numeric_limits<double>::infinity(); }, "hp must be a finite number"},
         {[](Row& row) { row.ProducedAt = "Sofa"; }, "Unknown producer: Sofa"},
         {[](Row& row) { row.Ability = "Fly"; }, "Unknown ability: Fly"},
         {[](Row& row) { row.MinRange = row.Range + 1; }, "minRange cannot exceed range"},
         {[](Row& row) { row.IsHarvester = true; }, "isHarvester requires harvestCapacity and harvestRate"},
         {[](Row& row) { row.TargetsOnly = ArmorType::Air; }, "targetsOnly must be Infantry or null"},
         {[](Row& row) { row.IsTransport = true; }, "isTransport requires capacity"},
         {[](Row& row) {
              // The building exists, so what is refused is the repetition and not the name.
              row.Prerequisites = {"Wall", "Wall"};
          },
          "Duplicate prerequisite: Wall"},
         {[](Row& row) { row.Prerequisites = {"Medic"}; }, "Unknown building prerequisite: Medic"}});
}

TEST(BuildingDefinitions, RefuseWrongRows) {
    using Row = BuildingDefinition;
    // The wall has neither weapon nor mine values, so switching on either flag alone must be
    // refused.
    ExpectRefused<Row>(BuildingDefinitions::Get("Wall"),
                       {{[](Row& row) { row.FootprintX = 0; }, "footprintX out of range [1, 4096]"},
                        {[](Row& row) { row.DefenseWeapon = WeaponType::Rockets; },
                         "Building defenseWeapon must be Bullets, Cannon, AARockets or null"},
                        {[](Row& row) { row.IsDefense = true; },
                         "isDefense requires defenseRange, defenseDamage, defenseRate, defenseWeapon"},
                        {[](Row& row) { row.IsMine = true; }, "isMine requires mineDamage and mineRadius"}});
}

TEST(BuildingDefinitions, RefuseATechTreeThatNobodyCanClimb) {
    // Adds one prerequisite to a copy of the whole table and gives the message, or an empty string
    // if the tree can still be climbed. The id must exist, since the result of the search is used
    // unchecked.
    const auto refusalWith = [](Name id, Name needed) -> std::string {
        std::vector<BuildingDefinition> buildings = BuildingDefinitions::All();
        std::ranges::find(buildings, id, &BuildingDefinition::Id)->Prerequisites.push_back(needed);
        try {
            ValidateTechTree(buildings);
            return "";
        } catch (const ArgumentError& error) {
            return error.what();
        }
    };
    // A long way to a building is no fault as long as nothing on that way needs the building
    // itself.
    EXPECT_EQ(refusalWith("Wall", "NuclearSilo"), "");
    // The shortest circle: a building that waits for itself.
    EXPECT_EQ(refusalWith("Wall", "Wall"), "Nobody can ever build Wall");
    // Asks only that the tree is refused, and leaves open which building the message names.
    EXPECT_NE(refusalWith("PowerPlant", "Airfield"), "");
    // Medic is refused as a building that does not exist, before the question of who can build
    // what.
    EXPECT_EQ(refusalWith("Wall", "Medic"), "Unknown building prerequisite: Medic");
}

TEST(DefinitionTable, NamesTheWrongRow) {
    UnitDefinition slow = UnitDefinitions::Get("MCV");
    slow.Speed = 0;
    try {
        // The first row is sound and the second is not, so the message must carry the id of the
        // second to be of use.
        const DefinitionTable<UnitDefinition> table("", {UnitDefinitions::Get("APC"), slow});
        FAIL();
    } catch (const ArgumentError& error) {
        EXPECT_STREQ(error.what(), "MCV: speed out of range [0, 1000000000]");
    }
    const UnitDefinition& twice = UnitDefinitions::Get("APC");
    // Both rows are valid by themselves; the repeated id is a fault of the table and has an error
    // type of its own.
    EXPECT_THROW(DefinitionTable<UnitDefinition>("", {twice, twice}), InvalidOperationError);
}

TEST(Definitions, MenusHaveTheOrderOfTheUnits) {
    using Menu = std::vector<Name>;
    EXPECT_EQ(UnitDefinitions::ProducedAt("Refinery"), Menu{"Harvester"});
    // The order is part of the expectation, not just the set of units.
    const Menu vehicles{"Humvee",  "MediumTank",    "HeavyTank", "Harvester",   "Artillery",
                        "AntiAir", "RepairVehicle", "APC",       "SupplyTruck", "MCV"};
    Menu menu = UnitDefinitions::ProducedAt("WarFactory");
    // New ones may stand anywhere.
    std::erase_if(menu, [&](Name unit) { return !std::ranges::count(vehicles, unit); });
    // With unknown units taken out, the known ones must all be there, once each and in this order.
    EXPECT_EQ(menu, vehicles);
    EXPECT_TRUE(UnitDefinitions::ProducedAt("PowerPlant").empty());
}

TEST(Definitions, UnitsNamedElsewhereExist) {
    for (const BuildingDefinition& building : BuildingDefinitions::All()) {
        // An empty name means that the building spawns nothing, so only the others are looked up.
        EXPECT_TRUE(building.SpawnsUnit.Empty() || UnitDefinitions::TryGet(building.SpawnsUnit));
    }
    EXPECT_TRUE(UnitDefinitions::TryGet(GameDefinition::Default.AirdropUnit));
}

TEST(DamageDefinitions, ScaleByWeaponAndArmor) {
    using namespace DamageDefinitions;
    // The multiplier is 1.6, so 100 becomes 160.
    EXPECT_EQ(CalculateDamage(100, WeaponType::Bomb, ArmorType::Building), 160);
    // A multiplier of 0 is a valid entry: the cannon does nothing to aircraft.
    EXPECT_EQ(GetMultiplier(WeaponType::Cannon, ArmorType::Air), 0);
    EXPECT_EQ(GetMultiplier(WeaponType::Bullets, ArmorType::LightVehicle), 0.5);
    EXPECT_THROW(CalculateDamage(-1, WeaponType::None, ArmorType::Air), ArgumentRangeError);
    // NaN is not below zero by any comparison, so it needs a refusal of its own.
    EXPECT_THROW(CalculateDamage(std::numeric_limits<double>::quiet_NaN(), WeaponType::Bomb, ArmorType::Air),
                 ArgumentRangeError);
}

TEST(BiomeDefinitions, Lookup) {
    // The order of the biomes is fixed at least at its front.
    EXPECT_EQ(BiomeDefinitions::All().front().Id, "temperate");
    EXPECT_EQ(BiomeDefinitions::Get("wasteland").WaterColor, Rgb24(0x1E7832));
    // A known biome may lack a water colour, which is different from an unknown biome: that one
    // throws, as the last line shows.
    EXPECT_EQ(BiomeDefinitions::Get("desert").WaterColor, std::nullopt);
    EXPECT_EQ(BiomeDefinitions::TryGet("Desert"), nullptr);
    EXPECT_THROW(BiomeDefinitions::Get("moon"), KeyNotFoundError);
}

TEST(AudioDefinitions, Lookup) {
    EXPECT_TRUE(AudioDefinitions::Contains("GameStart"));
    // Sound ids depend on case too, so a misspelt one is simply not found.
    EXPECT_FALSE(AudioDefinitions::Contains("gamestart"));
    EXPECT_FALSE(AudioDefinitions::Contains(""));
    EXPECT_EQ(AudioDefinitions::TryGet("Music.Combat.5")->Style, "Combat");
}

}  // namespace Ordovan
