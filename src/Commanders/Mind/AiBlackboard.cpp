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

namespace Ordovan::Commanders {
namespace {

/// An enemy so near to the middle of the base is an attack on it.
constexpr double BaseRadius = 50;
/// With fewer soldiers, credits are better spent on others.
constexpr int LeastGuard = 4;
/// Harvesters may have a long way.
constexpr double IncomeSeconds = 120;
constexpr std::size_t BarrenCells = 12;
/// Rings of cells around the middle of the base in which a site is looked for.
constexpr int SiteRings = 22;

}  // namespace

void AiBlackboard::Update(double now) {
    Now = now;
    startedAt_ = startedAt_.value_or(now);
    Elapsed = now - *startedAt_;
    LookAtCredits();
    IsMapBarren = World.Crystal()->size() < BarrenCells;
    IsShortOfPower = World.EnergyConsumed() > World.EnergyProduced();
    LookAtBuildings();
    LookAtUnits();
    EnemyBase = search_.Tick(World, now);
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
    IsUnderAttack = HasJustAttacked = false;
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

bool AiBlackboard::CanSave() const {
    return HasIncome && !IsUnderAttack && ArmySize >= LeastGuard;
}

bool AiBlackboard::OnlyLacksCreditsFor(std::string_view buildingType) const {
    return World.CheckPlacement(buildingType, {}) == SafeRefusal::InsufficientCredits;
}

int AiBlackboard::Count(std::string_view buildingType) const {
    return static_cast<int>(std::ranges::count_if(Buildings, [&](const BuildingSnapshot& building) {
        return building.Owner == World.Owner() && building.DefinitionId == buildingType;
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

bool AiBlackboard::TryBuild(std::string_view buildingType) {
    const BuildingDefinition& building = FactionDefinitions::Building(Orders.Actor().Faction(), buildingType);
    if (Credits < building.Cost) {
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
    const auto cellOf = [&](double position) { return static_cast<int>(std::floor(position / state.GridSize())); };
    const int middleX = cellOf(Base->X) - building.FootprintX / 2;
    const int middleZ = cellOf(Base->Z) - building.FootprintZ / 2;
    auto refusal = SafeRefusal::InvalidPlacement;
    const auto site = FindAround({middleX, middleZ}, 0, SiteRings, [&](CellCoordinate cell) {
        refusal = World.CheckPlacement(building.Id, cell);
        // For any other reason, it can be built nowhere now.
        return refusal != SafeRefusal::InvalidPlacement;
    });
    return refusal == SafeRefusal::None ? site : std::nullopt;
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
