#include "Commanders/Mind/AiBlackboard.h"

#include <algorithm>
#include <array>
#include <limits>
#include <utility>

#include "Match/Entities/McvConfig.h"
#include "Rules/State/Outnumbered.h"

namespace Ordovan::Commanders {
namespace {

/// An enemy so near to the middle of the base is an attack on it.
constexpr double BaseRadius = 50;
/// From there, vehicles are as soon at the yard as soldiers who wait at a distance from it.
constexpr double ArrivalRadius = 100;
/// So near to any building, an enemy is an intruder.
constexpr double HomeRadius = 45;
/// A crowd so near to the middle of the base may soon attack it.
constexpr double CrowdRadius = 200;
/// An enemy who builds so near wants to get to the base that way.
constexpr double OutpostRadius = 250;
/// Harvesters may have a long way.
constexpr double IncomeSeconds = 120;

/// A guard needs no more than that.
constexpr int LargestGuard = 50;
/// But for each player by whom its side is outnumbered, so many more.
constexpr int GuardsAgainstMany = 5;
/// One strike kills so many of them. Whoever has a communications center calls it down, and attacks at once.
constexpr int GuardsAgainstStrikes = 8;
/// Kept back for each of the next soldiers.
constexpr double SoldierPrice = 250;
constexpr int SoldiersPaidAhead = 20;
/// Between the yard and its front.
constexpr double FrontDistance = 45;
/// From there, towers reach aircraft on their side of the yard, and those above it.
constexpr double BesideYard = 20;
/// From there, they reach those who come to the yard, and outlast a strike at it.
constexpr double OutpostDistance = 66;
/// After that, a battle between computers has lasted too long.
constexpr double PatienceSeconds = 1200;
/// Each personality has so much more than the one before: else both yards would fall in the same second.
constexpr double MorePatienceSeconds = 20;
/// The same in a Blitz, which would soon end in a draw.
constexpr double BlitzPatienceSeconds = 210;

}  // namespace

void AiBlackboard::Update(double now) {
    Now = now;
    startedAt_ = startedAt_.value_or(now);
    Elapsed = now - *startedAt_;
    mustEnd_ = HasLastedTooLong();
    GuardedDerrick.reset();
    LookAtCredits();
    LookAtBuildings();
    // A plant that is being built will do. One that has just been finished gives power only a moment later.
    const bool lacksPower = World.EnergyConsumed() > World.EnergyProduced() &&
                            std::ranges::none_of(OwnBuildings, [](const BuildingSnapshot& building) {
                                return building.DefinitionId == "PowerPlant" && !building.IsBuilt;
                            });
    IsShortOfPower = std::exchange(lackedPower_, lacksPower) && lacksPower;
    LookAtUnits();
    Traces.Update(Buildings, Enemies, Now);
    Expected.Update(*this);
    if (Owns(McvConfig::YardId)) {
        Towers.Choose(*Base, AgainstAircraft());
    }
    FindIntruder();
    FindCrowd();
}

void AiBlackboard::LookAtCredits() {
    const double before = std::exchange(Credits, World.Credits()) + std::exchange(Refunds, 0);
    if (Credits > before) {
        lastIncomeAt_ = Now;
    }
    HasIncome = Now - lastIncomeAt_ < IncomeSeconds;
}

void AiBlackboard::LookAtBuildings() {
    Buildings = World.Buildings();
    OwnBuildings.clear();
    std::ranges::copy_if(Buildings, std::back_inserter(OwnBuildings),
                         [&](const BuildingSnapshot& building) { return building.Owner == World.Owner(); });
    Base.reset();
    for (const BuildingSnapshot& building : OwnBuildings) {
        const bool isYard = building.DefinitionId == McvConfig::YardId;
        if (Base && !isYard) {
            continue;
        }
        if (const auto entity = World.State().TryGetEntity(building.Key)) {
            Base = entity->Position;
            if (isYard) {
                return;
            }
        }
    }
}

void AiBlackboard::LookAtUnits() {
    OwnUnits.clear();
    Fighters.clear();
    Enemies.clear();
    EnemyTrucks.clear();
    Harvesters = ArmySize = EnemyInfantry = EnemyArmor = EnemyAir = 0;
    IsUnderAttack = AreVehiclesArriving = isAirNear_ = false;
    const auto entities = World.State().SnapshotEntities();
    for (const EntityState& entity : *entities) {
        if (entity.Key.Kind != EntityKind::Unit || !entity.IsAlive()) {
            continue;
        }
        if (entity.Owner == World.Owner()) {
            CountOwnUnit(entity);
        } else if (World.IsHostile(entity) && World.IsInSight(entity)) {
            CountEnemy(entity);
        }
    }
}

void AiBlackboard::CountOwnUnit(const EntityState& unit) {
    OwnUnits.push_back(unit);
    const UnitDefinition* definition = UnitDefinitions::TryGet(unit.DefinitionId);
    if (definition && definition->IsHarvester) {
        ++Harvesters;
    } else if (!definition || (!definition->IsDecoy && !definition->IsMcv)) {
        ++ArmySize;
        if (definition && definition->Damage > 0) {
            Fighters.push_back(unit);
        }
    }
}

void AiBlackboard::CountEnemy(const EntityState& unit) {
    const UnitDefinition* definition = UnitDefinitions::TryGet(unit.DefinitionId);
    if (definition && definition->IsSupplyTruck) {
        if (Base && GroundDistance(unit.Position, *Base) < CrowdRadius) {
            EnemyTrucks.push_back(unit);
        }
        return;
    }
    Enemies.push_back(unit);
    const double distance = Base ? GroundDistance(unit.Position, *Base) : std::numeric_limits<double>::infinity();
    if (definition && definition->IsAir) {
        ++EnemyAir;
        isAirNear_ |= distance < TownRadius;
    } else if (definition && definition->ArmorType == ArmorType::Infantry) {
        ++EnemyInfantry;
    } else {
        ++EnemyArmor;
    }
    IsUnderAttack |= distance < BaseRadius;
    AreVehiclesArriving |= distance < ArrivalRadius && definition && definition->Crushes;
}

void AiBlackboard::FindIntruder() {
    Intruder.reset();
    if (MustEnd()) {
        return;
    }
    for (const EntityState& enemy : Enemies) {
        // Harvesters lose their way; whoever learns the game has only one.
        const bool isSpared =
            Difficulty == AiDifficulty::Easy && UnitDefinitions::Has(enemy.DefinitionId, &UnitDefinition::IsHarvester);
        const bool isNearest = Base && !isSpared &&
                               (!Intruder || GroundDistance(enemy.Position, *Base) < GroundDistance(*Intruder, *Base));
        if (isNearest && std::ranges::any_of(OwnBuildings, [&](const BuildingSnapshot& building) {
                return GroundDistance(building.Footprint.Centre(World.State().GridSize()), enemy.Position) < HomeRadius;
            })) {
            Intruder = enemy.Position;
        }
    }
}

void AiBlackboard::FindCrowd() {
    Crowd.reset();
    double most = LeastCrowd;
    for (const EntityState& enemy : Enemies) {
        const bool isNear = Base && !MustEnd() && GroundDistance(enemy.Position, *Base) < CrowdRadius;
        const double strength = isNear ? EnemyStrengthAt(enemy.Position) : 0;
        if (strength >= most) {
            most = strength;
            Crowd = enemy.Position;
        }
    }
}

bool AiBlackboard::IsAirQuiet() const {
    constexpr int leastArmy = 3;
    return EnemyAir == 0 || (!isAirNear_ && Expected.Army() >= leastArmy);
}

double AiBlackboard::StrengthOf(const std::vector<EntityState>& units) {
    double strength = 0;
    for (const EntityState& unit : units) {
        const UnitDefinition* definition = UnitDefinitions::TryGet(unit.DefinitionId);
        if (definition && definition->Damage > 0) {
            strength += definition->Cost * unit.HitPoints / unit.MaxHitPoints;
        }
    }
    return strength;
}

double AiBlackboard::EnemyStrengthAt(const WorldPosition& place, double radius) const {
    std::vector<EntityState> near;
    std::ranges::copy_if(Enemies, std::back_inserter(near),
                         [&](const EntityState& enemy) { return GroundDistance(enemy.Position, place) < radius; });
    double strength = StrengthOf(near);
    for (const BuildingSnapshot& building : Buildings) {
        const BuildingDefinition* definition = BuildingDefinitions::TryGet(building.DefinitionId);
        const auto entity =
            definition && definition->IsDefense && building.IsBuilt ? TryGetEnemy(building) : std::nullopt;
        if (entity && GroundDistance(entity->Position, place) < radius) {
            strength += definition->Cost;
        }
    }
    return strength;
}

bool AiBlackboard::HasLastedTooLong() const {
    const bool isBlitz = World.State().Kind() == MatchKind::Blitz;
    const double patience =
        isBlitz ? BlitzPatienceSeconds : PatienceSeconds + MorePatienceSeconds * static_cast<int>(Personality);
    return Elapsed >= patience && std::ranges::none_of(World.State().Roster(), [](const RosterEntry& player) {
               return player.Participating && player.Namespace == ActorNamespace::Human;
           });
}

std::optional<EntityState> AiBlackboard::TryGetEnemy(const BuildingSnapshot& building) const {
    const auto entity = World.State().TryGetLiving(building.Key);
    return entity && World.IsHostile(*entity) && World.IsInSight(*entity) ? entity : std::nullopt;
}

std::optional<EntityKey> AiBlackboard::FindYardInSight() const {
    const auto yard = std::ranges::find_if(Buildings, [&](const BuildingSnapshot& building) {
        return building.DefinitionId == McvConfig::YardId && TryGetEnemy(building);
    });
    return yard != Buildings.end() ? std::optional(yard->Key) : std::nullopt;
}

std::optional<WorldPosition> AiBlackboard::FindOutpost() const {
    std::optional<WorldPosition> nearest;
    double least = Base ? OutpostRadius : 0;
    for (const BuildingSnapshot& building : Buildings) {
        const BuildingDefinition& definition = BuildingDefinitions::Get(building.DefinitionId);
        const auto entity = definition.IsWall || definition.IsMine || building.DefinitionId == "OilDerrick"
                                ? std::nullopt
                                : TryGetEnemy(building);
        if (entity && GroundDistance(entity->Position, *Base) < least) {
            least = GroundDistance(entity->Position, *Base);
            nearest = entity->Position;
        }
    }
    return nearest;
}

const CommanderHabits& AiBlackboard::Habits() const {
    return MustEnd() ? LastHabits() : HabitsOf(Difficulty, World.State().Kind());
}

int AiBlackboard::MoreGuards() const {
    return GuardsAgainstMany * OutnumberedBy(World.State(), World.Owner());
}

int AiBlackboard::MissingGuards() const {
    int guard = Habits().Guard;
    if (IsWatching()) {
        guard += static_cast<int>(Elapsed / Habits().GuardSeconds) +
                 (Traces.Knows("CommunicationsCenter") ? GuardsAgainstStrikes : 0);
        guard = std::min(LargestGuard, std::max(guard, Expected.Army()));
    }
    const int needed = std::min(Habits().LargestArmy, guard + MoreGuards());
    return std::max(0, needed - static_cast<int>(Fighters.size()));
}

double AiBlackboard::GuardReserve() const {
    const auto priceOf = [&](std::string_view building, int first) {
        return BuildingDefinitions::Get(building).Cost * std::max(0, first - Count(building));
    };
    const int airTowers = Habits().FirstAirTowers;
    return Habits().Savings + SoldierPrice * std::min(MissingGuards(), SoldiersPaidAhead + MoreGuards()) +
           priceOf("GuardTower", Habits().FirstTowers) + priceOf("AATower", airTowers) +
           priceOf("CommunicationsCenter", std::min(airTowers, 1));
}

bool AiBlackboard::CanSave() const {
    // A dog beside a distant derrick would otherwise keep everything but soldiers from being built.
    const bool isCalm = !Intruder || GroundDistance(*Intruder, *Base) > TownRadius;
    return HasIncome && isCalm && ArmySize >= Habits().GuardBeforeSaving;
}

int AiBlackboard::Count(std::string_view buildingType) const {
    return static_cast<int>(std::ranges::count(OwnBuildings, Name(buildingType), &BuildingSnapshot::DefinitionId));
}

int AiBlackboard::CountDefences() const {
    return static_cast<int>(std::ranges::count_if(OwnBuildings, [](const BuildingSnapshot& building) {
        return BuildingDefinitions::Get(building.DefinitionId).IsDefense;
    }));
}

const EntityState* AiBlackboard::FindOwnUnit(std::string_view unitType) const {
    const auto unit = std::ranges::find(OwnUnits, Name(unitType), &EntityState::DefinitionId);
    return unit != OwnUnits.end() ? &*unit : nullptr;
}

const EntityState* AiBlackboard::FindOwnEngineer() const {
    const auto unit = std::ranges::find_if(OwnUnits, [](const EntityState& own) {
        return UnitDefinitions::Has(own.DefinitionId, &UnitDefinition::IsEngineer);
    });
    return unit != OwnUnits.end() ? &*unit : nullptr;
}

WorldPosition AiBlackboard::TowardsEnemy(double distance) const {
    const WorldPosition enemy = Crowd ? *Crowd : Traces.Base().value_or(*Base);
    const double share = distance / std::max(FrontDistance, GroundDistance(*Base, enemy));
    return {Base->X + (enemy.X - Base->X) * share, 0, Base->Z + (enemy.Z - Base->Z) * share};
}

WorldPosition AiBlackboard::Front() const {
    return TowardsEnemy(FrontDistance);
}

GroundVector AiBlackboard::AcrossFront(double length) const {
    const auto forward = GroundVector::Between(*Base, TowardsEnemy(length));
    return {-forward.Z, forward.X};
}

std::array<WorldPosition, 4> AiBlackboard::AgainstAircraft() const {
    const WorldPosition front = TowardsEnemy(OutpostDistance);
    const GroundVector across = AcrossFront(BesideYard);
    return {across.Scaled(0.5).From(front), across.Scaled(-0.5).From(front), across.From(*Base),
            across.Scaled(-1).From(*Base)};
}

}  // namespace Ordovan::Commanders
