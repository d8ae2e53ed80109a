#pragma once

// Buildings train units: each producer has one queue, paid in full when an item joins it, and the front item is in
// work. Finished units leave by a free exit and go to the building's rally point.
//
//     ProductionRules production(economy, buildings, transports, arrivals, options);
//     router.RegisterHandler(CommandKind::ProduceUnit, production);
//     production.Tick(1);

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "Base/SlotMap.h"
#include "Match/Picture/ProductionSnapshot.h"
#include "Rules/Construction/BuildingRules.h"
#include "Rules/Transport/TransportRules.h"

namespace Ordovan::Rules {

using namespace Match;

class UnitExits;

/// Takes care of new units: their first orders and whoever wants to know of them.
class IProductionSpawnSink {
public:
    virtual ~IProductionSpawnSink() = default;
    /// `producer` trained the unit, or brought it along when it was finished. `rally` is where the unit should gather.
    virtual void OnUnitSpawned(const EntityKey& unit, const EntityKey& producer, const WorldPosition& rally) = 0;
};

struct ProductionRulesOptions {
    /// How fast units are trained, as a multiple of the usual speed.
    double ProductionSpeedMultiplier = 1;
    /// The most units that the match may hold, of all owners together and with those who ride in transports.
    std::optional<int> UnitLimit{};
    /// A finished unit that finds no room gives its whole price back when cancelled.
    bool IsSandbox = false;
    std::string AiDifficulty = "normal";

    static ProductionRulesOptions FromMode(MatchKind kind, std::string aiDifficulty = "normal");
};

class ProductionRules final : public ICommandHandler {
public:
    ProductionRules(EconomyRules& economy, BuildingRules& buildings, const TransportRules& transports,
                    IProductionSpawnSink& spawnSink, const ProductionRulesOptions& options = {});

    SafeRefusal Validate(const CommandExecution& execution) override;
    void Commit(const CommandExecution& execution) override;

    /// Living units of everybody, also those that ride in transports.
    int CountUnits() const;
    /// Whether the limit of the match allows so many more.
    bool HasRoomForUnits(int more) const;

    void Tick(double dt);
    /// Drops the queues of buildings that are gone, without refund.
    void Reconcile();
    /// The building is lost or has a new owner: its queue is gone without refund, and so is its rally point.
    void Forget(const EntityKey& building);

    /// The queue of one building; none when it is unknown or unfinished.
    std::optional<ProductionQueueSnapshot> TryGetSnapshot(const EntityKey& building) const;
    /// The queues of all finished buildings, also of those that produce nothing, by the building's id.
    std::vector<ProductionQueueSnapshot> SnapshotAll() const;

private:
    struct Item {
        Name UnitType;
        double TimeRemaining = 0;
        double TotalTime = 0;
        bool BlockedByCapacity = false;
    };
    /// The work of one building, never empty: a building without work has no queue.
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

    MatchAuthority& authority_;
    EconomyRules& economy_;
    BuildingRules& buildings_;
    const TransportRules& transports_;
    IProductionSpawnSink& spawnSink_;
    ProductionRulesOptions options_;
    SlotMap<EntityKey, Queue> queues_;
    /// Finished buildings whose unit still waits for room in the match.
    std::vector<EntityKey> companionsDue_;
    std::unordered_map<EntityKey, WorldPosition> rallyPoints_;
};

}  // namespace Ordovan::Rules
