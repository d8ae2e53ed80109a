#include "Rules/Harvesting/HarvesterRules.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
namespace {

/// World units.
constexpr double FieldReach = 6.5;
constexpr double DockReach = 7;

/// Seconds until a harvester gives its crystal up: without moving, and without coming nearer.
constexpr double MaxStuckSeconds = 2.5;
constexpr double MaxSecondsAstray = 8;
constexpr double WaitForRefinery = 6;

/// The part of a full cell that harvesters leave, so that crystal grows back there at once and not after minutes.
constexpr double Root = 1.0 / 30;

/// Cargo that counts as none.
constexpr double EmptyCargo = 0.01;

}  // namespace

bool HarvesterRules::TryRegisterHarvester(const EntityKey& unit) {
    const auto entity = authority_.State().TryGetLiving(unit);
    return entity && Register(*entity);
}

bool HarvesterRules::Register(const EntityState& unit) {
    if (unit.Key.Kind != EntityKind::Unit || tracked_.Contains(unit.Key)) {
        return false;
    }
    const UnitDefinition* definition = FactionCatalog::TryUnitFor(authority_.State(), unit);
    if (!definition || !definition->IsHarvester) {
        return false;
    }
    tracked_.Set(unit.Key, {.Owner = unit.Owner,
                            .Cargo = unit.ResourceAmount,
                            .Capacity = definition->HarvestCapacity,
                            .HarvestRate = definition->HarvestRate,
                            .Alarm = FireAlarm(unit.HitPoints)});
    return true;
}

HarvesterRules::Harvester* HarvesterRules::FindOrRegister(const EntityKey& unit) {
    TryRegisterHarvester(unit);
    return tracked_.Find(unit);
}

void HarvesterRules::HeedFire(Harvester& harvester, const EntityState& unit) {
    FireAlarm& alarm = harvester.Alarm;
    const double now = authority_.Now();
    if (const auto place = alarm.Place()) {
        alarm.Watch(Secure(unit, *place), now);
    }
    if (!alarm.Notice(unit.HitPoints, now)) {
        return;
    }
    detours_.Remember(authority_.State().TeamOf(unit.Owner), unit.Position, alarm.IsUnbearable());
    if (!alarm.IsUnbearable()) {
        return;
    }
    if (harvester.State == HarvesterState::MovingToField || harvester.State == HarvesterState::Harvesting) {
        BreakOff(harvester, unit.Position);
        harvester.State = HarvesterState::ReturningToRefinery;
        return;
    }
    const bool isOnItsWay =
        harvester.State == HarvesterState::ManualMove || harvester.State == HarvesterState::ReturningToRefinery;
    if (const auto shelter = isOnItsWay ? std::nullopt : FindShelter(unit)) {
        alarm.Avoid(unit.Position, now);
        Rest(harvester, unit.Key, WaitForWork);
        motion_.RequestMove(unit.Key, *shelter);
    } else if (harvester.State == HarvesterState::Idle) {
        alarm.Bear();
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
    LookForBuildings();
    fields_.Survey();
    for (const auto& [key, harvester] : tracked_) {
        if (harvester.Field) {
            fields_.Take(*harvester.Field);
        }
    }
    for (const EntityKey& key : tracked_.Keys()) {
        if (const auto unit = state.TryGetLiving(key)) {
            Harvester& harvester = *tracked_.Find(key);
            harvester.Owner = unit->Owner;
            HeedFire(harvester, *unit);
            Step(harvester, *unit, dt);
        } else {
            tracked_.Remove(key);
        }
    }
}

void HarvesterRules::LookForBuildings() {
    std::vector<BuildingSnapshot> buildings = buildings_.SnapshotBuildings();
    detours_.Update(buildings, economy_.Occupancy().GridSize());
    docks_.Update(std::move(buildings));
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

void HarvesterRules::FindWork(Harvester& harvester, const EntityState& unit) {
    if (harvester.Hold == Hold::Busy) {
        if (HasToStay(unit)) {
            return;
        }
        harvester.Hold = Hold::None;
    }
    if (harvester.Hold == Hold::Stopped || TryGoOn(unit)) {
        return;
    }
    // The one that it was sent to may be finished by now.
    if (harvester.IsFull() || (harvester.Hold == Hold::Sent && IsBesideRefinery(harvester, unit))) {
        if (docks_.FindRefinery(unit, harvester.Alarm)) {
            harvester.State = HarvesterState::ReturningToRefinery;
        } else {
            Rest(harvester, unit.Key, WaitForRefinery);
        }
    } else if (harvester.Hold == Hold::None) {
        TryKeepBusy(harvester, unit);
    }
}

void HarvesterRules::DriveToField(Harvester& harvester, const EntityState& unit, double dt) {
    if (!harvester.Field || !fields_.IsUsable(*harvester.Field, unit) || !fields_.CanReach(unit, *harvester.Field)) {
        if (!TryKeepBusy(harvester, unit)) {
            Rest(harvester, unit.Key);
        }
        return;
    }
    const WorldPosition place = *economy_.Occupancy().CellToWorld(*harvester.Field);
    const double distance = GroundDistance(unit.Position, place);
    if (distance <= FieldReach) {
        harvester.State = HarvesterState::Harvesting;
        harvester.OutOfReach.clear();
        return motion_.Stop(unit.Key);
    }
    const double left = GroundDistance(unit.Position, harvester.NextStop);
    harvester.SecondsAstray = left < harvester.StopDistance ? 0 : harvester.SecondsAstray + dt;
    harvester.StopDistance = left;
    if (motion_.StuckSeconds(unit.Key) > MaxStuckSeconds || harvester.SecondsAstray > MaxSecondsAstray) {
        harvester.OutOfReach.push_back(*harvester.Field);
        if (!TryKeepBusy(harvester, unit)) {
            Rest(harvester, unit.Key, WaitForWork);
        }
    } else if (!motion_.HasMoveTarget(unit.Key)) {
        Drive(harvester, unit, place);
    }
}

void HarvesterRules::Drive(Harvester& harvester, const EntityState& unit, const WorldPosition& to) {
    const WorldPosition stop = fields_.FindWay(unit, to).FirstStop;
    if (stop != harvester.NextStop) {
        harvester.NextStop = stop;
        harvester.StopDistance = std::numeric_limits<double>::infinity();
    }
    motion_.RequestMove(unit.Key, stop);
}

void HarvesterRules::Harvest(Harvester& harvester, const EntityState& unit, double dt) {
    if (harvester.Field &&
        GroundDistance(unit.Position, *economy_.Occupancy().CellToWorld(*harvester.Field)) > FieldReach) {
        // It had to get out of the way, and may still be doing so.
        harvester.State = HarvesterState::MovingToField;
        return;
    }
    bool goesOn = false;
    if (harvester.Field && fields_.IsUsable(*harvester.Field, unit)) {
        const double value = CellValueMultiplier(harvester.Field->X, harvester.Field->Z);
        const double room = (harvester.Capacity - harvester.Cargo) / value;
        const double wanted = std::min(harvester.HarvestRate * dt, room);
        const ResourceCellSnapshot crystal = *economy_.TryGetResource(*harvester.Field);
        const double ripe = std::max(0.0, crystal.Amount - Root * crystal.MaxAmount);
        const double taken = economy_.TryHarvest(*harvester.Field, std::min(wanted, ripe));
        if (taken > 0) {
            SetCargo(harvester, unit, std::min(harvester.Capacity, harvester.Cargo + taken * value));
        }
        goesOn = !harvester.IsFull() && ripe > wanted;
    }
    if (!goesOn && !TryKeepBusy(harvester, unit)) {
        Rest(harvester, unit.Key);
    }
}

void HarvesterRules::DriveHome(Harvester& harvester, const EntityState& unit) {
    const BuildingSnapshot* refinery = docks_.FindRefinery(unit, harvester.Alarm, harvester.Refinery);
    if (!refinery) {
        harvester.Refinery.reset();
        return Rest(harvester, unit.Key, WaitForWork);
    }
    const WorldPosition dock = docks_.PlaceAt(*refinery, unit.Position);
    if (harvester.Alarm.IsUnsafe(dock)) {
        if (const auto shelter = FindShelter(unit)) {
            motion_.RequestMove(unit.Key, *shelter);
        }
        harvester.Refinery.reset();
        harvester.State = HarvesterState::Waiting;
        harvester.WaitSeconds = WaitForWork;
        return;
    }
    // It may still be on its way to crystal that is gone by now, or to another refinery.
    const bool turns = harvester.Refinery != refinery->Key;
    harvester.Refinery = refinery->Key;
    if (GroundDistance(unit.Position, dock) < DockReach) {
        harvester.State = HarvesterState::Depositing;
        motion_.Stop(unit.Key);
    } else if (turns || !motion_.HasMoveTarget(unit.Key)) {
        Drive(harvester, unit, dock);
    }
}

void HarvesterRules::Unload(Harvester& harvester, const EntityState& unit, double dt) {
    const EconomyRulesOptions& options = economy_.Options();
    const double amount = std::min(options.ResourceConfig.DepositRate * dt, harvester.Cargo);
    const double rest = harvester.Cargo - amount;
    SetCargo(harvester, unit, rest > EmptyCargo ? rest : 0);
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
    const auto field = harvester.IsFull() ? std::nullopt : ChooseField(harvester, unit);
    const bool isDone = !field || !IsAtWorkplace(harvester, *economy_.Occupancy().CellToWorld(*field));
    if (isDone && !HasToUnloadFirst(harvester, unit) && TryGoOn(unit)) {
        return true;
    }
    if (field && !PaysToUnloadFirst(harvester, unit, *field)) {
        GoToField(harvester, unit, *field);
        return true;
    }
    if (!harvester.IsFull()) {
        harvester.OutOfReach.clear();
        if (harvester.Cargo == 0) {
            return false;
        }
    }
    harvester.State = HarvesterState::ReturningToRefinery;
    return true;
}

bool HarvesterRules::PaysToUnloadFirst(const Harvester& harvester, const EntityState& unit,
                                       CellCoordinate field) const {
    const BuildingSnapshot* refinery = harvester.Cargo > 0 ? docks_.FindRefinery(unit, harvester.Alarm) : nullptr;
    if (!refinery) {
        return false;
    }
    const WorldPosition crystal = *economy_.Occupancy().CellToWorld(field);
    const WorldPosition dock = docks_.PlaceAt(*refinery, unit.Position);
    const double wayHome = GroundDistance(crystal, dock);
    const double detour = GroundDistance(unit.Position, dock) + wayHome - GroundDistance(unit.Position, crystal);
    // What it has would else take its part of the way home from there.
    return detour < wayHome * harvester.Cargo / harvester.Capacity;
}

void HarvesterRules::GoToField(Harvester& harvester, const EntityState& unit, CellCoordinate field) {
    harvester.State = HarvesterState::MovingToField;
    harvester.Field = field;
    const WorldPosition place = *economy_.Occupancy().CellToWorld(field);
    if (IsAtWorkplace(harvester, place)) {
        harvester.Workplace = place;
    }
    fields_.Take(field);
    harvester.StopDistance = std::numeric_limits<double>::infinity();
    Drive(harvester, unit, place);
}

void HarvesterRules::Rest(Harvester& harvester, const EntityKey& unit, double seconds) {
    harvester.State = seconds > 0 ? HarvesterState::Waiting : HarvesterState::Idle;
    harvester.WaitSeconds = seconds;
    // One that has nowhere to go may still be waiting for a way.
    if (motion_.HasMoveTarget(unit)) {
        motion_.Stop(unit);
    }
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
