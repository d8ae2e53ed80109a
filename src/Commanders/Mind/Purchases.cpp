#include "Commanders/Mind/Purchases.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <ranges>

#include "Match/Economy/BuildingPrices.h"
#include "Match/Entities/McvConfig.h"
#include "Match/Map/FindAround.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Commanders {
namespace {

/// Rings of cells around the middle of the base in which a site is looked for.
constexpr int SiteRings = 22;
/// From there, a tower reaches whoever is brought to the back of the yard. The last of the first towers stands there:
/// nobody else is near when the army has left.
constexpr double BehindYard = 25;

/// The next tower is to stand behind the yard.
bool IsForRear(const AiBlackboard& board, const BuildingDefinition& building) {
    return building.Id == "GuardTower" && board.Count("GuardTower") == board.Habits().FirstTowers - 1;
}

/// Where towers stand, as long as there is room.
std::optional<CellCoordinate> FindTowerSite(const AiBlackboard& board, const BuildingDefinition& building) {
    const auto isFree = [&](const CellRectangle& place) {
        return board.World.CheckPlacement(building.Id, {place.X, place.Z}) == SafeRefusal::None;
    };
    if (building.DefenseTargetsOnlyAir) {
        const auto place = std::ranges::find_if(board.Towers.All(), isFree);
        return place != board.Towers.All().end() ? std::optional(CellCoordinate{place->X, place->Z}) : std::nullopt;
    }
    // Towers out of each other's reach fall one by one. Those against aircraft make room until some are expected.
    const auto isForGuard = [&](const CellRectangle& place) {
        return (board.Expected.Aircraft() == 0 || !board.Towers.AreTakenBy(place)) && isFree(place);
    };
    const WorldPosition wanted = IsForRear(board, building) ? board.TowardsEnemy(-BehindYard) : board.Front();
    const auto place = board.Towers.FindNearest(wanted, isForGuard);
    return place ? std::optional(CellCoordinate{place->X, place->Z}) : std::nullopt;
}

std::optional<CellCoordinate> FindSite(const AiBlackboard& board, const BuildingDefinition& building) {
    if (!board.Base) {
        return std::nullopt;
    }
    if (const auto site = building.IsDefense ? FindTowerSite(board, building) : std::nullopt) {
        return site;
    }
    const double size = board.World.State().GridSize();
    const WorldPosition middle = building.IsDefense ? board.Front() : *board.Base;
    const int middleX = static_cast<int>(std::floor(middle.X / size)) - building.FootprintX / 2;
    const int middleZ = static_cast<int>(std::floor(middle.Z / size)) - building.FootprintZ / 2;
    auto refusal = SafeRefusal::InvalidPlacement;
    const auto site = FindAround({middleX, middleZ}, 0, SiteRings, [&](CellCoordinate cell) {
        refusal = board.Towers.AreTakenBy({cell.X, cell.Z, building.FootprintX, building.FootprintZ})
                      ? SafeRefusal::InvalidPlacement
                      : board.World.CheckPlacement(building.Id, cell);
        // For any other reason, it can be built nowhere now.
        return !IsAboutPlace(refusal);
    });
    return refusal == SafeRefusal::None ? site : std::nullopt;
}

}  // namespace

bool Purchases::TryBuild(AiBlackboard& board, std::string_view buildingType, double reserve) {
    const BuildingDefinition& building = FactionDefinitions::Building(board.Orders.Actor().Faction(), buildingType);
    if (board.Credits < building.Cost + reserve) {
        return false;
    }
    const auto site = FindSite(board, building);
    return site && board.Orders.Submit(CommandKind::PlaceBuilding,
                                       Payload::Placement{std::string(buildingType), site->X, site->Z});
}

bool Purchases::OnlyLacksCreditsFor(const AiBlackboard& board, std::string_view buildingType) {
    return board.World.CheckPlacement(buildingType, {}) == SafeRefusal::InsufficientCredits;
}

std::optional<EntityKey> Purchases::FindIdleProducer(const AiBlackboard& board, std::string_view unitType) {
    const Name producer = UnitDefinitions::Get(unitType).ProducedAt;
    for (const BuildingSnapshot& building : board.OwnBuildings) {
        if (building.IsBuilt && building.DefinitionId == producer) {
            const auto queue = board.World.TryGetQueue(building.Key);
            if (!queue || queue->Items.empty()) {
                return building.Key;
            }
        }
    }
    return std::nullopt;
}

bool Purchases::TryProduce(AiBlackboard& board, std::string_view unitType, double reserve) {
    const double price = FactionDefinitions::Unit(board.Orders.Actor().Faction(), unitType).Cost;
    const auto producer = board.Credits >= price + reserve ? FindIdleProducer(board, unitType) : std::nullopt;
    return producer &&
           board.Orders.Submit(CommandKind::ProduceUnit, Payload::Production{*producer, std::string(unitType)});
}

bool Purchases::TryTrainEngineer(AiBlackboard& board, std::ptrdiff_t needed, double reserve) {
    // In the opening, whoever comes first has the derricks.
    const std::ptrdiff_t atATime = board.IsOpening() ? needed : 1;
    std::ptrdiff_t inTraining = 0;
    for (const BuildingSnapshot& building : board.OwnBuildings) {
        const auto queue = board.World.TryGetQueue(building.Key);
        inTraining += queue ? std::ranges::count(queue->Items, Name("Engineer"), &ProductionItemSnapshot::UnitType) : 0;
    }
    return inTraining < atATime && TryProduce(board, "Engineer", reserve);
}

bool Purchases::TrySellFor(AiBlackboard& board, double price) {
    constexpr std::array<std::string_view, 4> kept{McvConfig::YardId, "PowerPlant", "Refinery", "OilDerrick"};
    std::vector<EntityKey> sold;
    double refunds = 0;
    for (const BuildingSnapshot& building : board.OwnBuildings | std::views::reverse) {
        if (std::ranges::find(kept, building.DefinitionId.Text()) == kept.end() && board.Credits + refunds < price) {
            refunds += RefundFor(FactionDefinitions::Building(board.Orders.Actor().Faction(), building.DefinitionId));
            sold.push_back(building.Key);
        }
    }
    if (board.Credits + refunds < price) {
        return false;
    }
    for (const EntityKey& building : sold) {
        board.Orders.Submit(CommandKind::SellBuilding, Payload::Entity{building});
    }
    board.Refunds = refunds;
    return !sold.empty();
}

}  // namespace Ordovan::Commanders
