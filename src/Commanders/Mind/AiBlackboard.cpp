#include "Commanders/Mind/AiBlackboard.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <ranges>
#include <utility>

#include "Match/Economy/BuildingPrices.h"
#include "Match/Entities/McvConfig.h"
#include "Match/Map/FindAround.h"
#include "Rules/State/FactionCatalog.h"
#include "Rules/State/Outnumbered.h"

namespace Ordovan::Commanders {
namespace {

/// An enemy so near to the middle of the base is an attack on it.
constexpr double BaseRadius = 50;
/// So near to any building, an enemy is an intruder.
constexpr double HomeRadius = 45;
/// All buildings but derricks stand so near to the middle of the base.
constexpr double TownRadius = 150;
/// A crowd so near to the middle of the base may soon attack it.
constexpr double CrowdRadius = 200;
/// So near to its yard, soldiers and towers guard an enemy's base.
constexpr double YardRadius = 120;
/// Soldiers who attack them there need so many times the tanks' strength more.
constexpr double MoreForTanks = 1.5;
/// Whoever sees the yard again after so long is there another time.
constexpr double VisitSeconds = 20;
/// Harvesters may have a long way.
constexpr double IncomeSeconds = 120;
constexpr std::size_t BarrenCells = 12;
/// Rings of cells around the middle of the base in which a site is looked for.
constexpr int SiteRings = 22;

/// An airfield soon has so many aircraft.
constexpr int FirstSquadron = 5;

/// By then, tanks and bunkers guard the base, too.
constexpr double FirstTanksAt = 400;
/// A guard needs no more than that.
constexpr int LargestGuard = 34;
/// But for each player by whom its side is outnumbered, so many more.
constexpr int GuardsAgainstMany = 5;
/// One strike kills so many of them. Whoever has a communications center calls it down, and attacks at once.
constexpr int GuardsAgainstStrikes = 8;
/// Kept back for each of the next soldiers.
constexpr double SoldierPrice = 250;
constexpr int SoldiersPaidAhead = 20;
/// Between the yard and its front.
constexpr double FrontDistance = 45;
/// From there, a tower reaches whoever is brought to the back of the yard.
constexpr double BehindYard = 25;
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
    LookAtCredits();
    IsMapBarren = World.Crystal()->size() < BarrenCells;
    LookAtBuildings();
    // A plant that is being built will do. One that has just been finished gives power only a moment later.
    const bool lacksPower =
        World.EnergyConsumed() > World.EnergyProduced() &&
        std::ranges::none_of(Buildings, [&](const BuildingSnapshot& building) {
            return building.Owner == World.Owner() && building.DefinitionId == "PowerPlant" && !building.IsBuilt;
        });
    IsShortOfPower = std::exchange(lackedPower_, lacksPower) && lacksPower;
    LookAtUnits();
    Traces.Update(Buildings, Enemies, Now);
    const bool expectsSquadron = Elapsed >= Habits().AircraftAt || Traces.Knows("Airfield");
    ExpectedArmy = std::max(ExpectedArmy, EnemyInfantry + EnemyArmor);
    LargestSeenStrength = std::max(LargestSeenStrength, StrengthOf(Enemies));
    ExpectedAir = std::max({ExpectedAir, EnemyAir, expectsSquadron ? FirstSquadron : 0});
    if (Owns(McvConfig::YardId)) {
        towerPlaces_.Choose(*Base, AgainstAircraft());
    }
    LookAtEnemyYard();
    FindIntruder();
    FindCrowd();
}

void AiBlackboard::LookAtCredits() {
    const double before = std::exchange(Credits, World.Credits()) + std::exchange(refunds_, 0);
    if (Credits > before) {
        lastIncomeAt_ = Now;
    }
    HasIncome = Now - lastIncomeAt_ < IncomeSeconds;
}

void AiBlackboard::LookAtBuildings() {
    Buildings = World.Buildings();
    Base.reset();
    for (const BuildingSnapshot& building : Buildings) {
        const bool isYard = building.DefinitionId == McvConfig::YardId;
        if (building.Owner != World.Owner() || (Base && !isYard)) {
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
    Harvesters = ArmySize = EnemyInfantry = EnemyArmor = EnemyAir = 0;
    IsUnderAttack = false;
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
    Enemies.push_back(unit);
    const UnitDefinition* definition = UnitDefinitions::TryGet(unit.DefinitionId);
    if (definition && definition->IsAir) {
        ++EnemyAir;
    } else if (definition && definition->ArmorType == ArmorType::Infantry) {
        ++EnemyInfantry;
    } else {
        ++EnemyArmor;
    }
    IsUnderAttack = IsUnderAttack || (Base && GroundDistance(unit.Position, *Base) < BaseRadius);
}

void AiBlackboard::LookAtEnemyYard() {
    const auto yard = FindYardInSight();
    if (!yard) {
        return;
    }
    if (Now - std::exchange(sawYardAt_, Now) > VisitSeconds) {
        YardGuard.reset();
    }
    const WorldPosition place = World.State().TryGetEntity(*yard)->Position;
    std::vector<EntityState> tanks;
    std::ranges::copy_if(Enemies, std::back_inserter(tanks), [&](const EntityState& enemy) {
        return GroundDistance(enemy.Position, place) < YardRadius &&
               UnitDefinitions::Get(enemy.DefinitionId).ArmorType == ArmorType::HeavyVehicle;
    });
    // Whoever passes sees one part after the other.
    YardGuard = std::max(YardGuard.value_or(0), EnemyStrengthAt(place, YardRadius) + MoreForTanks * StrengthOf(tanks));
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
        if (isNearest && std::ranges::any_of(Buildings, [&](const BuildingSnapshot& building) {
                return building.Owner == World.Owner() &&
                       GroundDistance(building.Footprint.Centre(World.State().GridSize()), enemy.Position) < HomeRadius;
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
            definition && definition->IsDefense ? World.State().TryGetLiving(building.Key) : std::nullopt;
        if (entity && building.IsBuilt && World.IsHostile(*entity) && World.IsInSight(*entity) &&
            GroundDistance(entity->Position, place) < radius) {
            strength += definition->Cost;
        }
    }
    return strength;
}

bool AiBlackboard::MustEnd() const {
    const bool isBlitz = World.State().Kind() == MatchKind::Blitz;
    const double patience =
        isBlitz ? BlitzPatienceSeconds : PatienceSeconds + MorePatienceSeconds * static_cast<int>(Personality);
    return Elapsed >= patience && std::ranges::none_of(World.State().Roster(), [](const RosterEntry& player) {
               return player.Participating && player.Namespace == ActorNamespace::Human;
           });
}

std::optional<EntityKey> AiBlackboard::FindYardInSight() const {
    const auto yard = std::ranges::find_if(Buildings, [&](const BuildingSnapshot& building) {
        const auto entity =
            building.DefinitionId == McvConfig::YardId ? World.State().TryGetLiving(building.Key) : std::nullopt;
        return entity && World.IsHostile(*entity) && World.IsInSight(*entity);
    });
    return yard != Buildings.end() ? std::optional(yard->Key) : std::nullopt;
}

const CommanderHabits& AiBlackboard::Habits() const {
    return MustEnd() ? LastHabits() : HabitsOf(Difficulty, World.State().Kind());
}

int AiBlackboard::MoreGuards() const {
    return GuardsAgainstMany * OutnumberedBy(World.State(), World.Owner());
}

int AiBlackboard::MissingGuards() const {
    const int usual = Habits().Guard + static_cast<int>(Elapsed / Habits().GuardSeconds) +
                      (Traces.Knows("CommunicationsCenter") ? GuardsAgainstStrikes : 0);
    const int alone = std::min(LargestGuard, MustEnd() ? usual : std::max(usual, ExpectedArmy));
    const int needed = std::min(Habits().LargestArmy, alone + MoreGuards());
    return std::max(0, needed - static_cast<int>(Fighters.size()));
}

bool AiBlackboard::IsGuardAlone() const {
    return Elapsed < FirstTanksAt;
}

bool AiBlackboard::AreTanksComing() const {
    return Traces.Knows("WarFactory") && !Traces.Knows("Barracks");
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

bool AiBlackboard::OnlyLacksCreditsFor(std::string_view buildingType) const {
    return World.CheckPlacement(buildingType, {}) == SafeRefusal::InsufficientCredits;
}

int AiBlackboard::Count(std::string_view buildingType) const {
    return static_cast<int>(std::ranges::count_if(Buildings, [&](const BuildingSnapshot& building) {
        return building.Owner == World.Owner() && building.DefinitionId == buildingType;
    }));
}

int AiBlackboard::CountDefences() const {
    return static_cast<int>(std::ranges::count_if(Buildings, [&](const BuildingSnapshot& building) {
        const BuildingDefinition* definition = BuildingDefinitions::TryGet(building.DefinitionId);
        return building.Owner == World.Owner() && definition && definition->IsDefense;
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

bool AiBlackboard::CanAfford(std::string_view unitType, double reserve) const {
    return Credits >= FactionDefinitions::Unit(Orders.Actor().Faction(), unitType).Cost + reserve;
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

bool AiBlackboard::TryBuild(std::string_view buildingType, double reserve) {
    const BuildingDefinition& building = FactionDefinitions::Building(Orders.Actor().Faction(), buildingType);
    if (Credits < building.Cost + reserve) {
        return false;
    }
    const auto site = FindSite(building);
    return site &&
           Orders.Submit(CommandKind::PlaceBuilding, Payload::Placement{std::string(buildingType), site->X, site->Z});
}

std::optional<CellCoordinate> AiBlackboard::FindSite(const BuildingDefinition& building) const {
    if (!Base) {
        return std::nullopt;
    }
    const MatchState& state = World.State();
    const auto isFree = [&](const CellRectangle& place) {
        return World.CheckPlacement(building.Id, {place.X, place.Z}) == SafeRefusal::None;
    };
    if (building.DefenseTargetsOnlyAir) {
        const auto place = std::ranges::find_if(towerPlaces_.All(), isFree);
        if (place != towerPlaces_.All().end()) {
            return CellCoordinate{place->X, place->Z};
        }
    } else if (building.IsDefense) {
        // Towers out of each other's reach fall one by one. Those against aircraft make room until some are expected.
        const auto isForGuard = [&](const CellRectangle& place) {
            return (ExpectedAir == 0 || !towerPlaces_.AreTakenBy(place)) && isFree(place);
        };
        if (const auto place =
                towerPlaces_.FindNearest(IsForRear(building) ? TowardsEnemy(-BehindYard) : Front(), isForGuard)) {
            return CellCoordinate{place->X, place->Z};
        }
    }
    const auto cellOf = [&](double position) { return static_cast<int>(std::floor(position / state.GridSize())); };
    const WorldPosition middle = building.IsDefense ? Front() : *Base;
    const int middleX = cellOf(middle.X) - building.FootprintX / 2;
    const int middleZ = cellOf(middle.Z) - building.FootprintZ / 2;
    auto refusal = SafeRefusal::InvalidPlacement;
    const auto site = FindAround({middleX, middleZ}, 0, SiteRings, [&](CellCoordinate cell) {
        refusal = towerPlaces_.AreTakenBy({cell.X, cell.Z, building.FootprintX, building.FootprintZ})
                      ? SafeRefusal::InvalidPlacement
                      : World.CheckPlacement(building.Id, cell);
        // For any other reason, it can be built nowhere now.
        return !IsAboutPlace(refusal);
    });
    return refusal == SafeRefusal::None ? site : std::nullopt;
}

bool AiBlackboard::IsForRear(const BuildingDefinition& building) const {
    const int towers = Count("GuardTower");
    return building.Id == "GuardTower" && towers < Habits().FirstTowers &&
           towers >= Habits().FirstTowers - Habits().RearTowers;
}

std::optional<EntityKey> AiBlackboard::FindIdleProducer(std::string_view unitType) const {
    const Name producer = UnitDefinitions::Get(unitType).ProducedAt;
    for (const BuildingSnapshot& building : Buildings) {
        if (building.Owner == World.Owner() && building.IsBuilt && building.DefinitionId == producer) {
            const auto queue = World.TryGetQueue(building.Key);
            if (!queue || queue->Items.empty()) {
                return building.Key;
            }
        }
    }
    return std::nullopt;
}

bool AiBlackboard::TryProduce(std::string_view unitType) {
    const auto producer = CanAfford(unitType) ? FindIdleProducer(unitType) : std::nullopt;
    return producer && Orders.Submit(CommandKind::ProduceUnit, Payload::Production{*producer, std::string(unitType)});
}

bool AiBlackboard::TrySellFor(double price) {
    constexpr std::array<std::string_view, 4> kept{McvConfig::YardId, "PowerPlant", "Refinery", "OilDerrick"};
    std::vector<EntityKey> sold;
    double refunds = 0;
    for (const BuildingSnapshot& building : Buildings | std::views::reverse) {
        if (building.Owner == World.Owner() && std::ranges::find(kept, building.DefinitionId.Text()) == kept.end() &&
            Credits + refunds < price) {
            refunds += RefundFor(FactionDefinitions::Building(Orders.Actor().Faction(), building.DefinitionId));
            sold.push_back(building.Key);
        }
    }
    if (Credits + refunds < price) {
        return false;
    }
    for (const EntityKey& building : sold) {
        Orders.Submit(CommandKind::SellBuilding, Payload::Entity{building});
    }
    refunds_ = refunds;
    return !sold.empty();
}

bool AiBlackboard::TryTrainEngineer(double reserve) {
    const bool isInTraining = std::ranges::any_of(Buildings, [&](const BuildingSnapshot& building) {
        const auto queue = building.Owner == World.Owner() ? World.TryGetQueue(building.Key) : std::nullopt;
        return queue && std::ranges::any_of(queue->Items, [](const auto& item) { return item.UnitType == "Engineer"; });
    });
    return !isInTraining && CanAfford("Engineer", reserve) && TryProduce("Engineer");
}

}  // namespace Ordovan::Commanders
