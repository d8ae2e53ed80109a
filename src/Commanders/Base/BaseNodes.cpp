#include "Commanders/Base/BaseNodes.h"

#include <algorithm>
#include <array>

#include "Base/Enums.h"
#include "Commanders/Mind/Purchases.h"
#include "Definitions/FactionDefinitions.h"

namespace Ordovan::Commanders {
namespace {

constexpr int MaxPowerPlants = 8;
/// So many vehicles wait for aircraft before any is in sight, unless towers do.
constexpr int AirHunters = 2;
/// The same once an airfield has been seen, whatever stands there: towers alone shoot bombers down too late.
constexpr int SquadronHunters = 4;
/// Whoever attacks so early has spent everything on it: the guard comes before a second harvester.
constexpr double RushSeconds = 60;

/// Then harvesters come before the guard while nobody is near: each has paid for itself after a minute or two.
bool IsTimeToGrow(const AiBlackboard& board) {
    return board.Elapsed >= board.Habits().OpeningSeconds + RushSeconds;
}

/// By then, the first scout has seen the enemy's base, or never will.
constexpr double BlindAfter = 45;

/// Two thirds of it are there. Whoever has just lost more to a strike is attacked next.
bool HasMostOfGuard(const AiBlackboard& board) {
    return 2 * board.MissingGuards() <= std::ssize(board.Fighters);
}

int HarvestersNeeded(const AiBlackboard& board) {
    const int first = board.Personality == AiPersonality::Economy ? 3 : 2;
    return IsTimeToGrow(board) ? std::max(first, board.Habits().Harvesters) : first;
}

/// Bombers come together, and bring a yard down within seconds.
constexpr int MostAirTowers = 6;

int AirTowersNeeded(const AiBlackboard& board) {
    return std::max(board.Traces.KnowsStriker() ? MostAirTowers : 2, board.Habits().FirstAirTowers);
}

/// Those that come before tanks and bunkers.
int FirstAirTowers(const AiBlackboard& board) {
    return board.Traces.Knows("Airfield") ? AirTowersNeeded(board) : std::max(2, board.Habits().FirstAirTowers);
}

/// They drive past guard towers, which only scratch them.
bool FearsTanks(const AiBlackboard& board) {
    return board.Expected.AreTanksComing() && board.Difficulty != AiDifficulty::Easy;
}

/// Bunkers outrange tanks. Who has no barracks spends everything on them.
int BunkersNeeded(const AiBlackboard& board) {
    return board.Traces.Knows("Barracks") ? board.Habits().FirstTowers : 5;
}

/// What a guard needs, and what makes its towers work.
bool IsUrgent(const AiBlackboard& board, std::string_view building) {
    return building == "PowerPlant" || building == "Barracks" || building == "GuardTower" ||
           ((building == "WarFactory" || building == "AntiTankBunker") && FearsTanks(board)) ||
           (building == "CommunicationsCenter" && board.Difficulty != AiDifficulty::Easy) ||
           (building == "AATower" && (board.Habits().FirstAirTowers > 0 || board.Traces.KnowsStriker()));
}

/// Whether all own buildings would have enough power with one more, once they are finished.
bool HasPowerFor(const AiBlackboard& board, std::string_view next) {
    const Faction faction = board.Orders.Actor().Faction();
    double left = -FactionDefinitions::Building(faction, next).EnergyConsumption;
    for (const BuildingSnapshot& building : board.OwnBuildings) {
        const BuildingDefinition& definition = FactionDefinitions::Building(faction, building.DefinitionId);
        left += definition.EnergyProduction - definition.EnergyConsumption;
    }
    return left >= 0;
}

/// Builds one more while there are fewer than `count`, or saves for it; first the power plant that it needs. For want
/// of power, soldiers come late, and so does the strike that meets an army.
bool Want(AiBlackboard& board, std::string_view building, int count) {
    const int most = building == "Refinery" ? std::min(count, board.Habits().MostRefineries) : count;
    if (board.Count(building) >= most ||
        (BuildingDefinitions::Get(building).IsDefense && board.CountDefences() >= board.Habits().MostDefences)) {
        return false;
    }
    const bool lacksPlant = board.Count("PowerPlant") < MaxPowerPlants && !HasPowerFor(board, building);
    const std::string_view next = lacksPlant ? "PowerPlant" : building;
    return Purchases::TryBuild(board, next, IsUrgent(board, next) ? 0 : board.GuardReserve()) ||
           (board.CanSave() && Purchases::OnlyLacksCreditsFor(board, next));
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
    {{"Grenadier", "Minigunner", "Grenadier", "AttackDog"}, {"MediumTank", "Humvee", "MediumTank", "APC"}},
    // Turtle
    {{"Grenadier", "RocketSoldier", "Grenadier", "Sniper"}, {"HeavyTank", "Artillery", "MediumTank", "HeavyTank"}},
    // Economy
    {{"Grenadier", "RocketSoldier", "Flamethrower", "Grenadier"},
     {"MediumTank", "MediumTank", "HeavyTank", "Artillery"}},
}};
/// Those who are trained first meet whatever comes.
constexpr Roster Guards{"Grenadier", "Grenadier", "RocketSoldier", "Grenadier"};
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

bool LastStandNode::Tick(AiBlackboard& board) {
    const auto defence = std::ranges::find_if(board.OwnBuildings, [](const BuildingSnapshot& building) {
        return building.IsBuilt && BuildingDefinitions::Get(building.DefinitionId).IsDefense;
    });
    return board.MustEnd() && defence != board.OwnBuildings.end() &&
           board.Orders.Submit(CommandKind::SellBuilding, Payload::Entity{defence->Key});
}

bool RecoveryNode::Tick(AiBlackboard& board) {
    if (board.HasIncome) {
        if (board.Harvesters > 0 || board.Intruder || !Purchases::FindIdleProducer(board, "Harvester")) {
            return false;
        }
        Purchases::TryProduce(board, "Harvester");
        return true;
    }
    const Faction faction = board.Orders.Actor().Faction();
    for (const std::string_view building : {"PowerPlant", "Refinery"}) {
        if (!board.Owns(building)) {
            return Purchases::TryBuild(board, building) ||
                   (Purchases::OnlyLacksCreditsFor(board, building) &&
                    Purchases::TrySellFor(board, FactionDefinitions::Building(faction, building).Cost));
        }
    }
    return board.Harvesters == 0 && Purchases::FindIdleProducer(board, "Harvester") &&
           (Purchases::TryProduce(board, "Harvester") ||
            Purchases::TrySellFor(board, FactionDefinitions::Unit(faction, "Harvester").Cost));
}

bool PowerNode::Tick(AiBlackboard& board) {
    return board.IsShortOfPower && Want(board, "PowerPlant", MaxPowerPlants);
}

bool AnswerNode::Tick(AiBlackboard& board) {
    constexpr std::size_t leastGuard = 4;
    constexpr double factoryAt = 120;
    if (board.Difficulty == AiDifficulty::Easy || board.MustEnd() || board.IsUnderAttack ||
        board.Fighters.size() < leastGuard) {
        return false;
    }
    const auto want = [&](std::string_view building, int count) {
        return board.Count(building) < count &&
               (Purchases::TryBuild(board, building) || Purchases::OnlyLacksCreditsFor(board, building));
    };
    // An airfield alone may only be there to frighten.
    const int airTowers = !board.IsAirQuiet() ? MostAirTowers : board.Traces.Knows("Airfield") ? 2 : 0;
    return (airTowers > 0 && (want("CommunicationsCenter", 1) || want("AATower", airTowers))) ||
           (board.Elapsed >= factoryAt && HasMostOfGuard(board) && board.Traces.Knows("CommunicationsCenter") &&
            want("WarFactory", 1));
}

bool EconomyNode::ComesFirst(const AiBlackboard& board) {
    return IsTimeToGrow(board) && !board.Crowd && !board.Intruder && !board.MustEnd() &&
           (!board.Owns("Refinery") || (HasMostOfGuard(board) && board.Harvesters < HarvestersNeeded(board) &&
                                        Purchases::FindIdleProducer(board, "Harvester")));
}

bool EconomyNode::Tick(AiBlackboard& board) {
    if (board.IsUnderAttack) {
        return false;
    }
    if (!board.Owns("PowerPlant")) {
        return Want(board, "PowerPlant", 1);
    }
    if (!board.Owns("Refinery")) {
        return Purchases::TryBuild(board, "Refinery") ||
               (board.HasIncome && Purchases::OnlyLacksCreditsFor(board, "Refinery"));
    }
    if (board.Harvesters < HarvestersNeeded(board)) {
        // Saves for one, unless nothing comes in any more: then the rest is better spent on defence.
        const double reserve = board.Elapsed < RushSeconds ? board.GuardReserve() : 0;
        if (Purchases::TryProduce(board, "Harvester", reserve) ||
            (reserve == 0 && board.HasIncome && CanHave(board, "Harvester") &&
             Purchases::FindIdleProducer(board, "Harvester"))) {
            return true;
        }
    }
    return board.Credits > 2500 && Want(board, "Refinery", 2);
}

bool BuildNode::Tick(AiBlackboard& board) {
    const auto want = [&](std::string_view building, int count) { return Want(board, building, count); };
    const bool isEasy = board.Difficulty == AiDifficulty::Easy;
    const bool fearsArmor = board.EnemyArmor > 0 && !isEasy;
    const bool fearsAir = board.Expected.Aircraft() > 0 && !isEasy;

    // Its strike and its snipers stop a crowd that the first guard can't.
    const auto wantCenter = [&] { return !isEasy && want("CommunicationsCenter", 1); };
    if (board.IsOpening()) {
        return want("Barracks", 2) || wantCenter();
    }
    const int towers = board.Habits().FirstTowers;
    // In a Blitz, an army of tanks comes with the first strike. The own one has to be charged by then.
    const bool isBlitz = board.World.State().Kind() == MatchKind::Blitz;
    return want("Refinery", 1) || (isBlitz && wantCenter()) ||
           want("Barracks", board.MissingGuards() > 0 ? board.Habits().GuardBarracks : 1) || wantCenter() ||
           (FearsTanks(board) ? want("WarFactory", 1) || want("AntiTankBunker", BunkersNeeded(board))
                              : want("GuardTower", towers)) ||
           (fearsAir && want("AATower", FirstAirTowers(board))) ||
           // A strike kills all soldiers at once, and leaves the yard to a few tanks.
           (!isEasy && (want("WarFactory", 1) || want("AntiTankBunker", 1))) ||
           (fearsAir && want("AATower", AirTowersNeeded(board))) || BuildByPersonality(board) ||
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
    const auto waits = [&](const Choice& unit) { return unit && Purchases::FindIdleProducer(board, *unit); };
    return Train(board, vehicle) || Train(board, aircraft) || waits(vehicle) || waits(aircraft) ||
           Train(board, infantry);
}

bool ProduceNode::Train(AiBlackboard& board, const Choice& unit) {
    const bool isTrained = unit && Purchases::TryProduce(board, *unit);
    turn_ += isTrained;
    return isTrained;
}

ProduceNode::Choice ProduceNode::ChooseInfantry(const AiBlackboard& board) const {
    const auto count = [&](std::string_view type) {
        return std::ranges::count(board.Fighters, Name(type), &EntityState::DefinitionId);
    };
    // One to look at the enemy's base, and a pair for each derrick.
    const std::ptrdiff_t watchdogs = board.IsOpening() ? 2 * std::ssize(board.Derricks) : 0;
    if (board.IsWatching() && !board.Crowd && count(ScoutId) <= watchdogs) {
        return ScoutId;
    }
    if (board.IsAirQuiet() && board.IsWatching()) {
        // Nobody beats tanks for fewer credits, nor a crowd than snipers with others before them.
        if (board.Expected.AreTanksComing() && !board.IsCrowdOnFoot()) {
            return "RocketSoldier";
        }
        if (board.Expected.IsCrowdComing() && CanHave(board, "Sniper")) {
            return 3 * count("Sniper") < 2 * std::ssize(board.Fighters) ? "Sniper" : "Grenadier";
        }
    }
    // While no scout gets through, some of the guard are ready for a crowd that nobody has seen.
    const bool isBlind = board.IsWatching() && board.Elapsed >= BlindAfter && !board.Expected.KnowsBase();
    if (isBlind && board.IsAirQuiet() && CanHave(board, "Sniper") && 4 * count("Sniper") < std::ssize(board.Fighters)) {
        return "Sniper";
    }
    // Whoever may come later matters less than a crowd that is near.
    if (board.IsCrowdOnFoot() && board.IsAirQuiet()) {
        return "Grenadier";
    }
    if (count("RocketSoldier") < 2 * board.Expected.Aircraft() || board.EnemyArmor > board.EnemyInfantry) {
        return "RocketSoldier";
    }
    return NextOf(board, board.MissingGuards() > 0 ? Guards : ArmyOf(board).Infantry, turn_);
}

ProduceNode::Choice ProduceNode::ChooseVehicle(const AiBlackboard& board) const {
    const auto hunters = std::ranges::count(board.Fighters, Name("AntiAir"), &EntityState::DefinitionId);
    const auto vehicles = std::ranges::count_if(board.Fighters, [](const EntityState& unit) {
        return UnitDefinitions::Get(unit.DefinitionId).IsGroundVehicle();
    });
    // They come by turns with those who fight tanks.
    const bool isTheirTurn = 2 * hunters < vehicles && hunters + board.Habits().FirstAirTowers < AirHunters;
    const bool lacksHunters =
        !board.MustEnd() && (board.EnemyAir >= 2 || (board.Expected.Aircraft() > 0 && isTheirTurn) ||
                             (board.Traces.Knows("Airfield") && hunters < SquadronHunters));
    return lacksHunters && CanHave(board, "AntiAir") ? "AntiAir" : NextOf(board, ArmyOf(board).Vehicles, turn_);
}

ProduceNode::Choice ProduceNode::ChooseAircraft(const AiBlackboard& board) const {
    if (board.MustEnd()) {
        return "Bomber";
    }
    const bool lacksFighters = board.EnemyAir >= 2;
    return lacksFighters && CanHave(board, "Fighter") ? "Fighter" : NextOf(board, Aircraft, turn_);
}

}  // namespace Ordovan::Commanders
