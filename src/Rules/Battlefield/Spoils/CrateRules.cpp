#include "Rules/Battlefield/Spoils/CrateRules.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "Match/Economy/BuildingPrices.h"
#include "Match/Picture/ViewLimits.h"

namespace Ordovan::Rules {
namespace {

constexpr int FirstCrates = 3;
/// How often, and how likely as long as others lie about.
constexpr double DropSeconds = 20;
constexpr double DropChance = 0.5;
constexpr int PlaceTries = 60;
constexpr int EdgeMargin = 64;

constexpr double Reach = 14;
/// A crate gives back this share of a building's hit points.
constexpr double BuildingRepair = 0.25;

}  // namespace

CrateRules::CrateRules(EconomyRules& economy, std::uint32_t seed)
    : authority_(economy.Authority()), economy_(economy), random_(seed) {}

void CrateRules::DropFirst() {
    for (int i = 0; i < FirstCrates; ++i) {
        Drop();
    }
}

void CrateRules::Tick(double dt) {
    std::erase_if(crates_, [this](const CrateSnapshot& crate) { return TryOpen(crate); });
    clock_ += dt;
    if (clock_ >= DropSeconds) {
        clock_ = std::fmod(clock_, DropSeconds);
        if (crates_.empty() || random_.Fraction() < DropChance) {
            Drop();
        }
    }
}

bool CrateRules::TryOpen(const CrateSnapshot& crate) {
    const auto entities = authority_.State().SnapshotEntities();
    const auto taker = std::ranges::find_if(*entities, [&](const EntityState& entity) {
        return entity.Key.Kind == EntityKind::Unit && GroundDistance(entity.Position, crate.Position) <= Reach &&
               entity.IsAlive() && authority_.State().TeamOf(entity.Owner) != 0;
    });
    if (taker == entities->end()) {
        return false;
    }
    if (crate.Kind == CrateKind::Credits) {
        economy_.AddCredits(taker->Owner, CreditsInCrate);
    } else {
        Repair(*taker);
    }
    return true;
}

void CrateRules::Repair(EntityState unit) {
    unit.HitPoints = unit.MaxHitPoints;
    authority_.TryUpdateEntity(unit);
    const auto entities = authority_.State().SnapshotEntities();
    for (EntityState entity : *entities) {
        if (entity.Key.Kind == EntityKind::Building && entity.Owner == unit.Owner && entity.IsAlive()) {
            entity.HitPoints = std::min(entity.MaxHitPoints, entity.HitPoints + BuildingRepair * entity.MaxHitPoints);
            authority_.TryUpdateEntity(entity);
        }
    }
}

void CrateRules::Drop() {
    const auto place = crates_.size() < ViewLimits::Crates ? FindPlace() : std::nullopt;
    if (place) {
        const CrateKind kind = random_.Inclusive(1, 2) == 1 ? CrateKind::Credits : CrateKind::Repair;
        crates_.push_back({++lastId_, kind, *place});
    }
}

std::optional<WorldPosition> CrateRules::FindPlace() {
    const OccupancyGrid& grid = economy_.Occupancy();
    const int lastX = static_cast<int>(std::floor(grid.MapWidth())) - EdgeMargin;
    const int lastZ = static_cast<int>(std::floor(grid.MapHeight())) - EdgeMargin;
    for (int i = 0; i < PlaceTries && std::min(lastX, lastZ) >= EdgeMargin; ++i) {
        const double x = random_.Inclusive(EdgeMargin, lastX);
        const double z = random_.Inclusive(EdgeMargin, lastZ);
        const CellCoordinate cell = grid.WorldToCell({x, 0, z}).value();
        constexpr std::array<CellCoordinate, 5> needed{{{0, 0}, {1, 0}, {-1, 0}, {0, 1}, {0, -1}}};
        const bool isOpen = std::ranges::all_of(needed, [&](CellCoordinate offset) {
            return grid.IsWalkable({cell.X + offset.X, cell.Z + offset.Z});
        });
        const WorldPosition place = grid.CellToWorld(cell).value();
        if (isOpen && std::ranges::find(crates_, place, &CrateSnapshot::Position) == crates_.end()) {
            return place;
        }
    }
    return std::nullopt;
}

}  // namespace Ordovan::Rules
