// What the player tells harvesters, and what they make of it when they arrive.

#include "Rules/Harvesting/HarvesterRules.h"

#include <algorithm>
#include <limits>

namespace Ordovan::Rules {
namespace {

/// One that was sent this near to a refinery unloads there. These are world units.
constexpr double NearbyRefinery = 40;
/// One with nothing to unload that was sent this near to where it would goes back to work.
constexpr double NearbyDock = 12;
/// One that is to go on elsewhere only takes crystal so near to where it was sent.
constexpr double NearbyOnTheWay = 16;

}  // namespace

void HarvesterRules::NotifyManualMove(const EntityKey& unit, const WorldPosition& target) {
    Harvester* harvester = FindOrRegister(unit);
    harvester->State = HarvesterState::ManualMove;
    EntityState there = authority_.State().TryGetEntity(unit).value();
    BreakOff(*harvester, there.Position);
    // Its player may only save it from fire.
    harvester->Errand = {.From = there.Position, .IsBrief = harvester->Alarm.Place().has_value()};
    there.Position = target;
    if (IsField(target)) {
        harvester->Errand.For = Purpose::Crystal;
    } else if (IsBesideRefinery(*harvester, there) || HasToStay(there)) {
        harvester->Errand.For = Purpose::Work;
    }
    harvester->Refinery.reset();
    harvester->OutOfReach.clear();
}

void HarvesterRules::NotifyCalledAlong(const EntityKey& unit) {
    FindOrRegister(unit)->Errand.IsBrief = true;
}

void HarvesterRules::NotifyStop(const EntityKey& unit) {
    Harvester* harvester = FindOrRegister(unit);
    harvester->Field.reset();
    harvester->Refinery.reset();
    WaitForOrders(*harvester, unit, Hold::Stopped);
}

void HarvesterRules::Assign(const EntityKey& unit, const WorldPosition& place) {
    if (Harvester* harvester = FindOrRegister(unit)) {
        harvester->Workplace = place;
    }
}

void HarvesterRules::TurboEscape(const EntityKey& unit) {
    const EntityState entity = authority_.State().TryGetEntity(unit).value();
    Harvester* harvester = FindOrRegister(unit);
    harvester->Owner = entity.Owner;
    BreakOff(*harvester, entity.Position);
    LookForBuildings();
    if (const BuildingSnapshot* refinery = docks_.FindRefinery(entity, harvester->Alarm)) {
        harvester->State = HarvesterState::ReturningToRefinery;
        harvester->Refinery = refinery->Key;
        motion_.RequestMove(unit, docks_.PlaceAt(*refinery, entity.Position));
    } else if (const BuildingSnapshot* yard = docks_.FindYard(entity, harvester->Alarm)) {
        const WorldPosition shelter = yard->Footprint.Centre(economy_.Occupancy().GridSize());
        NotifyManualMove(unit, shelter);
        harvester->Errand.IsBrief = true;
        motion_.RequestMove(unit, shelter);
    }
}

void HarvesterRules::BreakOff(Harvester& harvester, const WorldPosition& place) {
    if (harvester.Alarm.IsRecent(authority_.Now())) {
        harvester.Alarm.Avoid(place, authority_.Now());
    }
    harvester.Hold = Hold::None;
    harvester.Field.reset();
}

void HarvesterRules::EndManualMove(Harvester& harvester, const EntityState& unit) {
    if (HasToStay(unit)) {
        harvester.Hold = Hold::Busy;
        return Rest(harvester, unit.Key);
    }
    const OccupancyGrid& grid = economy_.Occupancy();
    // An order to work there counts more than any danger.
    const FireAlarm alarm = harvester.Alarm;
    harvester.Alarm.Forget();
    const bool isPassing = motion_.NextPlace(unit.Key).has_value();
    const auto field = fields_.FindNearest({unit, harvester.Alarm, harvester.OutOfReach}, unit.Position,
                                           isPassing ? NearbyOnTheWay : NearbyField);
    const auto crystal = field ? grid.CellToWorld(*field) : std::nullopt;
    // Whoever is only drawn away from crystal isn't to work there.
    const Errand& errand = harvester.Errand;
    if (crystal && (errand.For == Purpose::Crystal ||
                    GroundDistance(unit.Position, *crystal) <= GroundDistance(errand.From, *crystal))) {
        harvester.Workplace = crystal;
        GoToField(harvester, unit, *field);
        return DriveToField(harvester, unit, 0);
    }
    harvester.Alarm = alarm;
    if (IsBesideRefinery(harvester, unit)) {
        harvester.State = HarvesterState::ReturningToRefinery;
        return;
    }
    if (TryGoOn(unit)) {
        return;
    }
    if (errand.IsBrief) {
        return Rest(harvester, unit.Key, WaitForWork);
    }
    // Where no way leads to that crystal, or what it was sent to is gone by now, it finds some other work.
    if (errand.For == Purpose::Place || !TryKeepBusy(harvester, unit)) {
        WaitForOrders(harvester, unit.Key, Hold::Sent);
    }
}

bool HarvesterRules::IsBesideRefinery(const Harvester& harvester, const EntityState& unit) const {
    const MatchState& state = authority_.State();
    const bool isPassing = motion_.NextPlace(unit.Key).has_value();
    return std::ranges::any_of(docks_.All(), [&](const BuildingSnapshot& home) {
        // Whoever sends it to a friend's refinery wants it to unload, too.
        return home.DefinitionId == Docks::RefineryId && state.TeamOf(home.Owner) == state.TeamOf(unit.Owner) &&
               (harvester.Cargo > 0 && !isPassing
                    ? GroundDistance(unit.Position, home.Footprint.Centre(economy_.Occupancy().GridSize())) <=
                          NearbyRefinery
                    : GroundDistance(unit.Position, docks_.PlaceAt(home, unit.Position)) <= NearbyDock);
    });
}

bool HarvesterRules::IsField(const WorldPosition& place) const {
    const OccupancyGrid& grid = economy_.Occupancy();
    const double step = grid.GridSize();
    for (const double x : {-step, 0.0, step}) {
        for (const double z : {-step, 0.0, step}) {
            const auto cell = grid.WorldToCell({place.X + x, 0, place.Z + z});
            if (cell && (grid.IsCrystalGround(*cell) || economy_.HasCrystal(*cell))) {
                return true;
            }
        }
    }
    return false;
}

std::optional<CellCoordinate> HarvesterRules::ChooseField(Harvester& harvester, const EntityState& unit) {
    const Fields::Seeker seeker{unit, harvester.Alarm, harvester.OutOfReach};
    if (harvester.Workplace) {
        if (const auto field = fields_.FindNearest(seeker, *harvester.Workplace, NearbyField)) {
            return field;
        }
        if (!fields_.IsInDanger(unit, harvester.Alarm, *harvester.Workplace)) {
            harvester.Workplace.reset();
        }
    }
    // Whoever has fled takes no way more than about twice as long as before: it may lead to worse.
    const auto danger = harvester.Alarm.Place();
    const double reach = danger ? 2 * GroundDistance(unit.Position, *danger) + FireAlarm::Radius
                                : std::numeric_limits<double>::infinity();
    return fields_.FindNearest(seeker, unit.Position, reach);
}

void HarvesterRules::WaitForOrders(Harvester& harvester, const EntityKey& unit, Hold hold) {
    harvester.Workplace.reset();
    harvester.Hold = WaitsForOrders ? hold : Hold::None;
    Rest(harvester, unit, WaitsForOrders ? 0 : WaitForWork);
}

bool HarvesterRules::TryGoOn(const EntityState& unit) {
    const bool goesOn = motion_.NextPlace(unit.Key).has_value();
    if (goesOn) {
        NotifyManualMove(unit.Key, motion_.GoOn(unit.Key));
    }
    return goesOn;
}

bool HarvesterRules::HasToUnloadFirst(const Harvester& harvester, const EntityState& unit) {
    const auto next = harvester.IsFull() ? motion_.NextPlace(unit.Key) : std::nullopt;
    return next && fields_.FindNearest({unit, harvester.Alarm, harvester.OutOfReach}, *next, NearbyOnTheWay) &&
           docks_.FindRefinery(unit, harvester.Alarm);
}

}  // namespace Ordovan::Rules
