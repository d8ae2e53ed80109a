/*
 * Chooses what the computer player builds and trains from the counts, threats and credits on the
 * blackboard. Each choice is a chain of wishes in order of priority, and the first one that
 * succeeds ends the tick. EconomyNode sees to power, income and harvesters, BuildNode works
 * through a list of buildings with the personality's wishes near its top, and ProduceNode offers
 * one unit each to barracks, war factory and airfield until one takes it.
 */
#include "Core/AI/BaseNodes.h"

#include <algorithm>

namespace Ordovan::Core {
namespace {

constexpr int MaxPowerPlants = 3;

/// Builds one more while there are fewer than `count`.
bool Want(AiBlackboard& board, std::string_view building, int count) {
    // The count comes first, so a wish already met gives no order and lets the chain go on. That
    // is why a building may stand in a chain twice, such as two guard towers early and four later.
    return board.Count(building) < count && board.TryBuild(building);
}

bool BuildByPersonality(AiBlackboard& board) {
    const auto want = [&](std::string_view building, int count) { return Want(board, building, count); };
    switch (board.Personality) {
        case AiPersonality::Economy:
            return want("WarFactory", 1) || want("Refinery", 2);
        case AiPersonality::Turtle:
            return want("GuardTower", 4) || want("WarFactory", 1) || want("AntiTankBunker", 2) ||
                   want("CommunicationsCenter", 1) || want("ServiceDepot", 1) ||
                   (board.Owns("Airfield") && board.Credits > 1800 && want("NuclearSilo", 1));
        case AiPersonality::Rush:
            return want("Barracks", 2) || want("WarFactory", 1) || want("Refinery", 2);
        case AiPersonality::Balanced:
            break;
    }
    // Balanced has no wishes of its own. False sends BuildNode on to the list that all
    // personalities share.
    return false;
}

}  // namespace

bool EconomyNode::Tick(AiBlackboard& board) {
    if (board.IsUnderAttack) {
        return false;
    }
    // Returns even when the order fails, so nothing further down is tried before there is a power
    // plant. The refinery below works the same way.
    if (!board.Owns("PowerPlant")) {
        return board.TryBuild("PowerPlant");
    }
    if (!board.Owns("Refinery")) {
        return board.TryBuild("Refinery");
    }
    const int leastHarvesters = board.Personality == AiPersonality::Economy ? 3 : 2;
    // With one refinery, Economy wants max(3, 2) = 3 harvesters and the others 2; with two
    // refineries, everybody wants 4. While saving, the node returns true without having ordered
    // anything.
    if (board.Harvesters < std::max(leastHarvesters, 2 * board.Count("Refinery"))) {
        // Saves for one, unless nothing comes in any more: then the rest is better spent on defence.
        return board.TryProduce("Harvester") || (board.HasIncome && board.FindIdleProducer("Harvester"));
    }
    // Power goes before growth: during a shortage the second refinery isn't considered, even when
    // there are already three power plants.
    if (board.IsShortOfPower) {
        return Want(board, "PowerPlant", MaxPowerPlants);
    }
    return board.Credits > 2500 && Want(board, "Refinery", 2);
}

bool BuildNode::Tick(AiBlackboard& board) {
    const auto want = [&](std::string_view building, int count) { return Want(board, building, count); };
    const bool isEasy = board.Difficulty == AiDifficulty::Easy;
    // On Easy the enemy's tanks and aircraft don't change the list, so the shared part stops at
    // one bunker and one anti-air tower.
    const bool fearsArmor = board.EnemyArmor > 0 && !isEasy;
    const bool fearsAir = board.EnemyAir > 0 && !isEasy;
    const bool hasCommunications = board.Owns("CommunicationsCenter");

    // The order is the priority. Against armor, for example, three bunkers come before the
    // communications center, but the fourth only after the airfield and four guard towers.
    return (board.IsShortOfPower && want("PowerPlant", MaxPowerPlants)) || want("Refinery", 1) || want("Barracks", 1) ||
           BuildByPersonality(board) ||
           // A small base that can hold and fight
           want("GuardTower", 2) || want("WarFactory", 1) || want("Refinery", 2) || want("Barracks", 2) ||
           want("WarFactory", 2) || want("AntiTankBunker", fearsArmor ? 3 : 1) ||
           // Everything else
           want("CommunicationsCenter", 1) || want("AATower", fearsAir ? 3 : 1) ||
           (hasCommunications && want("Airfield", 1)) || want("GuardTower", 4) ||
           (fearsArmor && want("AntiTankBunker", 4)) || (fearsAir && want("AATower", 4)) ||
           (board.Credits > 1600 && want("ServiceDepot", 1)) ||
           (hasCommunications && board.Owns("Airfield") && board.Credits > 2500 && want("NuclearSilo", 1));
}

bool ProduceNode::Tick(AiBlackboard& board) {
    // Counts ticks and not units, so the rotations below move on even when nothing could be
    // trained.
    ++turn_;
    const auto train = [&](std::string_view producer, std::string_view unit) {
        // An empty name means that nothing is wanted from this producer, and the next one gets its
        // chance.
        return !unit.empty() && board.Owns(producer) && board.TryProduce(unit);
    };
    return train("Barracks", ChooseInfantry(board)) || train("WarFactory", ChooseVehicle(board)) ||
           train("Airfield", ChooseAircraft(board));
}

std::string_view ProduceNode::ChooseInfantry(const AiBlackboard& board) const {
    // Comes before the personalities, so even a Turtle without towers answers tanks or aircraft.
    // Equal numbers of armor and infantry don't count as a threat.
    if (board.EnemyAir >= 3 || board.EnemyArmor > board.EnemyInfantry) {
        return "RocketSoldier";
    }
    if (board.Personality == AiPersonality::Turtle && board.Count("GuardTower") < 2) {
        return "";
    }
    if (board.Personality == AiPersonality::Rush) {
        return turn_ % 2 == 1 ? "RocketSoldier" : "Minigunner";
    }
    // Every third turn brings a Flamethrower, except on Easy.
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
    // Spends nothing on combat vehicles until there is a third harvester.
    if (board.Personality == AiPersonality::Economy && board.Harvesters <= 2) {
        return "";
    }
    if (board.Personality == AiPersonality::Turtle && hasDepot) {
        return "HeavyTank";
    }
    // Of six turns, 1, 2 and 5 always give a Humvee. Turn 9 leaves 3 and gives a MediumTank; turn
    // 10 leaves 4 and gives a HeavyTank only with a depot and more than 1800 credits.
    switch (turn_ % 6) {
        case 0:
            return isEasy ? "MediumTank" : hasCommunications ? "Artillery" : "Humvee";
        case 3:
            return "MediumTank";
        case 4:
            return !isEasy && board.Credits > 1800 && hasDepot ? "HeavyTank" : "Humvee";
        default:
            return "Humvee";
    }
}

std::string_view ProduceNode::ChooseAircraft(const AiBlackboard& board) const {
    if (board.EnemyAir >= 2) {
        return "Fighter";
    }
    const bool canBomb = board.Difficulty != AiDifficulty::Easy && board.Credits > 2500 && board.Owns("ServiceDepot");
    // The condition covers both parts: a Bomber needs canBomb and a turn divisible by four, and
    // every other case gives a Gunship.
    return canBomb && turn_ % 4 == 0 ? "Bomber" : "Gunship";
}

}  // namespace Ordovan::Core
