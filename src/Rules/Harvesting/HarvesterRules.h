#pragma once

// Harvesters work by themselves: each drives to the nearest crystal, fills up, unloads at the nearest refinery of its
// owner and starts over. Orders of the player, wrecks to salvage and the escape ability interrupt the round.
//
//     HarvesterRules harvesters(economy, buildings, unitOrders);
//     harvesters.Tick(0.5);
//     if (const auto harvester = harvesters.TryGetSnapshot(key)) ... harvester->Cargo ...

#include <cstdint>
#include <functional>
#include <limits>
#include <optional>
#include <string_view>
#include <vector>

#include "Base/SlotMap.h"
#include "Match/Picture/HarvesterSnapshot.h"
#include "Rules/Construction/BuildingRules.h"

namespace Ordovan::Rules {

using namespace Match;

/// How harvesters get around: the unit orders move them.
class IHarvesterMotion {
public:
    virtual ~IHarvesterMotion() = default;
    /// Whether the unit is on its way somewhere. False once it has arrived, given up or been stopped.
    virtual bool HasMoveTarget(const EntityKey& unit) const = 0;
    virtual void RequestMove(const EntityKey& unit, const WorldPosition& target) = 0;
    virtual void Stop(const EntityKey& unit) = 0;
    /// For how many seconds the unit has tried to move and made no progress.
    virtual double StuckSeconds(const EntityKey& unit) const = 0;
    /// Whether there is a way between the two places. None when nobody knows, which counts as yes.
    virtual std::optional<bool> IsReachable(const WorldPosition& from, const WorldPosition& to) const = 0;
};

class HarvesterRules {
public:
    HarvesterRules(EconomyRules& economy, const BuildingRules& buildings, IHarvesterMotion& motion)
        : authority_(economy.Authority()), economy_(economy), buildings_(buildings), motion_(motion) {}

    std::size_t HarvesterCount() const { return tracked_.Size(); }

    /// Cargo for each unit of crystal taken from a cell.
    std::function<double(int cellX, int cellZ)> CellValueMultiplier = [](int, int) { return 1; };
    /// Called whenever somebody unloads crystal.
    std::function<void(std::int64_t owner, double amount)> DepositHook = [](std::int64_t, double) {};
    /// Whether a harvester that was sent here should stay, because there is a wreck to salvage.
    std::function<bool(const WorldPosition& position)> HoldForSalvage = [](const WorldPosition&) { return false; };

    /// Puts a harvester to work, which also happens by itself with the next tick: around `workplace`, as long as there
    /// is crystal. False when the unit is no harvester, or works already.
    bool TryRegisterHarvester(const EntityKey& unit, const std::optional<WorldPosition>& workplace = {});
    /// The player has sent this harvester somewhere: it works there, or waits, when it arrives.
    void NotifyManualMove(const EntityKey& unit);
    /// The player has stopped it: it stays until its next order.
    void NotifyStop(const EntityKey& unit);
    /// Sends it home at once: to a refinery, else to a construction yard, where it waits.
    void TurboEscape(const EntityKey& unit);
    /// The wreck that it waited for is gone.
    void ReleaseManualHold(const EntityKey& unit);

    /// Whether a harvester that was stopped, or sent where there is no work, stays until its next order. Otherwise it
    /// goes back to work after a moment.
    bool WaitsForOrders = true;

    void Tick(double dt);

    std::optional<HarvesterSnapshot> TryGetSnapshot(const EntityKey& unit) const;
    /// All harvesters at work, by id.
    std::vector<HarvesterSnapshot> SnapshotHarvesters() const;

    /// Where a harvester that comes from `from` unloads: a little outside the refinery, on the side that it comes from.
    WorldPosition GetDockingPoint(const BuildingSnapshot& refinery, const WorldPosition& from) const;

private:
    static constexpr std::string_view RefineryId = "Refinery";

    /// It waits where it was sent until it is full, where it was stopped, or beside a wreck until that is gone.
    enum class Hold : std::int32_t { None, Sent, Stopped, Salvage };

    struct Harvester {
        std::int64_t Owner = 0;
        HarvesterState State = HarvesterState::Idle;
        double Cargo = 0;
        double Capacity = 0;
        /// Crystal a second.
        double HarvestRate = 0;
        std::optional<CellCoordinate> Field{};
        std::optional<EntityKey> Refinery{};
        /// Where its player has sent it to work.
        std::optional<WorldPosition> Workplace{};
        /// While it is sent somewhere, what it does there without work.
        HarvesterRules::Hold Hold = HarvesterRules::Hold::None;
        double WaitSeconds = 0;
        /// Seconds since the harvester last came nearer to its field, and its distance from the field then.
        double SecondsAstray = 0;
        double FieldDistance = 0;
        /// Crystal that it could not get to; forgotten once it finds some.
        std::vector<CellCoordinate> OutOfReach{};

        bool IsFull() const { return Cargo >= Capacity - 0.01; }
    };

    bool Register(const EntityState& unit, const std::optional<WorldPosition>& workplace = {});
    /// The record of a living harvester, new if need be.
    Harvester* FindOrRegister(const EntityKey& unit);

    static HarvesterSnapshot Describe(const EntityKey& unit, const Harvester& harvester);

    void Step(Harvester& harvester, const EntityState& unit, double dt);
    void EndManualMove(Harvester& harvester, const EntityState& unit);
    void FindWork(Harvester& harvester, const EntityState& unit);
    void DriveToField(Harvester& harvester, const EntityState& unit, double dt);
    void Harvest(Harvester& harvester, const EntityState& unit, double dt);
    void DriveHome(Harvester& harvester, const EntityState& unit);
    void Unload(Harvester& harvester, const EntityState& unit, double dt);

    double DistanceTo(CellCoordinate field, const EntityState& unit) const;
    /// Sends it to the nearest crystal where its player wants it, else to the nearest anywhere, else home with what it
    /// has. False when it has nothing.
    bool TryKeepBusy(Harvester& harvester, const EntityState& unit);
    void GoToField(Harvester& harvester, const EntityState& unit, CellCoordinate field);
    void Rest(Harvester& harvester, const EntityState& unit, double seconds = 0);
    void SetCargo(Harvester& harvester, EntityState unit, double cargo);

    /// The crystal nearest to `place`, and within `reach` of it, to which a way leads.
    std::optional<CellCoordinate> FindField(const Harvester& harvester, const EntityState& unit,
                                            const WorldPosition& place,
                                            double reach = std::numeric_limits<double>::infinity());
    /// Crystal lies there, and no wreck on it. Where something has been built on it, it is gone for good.
    bool IsUsable(CellCoordinate field);

    void LookForFields();
    void LookForHomes();
    /// The owner's nearest one; `chosen` as long as it stands and can be reached.
    const BuildingSnapshot* FindHome(std::string_view type, const EntityState& unit,
                                     const std::optional<EntityKey>& chosen = {}) const;

    MatchAuthority& authority_;
    EconomyRules& economy_;
    const BuildingRules& buildings_;
    IHarvesterMotion& motion_;
    SlotMap<EntityKey, Harvester> tracked_;
    /// Finished refineries and construction yards, as LookForHomes last found them.
    std::vector<BuildingSnapshot> homes_;
    /// All crystal as this step began, and for each cell of the map whether a harvester works there.
    SharedList<ResourceCellSnapshot> fields_;
    std::vector<bool> taken_;
};

}  // namespace Ordovan::Rules
