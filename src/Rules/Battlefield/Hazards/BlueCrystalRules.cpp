#include "Rules/Battlefield/Hazards/BlueCrystalRules.h"

#include <algorithm>
#include <functional>

#include "Match/Map/BlueCrystal.h"

namespace Ordovan::Rules {
namespace {

constexpr double Value = 2;

constexpr double BlastRadius = 16;
constexpr double BlastDamage = 80;
/// Of the damage, what reaches the rim.
constexpr double EdgeFactor = 0.4;
constexpr double ChainDelay = 0.25;
/// However large an explosion is, crystal farther away than so many cells only goes up with its neighbours.
constexpr int MaxReachCells = 4;
constexpr double Tolerance = 1e-9;

bool SetsOffCrystal(DamageCause cause) {
    switch (cause) {
        case DamageCause::Cannon:
        case DamageCause::Rockets:
        case DamageCause::Grenade:
        case DamageCause::Bomb:
        case DamageCause::IonStrike:
        case DamageCause::Nuke:
            return true;
        default:
            return false;
    }
}

}  // namespace

BlueCrystalRules::BlueCrystalRules(EconomyRules& economy, CombatRules& combat)
    : authority_(economy.Authority()), economy_(economy), combat_(combat) {
    const OccupancyGrid& grid = economy.Occupancy();
    for (const CellCoordinate cell : SelectBlueCrystal(grid.Blueprint())) {
        deposits_.push_back({cell, grid.CellToWorld(cell).value()});
    }
}

double BlueCrystalRules::ValueOf(CellCoordinate cell) const {
    return std::ranges::find(deposits_, cell, &Deposit::Cell) != deposits_.end() ? Value : 1;
}

void BlueCrystalRules::OnExplosion(const WorldPosition& center, DamageCause cause, double splash) {
    const OccupancyGrid& grid = economy_.Occupancy();
    const auto hit = SetsOffCrystal(cause) ? grid.WorldToCell(center) : std::nullopt;
    if (!hit) {
        return;
    }
    for (Deposit& deposit : deposits_) {
        const bool isInReach = splash > 0 && CellsBetween(deposit.Cell, *hit) <= MaxReachCells &&
                               GroundDistance(deposit.Middle, center) <= splash + grid.GridSize() / 2;
        if (deposit.Cell == *hit || isInReach) {
            Ignite(deposit, authority_.Now());
        }
    }
}

void BlueCrystalRules::Ignite(Deposit& deposit, double at) {
    if (!deposit.BlastAt && economy_.HasCrystal(deposit.Cell)) {
        deposit.BlastAt = at;
    }
}

void BlueCrystalRules::Tick() {
    const double now = authority_.Now();
    const auto isDue = [now](const Deposit& deposit) { return deposit.BlastAt && *deposit.BlastAt <= now + Tolerance; };
    const auto firstDue = std::stable_partition(deposits_.begin(), deposits_.end(), std::not_fn(isDue));
    std::vector<Deposit> due(firstDue, deposits_.end());
    // What sprouts there later is crystal like any other.
    deposits_.erase(firstDue, deposits_.end());
    std::ranges::stable_sort(due, {}, &Deposit::BlastAt);
    for (const Deposit& deposit : due) {
        Blast(deposit, now);
    }
}

void BlueCrystalRules::Blast(const Deposit& deposit, double now) {
    if (!economy_.TryRemoveResourceCell(deposit.Cell)) {
        // Harvested in the last moment.
        return;
    }
    combat_.ApplyHazardBlast(deposit.Middle, BlastRadius, BlastDamage, WeaponType::Cannon, DamageCause::BlueBlast,
                             EdgeFactor);
    for (Deposit& other : deposits_) {
        if (CellsBetween(other.Cell, deposit.Cell) == 1) {
            Ignite(other, now + ChainDelay);
        }
    }
}

}  // namespace Ordovan::Rules
