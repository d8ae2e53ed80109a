#include "Rules/Harvesting/HarvesterRules.h"

#include <algorithm>
#include <limits>

#include "Match/Entities/McvConfig.h"
#include "Match/Ground/DirectMovement.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
namespace {

/// World units.
constexpr double FieldReach = 6.5;
constexpr double DockReach = 7;
/// How far a harvester looks for work where its player has sent it.
constexpr double NearbyField = 32;
constexpr double NearbyRefinery = 40;

/// Seconds until a harvester gives its crystal up: without moving, and without coming nearer.
constexpr double MaxStuckSeconds = 2.5;
constexpr double MaxSecondsAstray = 8;
constexpr double WaitForWork = 4;
constexpr double WaitForRefinery = 6;

/// How much of `all` a harvester moves while there is time for `most`. No crumb is left for another moment.
double Portion(double most, double all) {
    return all > most + 0.01 ? most : all;
}

bool IsHarvester(const UnitDefinition* unit) {
    return unit && unit->IsHarvester;
}

}  // namespace

bool HarvesterRules::TryRegisterHarvester(const EntityKey& unit, const std::optional<WorldPosition>& workplace) {
    const auto entity = authority_.State().TryGetLiving(unit);
    return entity && Register(*entity, workplace);
}

bool HarvesterRules::Register(const EntityState& unit, const std::optional<WorldPosition>& workplace) {
    if (unit.Key.Kind != EntityKind::Unit || tracked_.Contains(unit.Key)) {
        return false;
    }
    const UnitDefinition* definition = FactionCatalog::TryUnitFor(authority_.State(), unit);
    if (!IsHarvester(definition)) {
        return false;
    }
    tracked_.Set(unit.Key, {.Owner = unit.Owner,
                            .Cargo = unit.ResourceAmount,
                            .Capacity = definition->HarvestCapacity,
                            .HarvestRate = definition->HarvestRate,
                            .Workplace = workplace});
    return true;
}

HarvesterRules::Harvester* HarvesterRules::FindOrRegister(const EntityKey& unit) {
    TryRegisterHarvester(unit);
    return tracked_.Find(unit);
}

void HarvesterRules::NotifyManualMove(const EntityKey& unit) {
    Harvester* harvester = FindOrRegister(unit);
    harvester->State = HarvesterState::ManualMove;
    harvester->Hold = WaitsForOrders ? Hold::Sent : Hold::None;
    harvester->Workplace.reset();
    harvester->Field.reset();
    harvester->Refinery.reset();
    harvester->OutOfReach.clear();
}

void HarvesterRules::NotifyStop(const EntityKey& unit) {
    NotifyManualMove(unit);
    Harvester* harvester = tracked_.Find(unit);
    harvester->Hold = WaitsForOrders ? Hold::Stopped : Hold::None;
    harvester->State = HarvesterState::Waiting;
    harvester->WaitSeconds = WaitForWork;
}

void HarvesterRules::TurboEscape(const EntityKey& unit) {
    const EntityState entity = authority_.State().TryGetEntity(unit).value();
    Harvester* harvester = FindOrRegister(unit);
    harvester->Owner = entity.Owner;
    harvester->Hold = Hold::None;
    harvester->Field.reset();
    LookForHomes();
    if (const BuildingSnapshot* refinery = FindHome(RefineryId, entity)) {
        harvester->State = HarvesterState::ReturningToRefinery;
        harvester->Refinery = refinery->Key;
        motion_.RequestMove(unit, GetDockingPoint(*refinery, entity.Position));
    } else if (const BuildingSnapshot* yard = FindHome(McvConfig::YardId, entity)) {
        NotifyManualMove(unit);
        motion_.RequestMove(unit, yard->Footprint.Centre(economy_.Occupancy().GridSize()));
    }
}

void HarvesterRules::ReleaseManualHold(const EntityKey& unit) {
    Harvester* harvester = tracked_.Find(unit);
    if (harvester && harvester->Hold == Hold::Salvage) {
        harvester->Hold = Hold::None;
    }
}

void HarvesterRules::Tick(double dt) {
    const MatchState& state = authority_.State();
    {
        const auto entities = state.SnapshotEntities();
        for (const EntityState& entity : *entities) {
            if (entity.IsAlive()) {
                Register(entity);
            }
        }
    }
    LookForHomes();
    LookForFields();
    for (const EntityKey& key : tracked_.Keys()) {
        if (const auto unit = state.TryGetLiving(key)) {
            Harvester& harvester = *tracked_.Find(key);
            harvester.Owner = unit->Owner;
            Step(harvester, *unit, dt);
        } else {
            tracked_.Remove(key);
        }
    }
}

void HarvesterRules::Step(Harvester& harvester, const EntityState& unit, double dt) {
    switch (harvester.State) {
        case HarvesterState::ManualMove:
            if (!motion_.HasMoveTarget(unit.Key)) {
                EndManualMove(harvester, unit);
            }
            break;
        case HarvesterState::Idle:
            FindWork(harvester, unit);
            break;
        case HarvesterState::Waiting:
            harvester.WaitSeconds -= dt;
            if (harvester.WaitSeconds <= 0) {
                harvester.State = HarvesterState::Idle;
            }
            break;
        case HarvesterState::MovingToField:
            DriveToField(harvester, unit, dt);
            break;
        case HarvesterState::Harvesting:
            Harvest(harvester, unit, dt);
            break;
        case HarvesterState::ReturningToRefinery:
            DriveHome(harvester, unit);
            break;
        case HarvesterState::Depositing:
            Unload(harvester, unit, dt);
            break;
    }
}

void HarvesterRules::EndManualMove(Harvester& harvester, const EntityState& unit) {
    if (HoldForSalvage(unit.Position)) {
        harvester.Hold = Hold::Salvage;
        return Rest(harvester, unit);
    }
    const OccupancyGrid& grid = economy_.Occupancy();
    if (const auto field = FindField(harvester, unit, unit.Position, NearbyField)) {
        harvester.Hold = Hold::None;
        harvester.Workplace = unit.Position;
        GoToField(harvester, unit, *field);
        return DriveToField(harvester, unit, 0);
    }
    const BuildingSnapshot* refinery = harvester.Cargo > 0 ? FindHome(RefineryId, unit) : nullptr;
    if (refinery && GroundDistance(unit.Position, refinery->Footprint.Centre(grid.GridSize())) <= NearbyRefinery) {
        harvester.Hold = Hold::None;
        harvester.State = HarvesterState::ReturningToRefinery;
        return;
    }
    Rest(harvester, unit, harvester.Hold == Hold::Sent ? 0 : WaitForWork);
}

void HarvesterRules::FindWork(Harvester& harvester, const EntityState& unit) {
    if (harvester.Hold == Hold::Salvage) {
        if (HoldForSalvage(unit.Position)) {
            return;
        }
        harvester.Hold = Hold::None;
    }
    if (harvester.Hold == Hold::Stopped) {
        return;
    }
    if (harvester.IsFull()) {
        if (FindHome(RefineryId, unit)) {
            harvester.State = HarvesterState::ReturningToRefinery;
        } else {
            Rest(harvester, unit, WaitForRefinery);
        }
    } else if (harvester.Hold == Hold::None) {
        TryKeepBusy(harvester, unit);
    }
}

void HarvesterRules::DriveToField(Harvester& harvester, const EntityState& unit, double dt) {
    if (!harvester.Field || !IsUsable(*harvester.Field)) {
        if (!TryKeepBusy(harvester, unit)) {
            Rest(harvester, unit);
        }
        return;
    }
    const double distance = DistanceTo(*harvester.Field, unit);
    if (distance <= FieldReach) {
        harvester.State = HarvesterState::Harvesting;
        harvester.OutOfReach.clear();
        return motion_.Stop(unit.Key);
    }
    harvester.SecondsAstray = distance < harvester.FieldDistance ? 0 : harvester.SecondsAstray + dt;
    harvester.FieldDistance = distance;
    if (motion_.StuckSeconds(unit.Key) > MaxStuckSeconds || harvester.SecondsAstray > MaxSecondsAstray) {
        harvester.OutOfReach.push_back(*harvester.Field);
        if (!TryKeepBusy(harvester, unit)) {
            Rest(harvester, unit, WaitForWork);
        }
    } else if (!motion_.HasMoveTarget(unit.Key)) {
        // Somebody has steered it: it loads there, if it can, and else goes on.
        GoToField(harvester, unit, FindField(harvester, unit, unit.Position, FieldReach).value_or(*harvester.Field));
    }
}

double HarvesterRules::DistanceTo(CellCoordinate field, const EntityState& unit) const {
    return GroundDistance(unit.Position, *economy_.Occupancy().CellToWorld(field));
}

void HarvesterRules::Harvest(Harvester& harvester, const EntityState& unit, double dt) {
    if (harvester.Field && IsUsable(*harvester.Field)) {
        if (DistanceTo(*harvester.Field, unit) > FieldReach) {
            // Somebody has steered it away.
            return GoToField(harvester, unit, *harvester.Field);
        }
        const double value = CellValueMultiplier(harvester.Field->X, harvester.Field->Z);
        const double room = (harvester.Capacity - harvester.Cargo) / value;
        const double taken = economy_.TryHarvest(*harvester.Field, Portion(harvester.HarvestRate * dt, room));
        if (taken > 0) {
            SetCargo(harvester, unit, std::min(harvester.Capacity, harvester.Cargo + taken * value));
        }
    }
    const bool goesOn = !harvester.IsFull() && harvester.Field && IsUsable(*harvester.Field);
    if (!goesOn && !TryKeepBusy(harvester, unit)) {
        Rest(harvester, unit);
    }
}

void HarvesterRules::DriveHome(Harvester& harvester, const EntityState& unit) {
    const BuildingSnapshot* refinery = FindHome(RefineryId, unit, harvester.Refinery);
    if (!refinery) {
        harvester.Refinery.reset();
        return Rest(harvester, unit, WaitForWork);
    }
    // It may still be on its way to crystal that is gone by now, or to another refinery.
    const bool turns = harvester.Refinery != refinery->Key;
    harvester.Refinery = refinery->Key;
    const WorldPosition dock = GetDockingPoint(*refinery, unit.Position);
    if (GroundDistance(unit.Position, dock) < DockReach) {
        harvester.State = HarvesterState::Depositing;
        motion_.Stop(unit.Key);
    } else if (turns || !motion_.HasMoveTarget(unit.Key)) {
        motion_.RequestMove(unit.Key, dock);
    }
}

void HarvesterRules::Unload(Harvester& harvester, const EntityState& unit, double dt) {
    const EconomyRulesOptions& options = economy_.Options();
    const double amount = Portion(options.ResourceConfig.DepositRate * dt, harvester.Cargo);
    SetCargo(harvester, unit, harvester.Cargo - amount);
    if (harvester.Cargo == 0) {
        harvester.State = HarvesterState::Idle;
        harvester.Hold = Hold::None;
        harvester.Refinery.reset();
    }
    economy_.AddCredits(unit.Owner, amount * options.IncomeMultiplier);
    if (amount > 0) {
        DepositHook(unit.Owner, amount);
    }
}

bool HarvesterRules::TryKeepBusy(Harvester& harvester, const EntityState& unit) {
    harvester.Field.reset();
    if (harvester.IsFull()) {
        harvester.State = HarvesterState::ReturningToRefinery;
        return true;
    }
    auto field = harvester.Workplace ? FindField(harvester, unit, *harvester.Workplace, NearbyField) : std::nullopt;
    if (!field) {
        harvester.Workplace.reset();
        field = FindField(harvester, unit, unit.Position);
    }
    if (field) {
        GoToField(harvester, unit, *field);
        return true;
    }
    harvester.OutOfReach.clear();
    if (harvester.Cargo == 0) {
        return false;
    }
    harvester.State = HarvesterState::ReturningToRefinery;
    return true;
}

void HarvesterRules::GoToField(Harvester& harvester, const EntityState& unit, CellCoordinate field) {
    harvester.State = HarvesterState::MovingToField;
    harvester.Field = field;
    taken_[economy_.Occupancy().IndexOf(field)] = true;
    harvester.SecondsAstray = 0;
    harvester.FieldDistance = std::numeric_limits<double>::infinity();
    motion_.RequestMove(unit.Key, *economy_.Occupancy().CellToWorld(field));
}

void HarvesterRules::Rest(Harvester& harvester, const EntityState& unit, double seconds) {
    harvester.State = seconds > 0 ? HarvesterState::Waiting : HarvesterState::Idle;
    harvester.WaitSeconds = seconds;
    motion_.Stop(unit.Key);
}

void HarvesterRules::SetCargo(Harvester& harvester, EntityState unit, double cargo) {
    harvester.Cargo = cargo;
    unit.ResourceAmount = cargo;
    authority_.TryUpdateEntity(unit);
}

std::optional<HarvesterSnapshot> HarvesterRules::TryGetSnapshot(const EntityKey& unit) const {
    const Harvester* harvester = tracked_.Find(unit);
    return harvester ? std::optional(Describe(unit, *harvester)) : std::nullopt;
}

std::vector<HarvesterSnapshot> HarvesterRules::SnapshotHarvesters() const {
    std::vector<HarvesterSnapshot> snapshots;
    snapshots.reserve(tracked_.Size());
    for (const auto& [key, harvester] : tracked_) {
        snapshots.push_back(Describe(key, harvester));
    }
    std::ranges::sort(snapshots, {}, [](const HarvesterSnapshot& harvester) { return harvester.Key.Id; });
    return snapshots;
}

HarvesterSnapshot HarvesterRules::Describe(const EntityKey& unit, const Harvester& harvester) {
    return {unit,
            harvester.Owner,
            harvester.State,
            harvester.Cargo,
            harvester.Capacity,
            harvester.Field,
            harvester.Refinery};
}

}  // namespace Ordovan::Rules
