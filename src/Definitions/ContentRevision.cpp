/*
 * Boils the tables that matter to a match down to one hash. HashTables feeds them in a fixed order
 * to a ByteWriter; Add writes each value by its type and takes records apart through the FieldsOf
 * overloads until only numbers and text are left. The result is computed once and kept, and
 * GameVersion joins it to RulesVersion. Order counts throughout: the same values written in
 * another order give another hash.
 */
#include "Definitions/ContentRevision.h"

#include <concepts>
#include <ranges>
#include <tuple>
#include <type_traits>

#include "Base/Bytes.h"
#include "Base/Enums.h"
#include "Base/Sha256.h"
#include "Definitions/AbilityDefinitions.h"
#include "Definitions/BiomeDefinitions.h"
#include "Definitions/DamageDefinitions.h"
#include "Definitions/FactionDefinitions.h"
#include "Definitions/GameDefinition.h"
#include "Definitions/ModeDefinitions.h"
#include "Definitions/ResourceDefinitions.h"

namespace Ordovan {

namespace {

// Takes a record apart into its fields, in their order. A new field stops the build here: name it in its place.
#define ORDOVAN_FIELDS_OF(Record, ...)      \
    auto FieldsOf(const Record& record) {   \
        const auto& [__VA_ARGS__] = record; \
        return std::tie(__VA_ARGS__);       \
    }

// The names are bound to the fields by position, and the tuple holds references into the record,
// so it must not outlive it. These overloads have to stay above Add, which finds them by ordinary
// lookup where it is defined.
ORDOVAN_FIELDS_OF(UnitDefinition, id, displayName, category, producedAt, alsoProducedAt, speed, hp, damage, attackRate,
                  range, cost, buildTime, weaponType, armorType, modelScale, footprint, isHarvester, harvestCapacity,
                  harvestRate, minRange, splash, isAir, canHitAir, targetsOnly, heals, repairs, isTransport, capacity,
                  crushes, canGarrison, isEngineer, isSupplyTruck, isDecoy, isMcv, maxPerOwner, wearsMask,
                  huntsAircraft, hovers, turnRate, turretRate, ability, specialAbility, prerequisites)
ORDOVAN_FIELDS_OF(BuildingDefinition, id, displayName, footprintX, footprintZ, hp, cost, buildTime, energyProduction,
                  energyConsumption, providesStorage, playerCanBuild, prerequisites, spawnsUnit, isDefense,
                  defenseRange, defenseDamage, defenseRate, defenseWeapon, defenseCanHitAir, defenseTargetsOnlyAir,
                  isMine, mineDamage, mineRadius, isWall, repairsUnits, neutralIncome, captureBonus)
ORDOVAN_FIELDS_OF(AbilityDefinition, id, hint, word, cost, speedMultiplier, duration, cooldown)
ORDOVAN_FIELDS_OF(BiomeDefinition, id, groundColor, cliffColor, waterColor, hasRiver)
ORDOVAN_FIELDS_OF(AIHandicap, difficulty, bonusIncome, buildTimeMultiplier)
ORDOVAN_FIELDS_OF(GameDefinition, mapWidth, mapHeight, gridSize, movementTickRate, startingCredits, startingMaxStorage,
                  ionCooldown, ionDamage, ionRadius, ionDelay, nukeCooldown, nukeDamage, nukeRadius, nukeDelay,
                  airdropCooldown, airdropCount, airdropUnit, airdropDelay, airdropRadius, healRadius, healRate,
                  repairRadius, repairRate, repairVehicleFraction, buildingRepairDuration, airCruiseHeight,
                  airRockClearance, loadRadius, handicaps)
ORDOVAN_FIELDS_OF(ResourceDefinition, fieldCells, perCell, regenRate, spreadChance, spreadMinAmount, harvestCapacity,
                  harvestRate, depositRate)
ORDOVAN_FIELDS_OF(SandboxOptionsDefinition, freeCredits, unlockTech, revealFog, instant)
ORDOVAN_FIELDS_OF(SandboxDefinition, unitLimit, buildingLimit, options)
ORDOVAN_FIELDS_OF(BlitzDefinition, duration, startingCredits, startingMaxStorage, incomeMultiplier, productionSpeed,
                  constructionSpeed)

#undef ORDOVAN_FIELDS_OF

/// What players only see: ids are no std::string.
template <typename Value>
constexpr bool IsDisplay = std::is_same_v<Value, std::string> || std::is_same_v<Value, Rgb24>;

/// Numbers, ids, records, and lists of any of them.
template <typename Value>
void Add(ByteWriter& writer, const Value& value) {
    // Has to be the first branch: a std::string also converts to string_view and would be hashed
    // below, and Rgb24 has no FieldsOf. Changing a DisplayName or GroundColor therefore leaves the
    // hash as it is.
    if constexpr (IsDisplay<Value>) {
        return;
    } else if constexpr (std::is_arithmetic_v<Value> || std::is_enum_v<Value>) {
        // Numbers, bools and enums share one form, so turning an int field of 4 into a double of 4
        // does not change the hash. Enums count by their number, so reordering enumerators can
        // change it.
        writer.Write(static_cast<double>(value));
    } else if constexpr (std::convertible_to<Value, std::string_view>) {
        const std::string_view text = value;
        // The length goes first to keep neighbours apart: without it "ab" then "c" would give the
        // same bytes as "a" then "bc". This branch must precede the one for ranges, since text is
        // a range of characters too.
        Add(writer, text.size());
        writer.WriteText(text);
    } else if constexpr (std::ranges::range<Value>) {
        // The count separates a list from what follows it, and an empty list still leaves its 0.
        Add(writer, std::ranges::size(value));
        for (const auto& item : value) {
            Add(writer, item);
        }
    } else if constexpr (requires { value.has_value(); }) {
        // Whether there is a value counts even where the value itself is skipped: a biome that
        // gains water changes the hash, but another WaterColor does not.
        Add(writer, value.has_value());
        if (value) {
            Add(writer, *value);
        }
    } else {
        // The fold over the comma runs from left to right, so fields are written in the order of
        // the struct.
        std::apply([&](const auto&... fields) { (Add(writer, fields), ...); }, FieldsOf(value));
    }
}

// Asks for the row as each faction gets it, not the common row, so a change that touches a single
// faction also changes the hash.
void AddFactions(ByteWriter& writer) {
    for (const Faction faction : AllOf<Faction>()) {
        for (const UnitDefinition& unit : UnitDefinitions::All()) {
            Add(writer, FactionDefinitions::Unit(faction, unit.Id));
        }
        for (const BuildingDefinition& building : BuildingDefinitions::All()) {
            Add(writer, FactionDefinitions::Building(faction, building.Id));
            // What is produced at a building is no field of its row, so it is added separately.
            Add(writer, UnitDefinitions::ProducedAt(building.Id));
        }
    }
}

void AddDamage(ByteWriter& writer) {
    for (const WeaponType weapon : AllOf<WeaponType>()) {
        for (const ArmorType armor : AllOf<ArmorType>()) {
            Add(writer, DamageDefinitions::GetMultiplier(weapon, armor));
        }
    }
}

std::string HashTables() {
    ByteWriter writer;
    AddFactions(writer);
    AddDamage(writer);
    Add(writer, AbilityDefinitions::All());
    Add(writer, BiomeDefinitions::All());
    // A lone constant outside the biome rows, so it has to be added by hand.
    Add(writer, BiomeDefinitions::BaseApronSize);
    Add(writer, GameDefinition::Default);
    Add(writer, ResourceDefinitions::Default);
    Add(writer, ModeDefinitions::Sandbox);
    Add(writer, ModeDefinitions::Blitz);
    return Sha256(writer.Bytes());
}

}  // namespace

// If reading a table throws, nothing is kept and the next call tries again.
const std::string& ContentRevision() {
    static const auto& revision = *new std::string(HashTables());
    return revision;
}

std::string GameVersion() {
    return std::string(RulesVersion) + '-' + ContentRevision();
}

}  // namespace Ordovan
