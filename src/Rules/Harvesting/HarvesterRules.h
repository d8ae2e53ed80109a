#pragma once

// Harvesters work by themselves: each drives to the nearest crystal, fills up, unloads at the nearest refinery of its
// owner and starts over. One that was sent to crystal comes back there as long as there is some. Orders of the player,
// wrecks to salvage, the escape ability and whoever shoots at it interrupt the round. Sent to several places in turn,
// it does its work at each.
//
//     HarvesterRules harvesters(economy, buildings, unitOrders);
//     harvesters.Tick(0.5);
//     if (const auto harvester = harvesters.TryGetSnapshot(key)) ... harvester->Cargo ...

#include <cstdint>
#include <functional>
#include <optional>
#include <string_view>
#include <vector>

#include "Base/SlotMap.h"
#include "Match/Picture/HarvesterSnapshot.h"
#include "Rules/Construction/BuildingRules.h"
#include "Rules/Harvesting/Docks.h"
#include "Rules/Harvesting/Fields.h"
#include "Rules/Harvesting/IHarvesterMotion.h"

namespace Ordovan::Rules {

using namespace Match;

class HarvesterRules {
public:
    HarvesterRules(EconomyRules& economy, const BuildingRules& buildings, IHarvesterMotion& motion)
        : authority_(economy.Authority()),
          economy_(economy),
          buildings_(buildings),
          motion_(motion),
          fields_(economy, motion, detours_),
          docks_(economy.Occupancy(), motion) {}

    std::size_t HarvesterCount() const { return tracked_.Size(); }

    /// Cargo for each unit of crystal taken from a cell.
    std::function<double(int cellX, int cellZ)> CellValueMultiplier = [](int, int) { return 1; };
    /// Called whenever somebody unloads crystal.
    std::function<void(std::int64_t owner, double amount)> DepositHook = [](std::int64_t, double) {};
    /// Whether a harvester should stay for now where it was sent: there is a wreck to salvage, or somebody repairs it.
    std::function<bool(const EntityState& harvester)> HasToStay = [](const EntityState&) { return false; };
    /// The nearest place that none of those reaches who shoot at a harvester; none when nobody does, or reaches less.
    std::function<std::optional<WorldPosition>(const EntityState& harvester)> FindShelter = [](const EntityState&) {
        return std::nullopt;
    };
    /// Has whoever could shoot at a harvester at that place driven off, and answers how bad it is there now; none when
    /// its side doesn't see the place.
    std::function<std::optional<Threat>(const EntityState& harvester, const WorldPosition& place)> Secure =
        [](const EntityState&, const WorldPosition&) { return std::nullopt; };
    /// Whether a harvester that was told to stop, or sent where there is no work, stays until its next order. Otherwise
    /// it goes back to work after a moment.
    bool WaitsForOrders = true;

    /// Puts a harvester to work, which also happens by itself with the next tick. False when the unit is no harvester,
    /// or works already.
    bool TryRegisterHarvester(const EntityKey& unit);
    /// The player has sent this harvester somewhere: it goes back to work, or waits, when it arrives.
    void NotifyManualMove(const EntityKey& unit, const WorldPosition& target);
    /// It has only been called along with an army: once there, it goes back to work.
    void NotifyCalledAlong(const EntityKey& unit);
    /// The player has told it to stop.
    void NotifyStop(const EntityKey& unit);
    /// It works on the crystal around `place` first, if there is any.
    void Assign(const EntityKey& unit, const WorldPosition& place);
    /// Sends it home at once: to a refinery, else to a construction yard.
    void TurboEscape(const EntityKey& unit);

    void Tick(double dt);

    std::optional<HarvesterSnapshot> TryGetSnapshot(const EntityKey& unit) const;
    /// All harvesters at work, by id.
    std::vector<HarvesterSnapshot> SnapshotHarvesters() const;

    /// Where a harvester that comes from `from` unloads.
    WorldPosition GetDockingPoint(const BuildingSnapshot& refinery, const WorldPosition& from) const {
        return docks_.PlaceAt(refinery, from);
    }

private:
    /// How far a harvester looks for work where its player has sent it, in world units.
    static constexpr double NearbyField = 32;
    /// Seconds until one that has found nothing to do looks again.
    static constexpr double WaitForWork = 4;

    /// What its player has sent a harvester somewhere for: crystal, other work such as a wreck, or just to be there.
    enum class Purpose { Place, Work, Crystal };
    struct Errand {
        Purpose For = Purpose::Place;
        /// Where the harvester was when it got the order.
        WorldPosition From{};
        /// It is called along with an army, or sent out of fire, and goes back to work after a moment.
        bool IsBrief = false;
    };

    /// Why a harvester doesn't look for work: it stays where its player has sent it until it gets a new order or is
    /// full, where it was stopped until it gets a new order, or beside a wreck or a depot until that is done with.
    enum class Hold { None, Sent, Stopped, Busy };

    struct Harvester {
        std::int64_t Owner = 0;
        HarvesterState State = HarvesterState::Idle;
        double Cargo = 0;
        double Capacity = 0;
        /// Crystal a second.
        double HarvestRate = 0;
        std::optional<CellCoordinate> Field{};
        std::optional<EntityKey> Refinery{};
        /// Until it is there.
        HarvesterRules::Errand Errand{};
        /// Where the harvester last took crystal that it was sent to.
        std::optional<WorldPosition> Workplace{};
        HarvesterRules::Hold Hold = HarvesterRules::Hold::None;
        double WaitSeconds = 0;
        /// Where it drives first on its way.
        WorldPosition NextStop{};
        /// Seconds since the harvester last came nearer to that, and its distance from there then.
        double SecondsAstray = 0;
        double StopDistance = 0;
        /// Crystal that it could not get to; forgotten once it finds some.
        std::vector<CellCoordinate> OutOfReach{};
        FireAlarm Alarm{};

        bool IsFull() const { return Cargo >= Capacity - 0.01; }
    };

    bool Register(const EntityState& unit);
    /// The record of a living harvester, new if need be.
    Harvester* FindOrRegister(const EntityKey& unit);
    void LookForBuildings();

    static HarvesterSnapshot Describe(const EntityKey& unit, const Harvester& harvester);

    /// Whoever takes much harm at its work drives home, or out of the fire if it is there. It comes back later.
    void HeedFire(Harvester& harvester, const EntityState& unit);

    // The round, in its order
    void Step(Harvester& harvester, const EntityState& unit, double dt);
    void FindWork(Harvester& harvester, const EntityState& unit);
    void DriveToField(Harvester& harvester, const EntityState& unit, double dt);
    void Harvest(Harvester& harvester, const EntityState& unit, double dt);
    void DriveHome(Harvester& harvester, const EntityState& unit);
    void Unload(Harvester& harvester, const EntityState& unit, double dt);

    /// Sends it to the nearest crystal or, where there is none, home with what it has. False when it has nothing.
    bool TryKeepBusy(Harvester& harvester, const EntityState& unit);
    /// The way to that crystal leads past a refinery, or nearly so.
    bool PaysToUnloadFirst(const Harvester& harvester, const EntityState& unit, CellCoordinate field) const;
    void GoToField(Harvester& harvester, const EntityState& unit, CellCoordinate field);
    void Drive(Harvester& harvester, const EntityState& unit, const WorldPosition& to);
    void Rest(Harvester& harvester, const EntityKey& unit, double seconds = 0);
    void SetCargo(Harvester& harvester, EntityState unit, double cargo);

    // What its player wants
    /// It is needed elsewhere than at `place`.
    void BreakOff(Harvester& harvester, const WorldPosition& place);
    /// It has arrived where its player has sent it, and finds out what for.
    void EndManualMove(Harvester& harvester, const EntityState& unit);
    /// So near to one of its side's refineries that it was sent there.
    bool IsBesideRefinery(const Harvester& harvester, const EntityState& unit) const;
    /// Crystal grows there, or in a cell beside it, though somebody may have just taken it.
    bool IsField(const WorldPosition& place) const;
    /// The nearest where its player wants it to work; when nothing is left there, the nearest of all.
    std::optional<CellCoordinate> ChooseField(Harvester& harvester, const EntityState& unit);
    /// Its player has sent it to work around there.
    static bool IsAtWorkplace(const Harvester& harvester, const WorldPosition& place) {
        return harvester.Workplace && GroundDistance(*harvester.Workplace, place) <= NearbyField;
    }
    void WaitForOrders(Harvester& harvester, const EntityKey& unit, Hold hold);
    /// Sends it where its player wants it next, if it has done its work here.
    bool TryGoOn(const EntityState& unit);
    /// Its player wants it at other crystal, where it could do nothing as full as it is.
    bool HasToUnloadFirst(const Harvester& harvester, const EntityState& unit);

    MatchAuthority& authority_;
    EconomyRules& economy_;
    const BuildingRules& buildings_;
    IHarvesterMotion& motion_;
    SlotMap<EntityKey, Harvester> tracked_;
    Detours detours_;
    Fields fields_;
    Docks docks_;
};

}  // namespace Ordovan::Rules
