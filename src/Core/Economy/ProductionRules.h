#pragma once

// Buildings train units: each producer has one queue, paid in full when an item joins it, and the front item is in
// work. Finished units leave by a free exit and go to the building's rally point.
//
//     ProductionRules production(economy, session, ProductionRulesOptions::FromMode(kind, "normal", sandboxOwner));
//     router.RegisterHandler(CommandKind::ProduceUnit, production);
//     router.RegisterHandler(CommandKind::CancelProduction, production);
//     router.RegisterHandler(CommandKind::SetRallyPoint, production);
//     production.Tick(1);

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "Base/Faults.h"
#include "Base/SlotMap.h"
#include "Core/Economy/EconomyRules.h"

namespace Ordovan::Core {

class UnitExits;

/// Takes care of new units: their first orders and whoever wants to know of them.
class IProductionSpawnSink {
public:
    virtual ~IProductionSpawnSink() = default;
    /// `producer` trained the unit, or brought it along when it was finished. `rally` is where the unit should gather.
    /// Production refuses commands during the call.
    virtual void OnUnitSpawned(const EntityKey& unit, const EntityKey& producer, const WorldPosition& rally) = 0;
};

struct ProductionRulesOptions {
    /// Above 0, up to 1000.
    double ProductionSpeedMultiplier = 1;
    BuildPrivileges Privileges{};
    /// Most units of all owners together, passengers included.
    std::optional<int> UnitLimit{};
    /// A finished unit that finds no room gives its whole price back when cancelled.
    bool IsSandbox = false;
    std::string AiDifficulty = "normal";

    static ProductionRulesOptions FromMode(MatchKind kind, std::string aiDifficulty = "normal",
                                           std::optional<std::int64_t> sandboxOwner = {});
    /// Throws ArgumentRangeError for values out of bounds.
    void Check() const;
};

struct ProductionItemSnapshot {
    Name UnitType;
    /// Both in seconds at full power.
    double TimeRemaining = 0;
    double TotalTime = 0;
    /// 0 to 1.
    double ProgressFraction = 0;
    /// Was finished once and found no room.
    bool BlockedByCapacity = false;

    bool operator==(const ProductionItemSnapshot&) const = default;
};

struct ProductionQueueSnapshot {
    EntityKey BuildingKey;
    /// The first is in work.
    std::vector<ProductionItemSnapshot> Items{};
    /// As the player set it.
    std::optional<WorldPosition> RallyPoint{};
    MatchStamp Stamp;

    bool operator==(const ProductionQueueSnapshot&) const = default;
};

class ProductionRules final : public ICommandHandler {
public:
    /// How many units of one owner ride in transports.
    using PassengerCount = std::function<int(std::int64_t owner)>;

    ProductionRules(EconomyRules& economy, IProductionSpawnSink& spawnSink, const ProductionRulesOptions& options = {},
                    PassengerCount passengerCount = {});

    const MatchAuthority& Authority() const { return match_.Authority(); }
    const MatchStamp& Stamp() const { return match_.Stamp(); }
    const ProductionRulesOptions& Options() const { return options_; }
    bool IsValid() const { return match_.IsValid() && economy_.IsValid(); }

    SafeRefusal Validate(const CommandExecution& execution) override;
    void Commit(const CommandExecution& execution) override;

    /// Living units of everybody, also those that ride in transports; none when nobody knows how many there are.
    std::optional<std::int64_t> CountUnits() const;
    /// Whether the limit of the match allows one more.
    bool HasRoomForUnit() const;

    bool IsInstantFor(std::int64_t owner) const { return options_.Privileges.IsInstantFor(owner); }
    bool HasTechUnlockFor(std::int64_t owner) const { return options_.Privileges.HasTechUnlockFor(owner); }
    bool CanSetSandboxPolicy(const MatchStamp& expected, std::int64_t owner) const;
    bool TrySetSandboxPolicy(const MatchStamp& expected, std::int64_t owner, bool unlockTech, bool instant);

    bool Tick(double dt);
    /// Drops the queues of buildings that are gone, without refund, and answers how many.
    int Reconcile();
    /// The building is lost or has a new owner: its queue is gone without refund, and so is its rally point.
    void Forget(const EntityKey& building);

    /// None for a building that is unknown or unfinished.
    std::optional<ProductionQueueSnapshot> TryGetSnapshot(const EntityKey& building) const;
    /// Every finished building, also those that produce nothing, by id.
    std::vector<ProductionQueueSnapshot> SnapshotAll() const;

    void Invalidate();

private:
    struct Item {
        Name UnitType;
        double TimeRemaining = 0;
        double TotalTime = 0;
        bool BlockedByCapacity = false;
    };
    /// Never empty: a building without work has none.
    using Queue = std::vector<Item>;

    SafeRefusal CheckProduce(std::int64_t owner, const BuildingSnapshot& producer, std::string_view unitType) const;
    bool HasTechFor(std::int64_t owner, const UnitDefinition& unit) const;
    /// Living and ordered.
    int CountOwn(std::int64_t owner, std::string_view unitType) const;
    /// The item that a cancellation means, if the queue has it.
    static std::optional<std::size_t> FindCancelled(const Queue& queue, const Payload::Cancellation& cancellation);

    void Enqueue(std::int64_t owner, const Payload::Production& order);
    void Cancel(std::int64_t owner, const Payload::Cancellation& cancellation);

    void SpawnCompanions(UnitExits& exits);
    void Advance(const EntityKey& building, double dt, UnitExits& exits);
    /// False when nothing is finished, or when there is no room for it.
    bool SpawnFront(const BuildingSnapshot& producer, UnitExits& exits);
    std::optional<EntityKey> TrySpawn(const BuildingSnapshot& producer, Name unitType, UnitExits& exits);
    void Announce(const EntityKey& unit, const BuildingSnapshot& producer, Name unitType, const UnitExits& exits);
    ProductionQueueSnapshot Describe(const EntityKey& building) const;

    MatchBinding match_;
    EconomyRules& economy_;
    IProductionSpawnSink& spawnSink_;
    ProductionRulesOptions options_;
    PassengerCount passengerCount_;
    SlotMap<EntityKey, Queue> queues_;
    std::unordered_map<EntityKey, WorldPosition> rallyPoints_;
    mutable Faults faults_{"OV Production"};
};

}  // namespace Ordovan::Core
