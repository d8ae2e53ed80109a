#include "Commanders/Base/BaseNodes.h"

#include <algorithm>

#include "Definitions/FactionDefinitions.h"

namespace Ordovan::Commanders {
namespace {

constexpr int MaxPowerPlants = 3;

/// Soldiers would use up what these cost before there was ever enough.
bool IsSavedFor(std::string_view building) {
    return building == "Refinery" || building == "WarFactory";
}

int RefineriesNeeded(const AiBlackboard& board) {
    return board.IsMapBarren ? 1 : board.Habits().MostRefineries;
}

int HarvestersNeeded(const AiBlackboard& board) {
    const int spare = board.Personality == AiPersonality::Economy ? 1 : 0;
    return board.IsMapBarren ? 1 : 2 * board.Count("Refinery") + spare;
}

/// Builds one more while there are fewer than `count`, as soon as it can be paid.
bool Want(AiBlackboard& board, std::string_view building, int count) {
    const int most = building == "Refinery" ? std::min(count, RefineriesNeeded(board)) : count;
    return board.Count(building) < most && (board.TryBuild(building) || (IsSavedFor(building) && board.CanSave() &&
                                                                         board.OnlyLacksCreditsFor(building)));
}

bool BuildByPersonality(AiBlackboard& board) {
    const auto want = [&](std::string_view building, int count) { return Want(board, building, count); };
    switch (board.Personality) {
        case AiPersonality::Economy:
            return want("WarFactory", 1) || want("Refinery", 2);
        case AiPersonality::Turtle:
            return want("GuardTower", 4) || want("WarFactory", 1) || want("AntiTankBunker", 2) ||
                   want("CommunicationsCenter", 1) || want("ServiceDepot", 1) || want("NuclearSilo", 1);
        case AiPersonality::Rush:
            return want("Barracks", 2) || want("WarFactory", 1) || want("Refinery", 2);
        case AiPersonality::Balanced:
            break;
    }
    return false;
}

/// A dozen soldiers burn down a yard that nobody guards, within two minutes of the start. So some fighters come before
/// a vehicle factory, which costs more than all of them.
bool NeedsGuard(const AiBlackboard& board) {
    return !board.Owns("WarFactory") && static_cast<int>(board.Fighters.size()) < board.Habits().Guard;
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
        return board.TryBuild("PowerPlant");
    }
    if (!board.Owns("Refinery")) {
        return Want(board, "Refinery", 1);
    }
    if (board.Harvesters < HarvestersNeeded(board)) {
        return board.TryProduce("Harvester") || (board.CanSave() && board.FindIdleProducer("Harvester"));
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
           want("WarFactory", 2) || want("AntiTankBunker", fearsArmor ? 3 : 1) ||
           // Everything else
           want("CommunicationsCenter", 1) || want("AATower", fearsAir ? 3 : 1) || want("Airfield", 1) ||
           (fearsArmor && want("AntiTankBunker", 4)) || (fearsAir && want("AATower", 4)) ||
           (board.Credits > 1600 && want("ServiceDepot", 1)) || want("NuclearSilo", 1);
}

bool ProduceNode::Tick(AiBlackboard& board) {
    if (static_cast<int>(board.Fighters.size()) >= board.Habits().LargestArmy) {
        return false;
    }
    const auto train = [&](std::string_view unit) { return !unit.empty() && board.TryProduce(unit); };
    const bool isTraining = train(ChooseInfantry(board)) || train(ChooseVehicle(board)) || train(ChooseAircraft(board));
    turn_ += isTraining;
    return isTraining;
}

std::string_view ProduceNode::ChooseInfantry(const AiBlackboard& board) const {
    if (board.EnemyAir >= 3 || board.EnemyArmor > board.EnemyInfantry) {
        return "RocketSoldier";
    }
    if (NeedsGuard(board)) {
        return turn_ % 4 == 1 ? "RocketSoldier" : "Grenadier";
    }
    if (board.Personality == AiPersonality::Turtle && board.Count("GuardTower") < 2) {
        return "";
    }
    if (board.Personality == AiPersonality::Rush) {
        return turn_ % 2 == 1 ? "RocketSoldier" : "Minigunner";
    }
    return turn_ % 3 == 0 && board.Difficulty != AiDifficulty::Easy ? "Flamethrower" : "Minigunner";
}

std::string_view ProduceNode::ChooseVehicle(const AiBlackboard& board) const {
    const bool isEasy = board.Difficulty == AiDifficulty::Easy;
    const bool hasCommunications = board.Owns("CommunicationsCenter");
    const bool hasDepot = board.Owns("ServiceDepot");
    if (board.EnemyAir >= 2 && hasCommunications) {
        return "AntiAir";
    }
    if (board.Personality == AiPersonality::Rush) {
        return "Humvee";
    }
    if (board.Personality == AiPersonality::Economy && board.Harvesters <= 2) {
        return "";
    }
    if (board.Personality == AiPersonality::Turtle && hasDepot) {
        return "HeavyTank";
    }
    switch (turn_ % 6) {
        case 0:
            return isEasy ? "MediumTank" : hasCommunications ? "Artillery" : "Humvee";
        case 3:
            return "MediumTank";
        case 4:
            return !isEasy && hasDepot && board.Credits > 1800 ? "HeavyTank" : "Humvee";
        default:
            return "Humvee";
    }
}

std::string_view ProduceNode::ChooseAircraft(const AiBlackboard& board) const {
    if (board.EnemyAir >= 2) {
        return "Fighter";
    }
    const bool canBomb = board.Difficulty != AiDifficulty::Easy && board.Credits > 2500 && board.Owns("ServiceDepot");
    return canBomb && turn_ % 4 == 0 ? "Bomber" : "Gunship";
}

}  // namespace Ordovan::Commanders
