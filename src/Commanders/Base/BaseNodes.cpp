#include "Commanders/Base/BaseNodes.h"

#include <algorithm>
#include <array>

#include "Base/Enums.h"
#include "Definitions/FactionDefinitions.h"

namespace Ordovan::Commanders {
namespace {

constexpr int MaxPowerPlants = 8;

int RefineriesNeeded(const AiBlackboard& board) {
    return board.IsMapBarren ? 1 : board.Habits().MostRefineries;
}

int HarvestersNeeded(const AiBlackboard& board) {
    const int least = board.Personality == AiPersonality::Economy ? 3 : 2;
    return board.IsMapBarren ? 1 : std::max(least, 2 * board.Count("Refinery"));
}

/// Builds one more while there are fewer than `count`, or saves for it.
bool Want(AiBlackboard& board, std::string_view building, int count) {
    const int most = building == "Refinery" ? std::min(count, RefineriesNeeded(board)) : count;
    return board.Count(building) < most &&
           (!BuildingDefinitions::Get(building).IsDefense || board.CountDefences() < board.Habits().MostDefences) &&
           (board.TryBuild(building) || (board.CanSave() && board.OnlyLacksCreditsFor(building)));
}

bool BuildByPersonality(AiBlackboard& board) {
    const auto want = [&](std::string_view building, int count) { return Want(board, building, count); };
    switch (board.Personality) {
        case AiPersonality::Economy:
            return want("WarFactory", 1) || want("Refinery", 2);
        case AiPersonality::Turtle:
            return want("GuardTower", 2) || want("WarFactory", 1) || want("Refinery", 2) || want("GuardTower", 4) ||
                   want("AntiTankBunker", 2) || want("CommunicationsCenter", 1) || want("ServiceDepot", 1);
        case AiPersonality::Rush:
            return want("Barracks", 2) || want("WarFactory", 1) || want("Refinery", 2);
        case AiPersonality::Balanced:
            break;
    }
    return false;
}

/// A dozen soldiers burn down a yard that nobody guards, within two minutes of the start. So these many fighters come
/// before a vehicle factory, which costs more than all of them.
constexpr std::size_t Guard = 8;

bool NeedsGuard(const AiBlackboard& board) {
    return board.Difficulty != AiDifficulty::Easy && !board.Owns("WarFactory") && board.Fighters.size() < Guard;
}

/// What is trained in turn, as far as it can be had. Twice is more often; a new kind takes the place of another.
using Roster = std::array<std::string_view, 4>;

struct Army {
    Roster Infantry;
    Roster Vehicles;
};

// Grenadiers and tanks decide battles; the others see to it that no single answer is enough.
constexpr EnumTable<AiPersonality, Army> Armies{{
    // Balanced
    {{"Grenadier", "RocketSoldier", "Grenadier", "Minigunner"}, {"MediumTank", "Artillery", "MediumTank", "HeavyTank"}},
    // Rush
    {{"Grenadier", "Minigunner", "Grenadier", "RocketSoldier"}, {"MediumTank", "Humvee", "MediumTank", "APC"}},
    // Turtle
    {{"Grenadier", "RocketSoldier", "Grenadier", "Sniper"}, {"HeavyTank", "Artillery", "MediumTank", "HeavyTank"}},
    // Economy
    {{"Grenadier", "RocketSoldier", "Flamethrower", "Grenadier"},
     {"MediumTank", "MediumTank", "HeavyTank", "Artillery"}},
}};
constexpr Roster Aircraft{"Gunship", "Bomber", "Gunship", "Fighter"};

const Army& ArmyOf(const AiBlackboard& board) {
    return Armies[board.Personality];
}

/// Easy commanders keep to what needs no other building.
bool CanHave(const AiBlackboard& board, std::string_view unit) {
    const auto& needed = UnitDefinitions::Get(unit).Prerequisites;
    return needed.empty() || (board.Difficulty != AiDifficulty::Easy &&
                              std::ranges::all_of(needed, [&](Name building) { return board.Owns(building); }));
}

std::optional<std::string_view> NextOf(const AiBlackboard& board, const Roster& roster, std::size_t turn) {
    for (std::size_t passed = 0; passed < roster.size(); ++passed) {
        const std::string_view unit = roster[(turn + passed) % roster.size()];
        if (CanHave(board, unit)) {
            return unit;
        }
    }
    return std::nullopt;
}

}  // namespace

bool RecoveryNode::Tick(AiBlackboard& board) {
    if (board.HasIncome) {
        return false;
    }
    const Faction faction = board.Orders.Actor().Faction();
    for (const std::string_view building : {"PowerPlant", "Refinery"}) {
        if (!board.Owns(building)) {
            return board.TryBuild(building) || (board.OnlyLacksCreditsFor(building) &&
                                                board.TrySellFor(FactionDefinitions::Building(faction, building).Cost));
        }
    }
    return board.Harvesters == 0 && board.FindIdleProducer("Harvester") &&
           (board.TryProduce("Harvester") || board.TrySellFor(FactionDefinitions::Unit(faction, "Harvester").Cost));
}

bool EconomyNode::Tick(AiBlackboard& board) {
    if (board.IsUnderAttack) {
        return false;
    }
    if (!board.Owns("PowerPlant")) {
        return Want(board, "PowerPlant", 1);
    }
    if (!board.Owns("Refinery")) {
        return board.TryBuild("Refinery") || (board.HasIncome && board.OnlyLacksCreditsFor("Refinery"));
    }
    if (board.Harvesters < HarvestersNeeded(board)) {
        // Saves for one, unless nothing comes in any more: then the rest is better spent on defence.
        return board.TryProduce("Harvester") ||
               (board.HasIncome && CanHave(board, "Harvester") && board.FindIdleProducer("Harvester"));
    }
    if (board.IsShortOfPower) {
        return Want(board, "PowerPlant", MaxPowerPlants);
    }
    return board.Credits > 2500 && Want(board, "Refinery", 2);
}

bool BuildNode::Tick(AiBlackboard& board) {
    const auto want = [&](std::string_view building, int count) { return Want(board, building, count); };
    const bool isEasy = board.Difficulty == AiDifficulty::Easy;
    const bool fearsArmor = board.EnemyArmor > 0 && !isEasy;
    const bool fearsAir = board.EnemyAir > 0 && !isEasy;

    if ((board.IsShortOfPower && want("PowerPlant", MaxPowerPlants)) || want("Refinery", 1) || want("Barracks", 1)) {
        return true;
    }
    if (NeedsGuard(board)) {
        // Whatever these leave goes to soldiers.
        return want("GuardTower", 2) || want("Barracks", 2);
    }
    return BuildByPersonality(board) ||
           // A small base that can hold and fight
           want("GuardTower", 2) || want("WarFactory", 1) || want("Refinery", 2) || want("Barracks", 2) ||
           want("AntiTankBunker", fearsArmor ? 3 : 1) ||
           // Everything else
           want("CommunicationsCenter", 1) || want("AATower", fearsAir ? 3 : 1) || want("ServiceDepot", 1) ||
           want("Airfield", 1) || want("GuardTower", 4) || (fearsArmor && want("AntiTankBunker", 4)) ||
           (fearsAir && want("AATower", 4)) || want("WarFactory", 2) ||
           (!isEasy && board.Credits > 2500 && want("NuclearSilo", 1));
}

bool ProduceNode::Tick(AiBlackboard& board) {
    if (static_cast<int>(board.Fighters.size()) >= board.Habits().LargestArmy) {
        return false;
    }
    const Choice infantry = ChooseInfantry(board);
    const Choice vehicle = ChooseVehicle(board);
    const Choice aircraft = ChooseAircraft(board);
    if (!board.CanSave()) {
        return Train(board, infantry) || Train(board, vehicle) || Train(board, aircraft);
    }
    // Soldiers have to wait while a factory could do better.
    const auto waits = [&](const Choice& unit) { return unit && board.FindIdleProducer(*unit); };
    return Train(board, vehicle) || Train(board, aircraft) || waits(vehicle) || waits(aircraft) ||
           Train(board, infantry);
}

bool ProduceNode::Train(AiBlackboard& board, const Choice& unit) {
    const bool isTrained = unit && board.TryProduce(*unit);
    turn_ += isTrained;
    return isTrained;
}

ProduceNode::Choice ProduceNode::ChooseInfantry(const AiBlackboard& board) const {
    const bool needsRockets = board.EnemyAir >= 3 || board.EnemyArmor > board.EnemyInfantry;
    return needsRockets && CanHave(board, "RocketSoldier") ? "RocketSoldier"
                                                           : NextOf(board, ArmyOf(board).Infantry, turn_);
}

ProduceNode::Choice ProduceNode::ChooseVehicle(const AiBlackboard& board) const {
    return board.EnemyAir >= 2 && CanHave(board, "AntiAir") ? "AntiAir" : NextOf(board, ArmyOf(board).Vehicles, turn_);
}

ProduceNode::Choice ProduceNode::ChooseAircraft(const AiBlackboard& board) const {
    return board.EnemyAir >= 2 && CanHave(board, "Fighter") ? "Fighter" : NextOf(board, Aircraft, turn_);
}

}  // namespace Ordovan::Commanders
