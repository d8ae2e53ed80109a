/*
 * Turns the id of a building or unit into the few letters that stand for it. Building and Unit
 * each hand their own fixed table to one shared search, so an id is known only to its own
 * function: Unit("Mine") gives a question mark. The views returned point at literals, so a caller
 * may keep them for as long as the program runs.
 */
#include "UI/Look/Pictures/HudIconFallback.h"

#include <algorithm>
#include <span>
#include <utility>

namespace Ordovan::UI {

namespace {

using Row = std::pair<std::string_view, std::string_view>;

constexpr Row Buildings[] = {{"Mine", "MINE"},         {"Wall", "WALL"},
                             {"AATower", "AA"},        {"Airfield", "AIR"},
                             {"Barracks", "BAR"},      {"Refinery", "REF"},
                             {"GuardTower", "GT"},     {"PowerPlant", "PP"},
                             {"WarFactory", "VF"},     {"NuclearSilo", "NUKE"},
                             {"ServiceDepot", "SD"},   {"VadezeziSilo", "SILO"},
                             {"AntiTankBunker", "AT"}, {"CommunicationsCenter", "COM"}};
// Letters needn't follow from the id, as Humvee gives BUGGY, and they may repeat: AA stands for
// AntiAir here and for AATower above.
constexpr Row Units[] = {{"APC", "APC"},
                         {"MCV", "MCV"},
                         {"Decoy", "DECOY"},
                         {"Medic", "MED"},
                         {"Humvee", "BUGGY"},
                         {"Sniper", "SNP"},
                         {"Bomber", "BOMB"},
                         {"Fighter", "JET"},
                         {"Gunship", "HELI"},
                         {"AntiAir", "AA"},
                         {"Engineer", "ENG"},
                         {"Grenadier", "GREN"},
                         {"AttackDog", "DOG"},
                         {"Harvester", "HARV"},
                         {"Artillery", "ART"},
                         {"HeavyTank", "HT"},
                         {"MediumTank", "MT"},
                         {"Minigunner", "MG"},
                         {"SupplyTruck", "SUPPLY"},
                         {"Flamethrower", "FLAME"},
                         {"RepairVehicle", "REPAIR"},
                         {"RocketSoldier", "ROCKET"}};

// Compares the whole id, with case, so "apc" ends at the question mark. Were an id in two rows,
// the first would win.
std::string_view Find(std::span<const Row> rows, std::string_view id) {
    const auto found = std::ranges::find(rows, id, &Row::first);
    return found == rows.end() ? "?" : found->second;
}

}  // namespace

std::string_view HudIconFallback::Building(std::string_view id) {
    return Find(Buildings, id);
}

std::string_view HudIconFallback::Unit(std::string_view id) {
    return Find(Units, id);
}

}  // namespace Ordovan::UI
