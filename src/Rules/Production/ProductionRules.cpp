#include "Rules/Production/ProductionRules.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "Definitions/ModeDefinitions.h"
#include "Rules/Production/UnitExits.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
namespace {

/// Units that leave one building in one step.
constexpr int MaxSpawnsPerStep = 8;

}  // namespace

ProductionRulesOptions ProductionRulesOptions::FromMode(MatchKind kind, std::string aiDifficulty) {
    ProductionRulesOptions options{.AiDifficulty = std::move(aiDifficulty)};
    if (kind == MatchKind::Sandbox) {
        options.UnitLimit = ModeDefinitions::Sandbox.UnitLimit;
        options.IsSandbox = true;
    } else if (kind == MatchKind::Blitz) {
        options.ProductionSpeedMultiplier = ModeDefinitions::Blitz.ProductionSpeed;
    }
    return options;
}

ProductionRules::ProductionRules(EconomyRules& economy, BuildingRules& buildings, const TransportRules& transports,
                                 IProductionSpawnSink& spawnSink, const ProductionRulesOptions& options)
    : authority_(economy.Authority()),
      economy_(economy),
      buildings_(buildings),
      transports_(transports),
      spawnSink_(spawnSink),
      options_(options) {}

SafeRefusal ProductionRules::Validate(const CommandExecution& execution) {
    const CommandPayload& payload = execution.Request.Payload;
    const auto building = buildings_.TryGetBuildingSnapshot(*TargetOf(payload));
    if (!building) {
        return SafeRefusal::ProducerUnavailable;
    }
    if (const auto* order = std::get_if<Payload::Production>(&payload)) {
        return CheckProduce(building->Owner, *building, order->UnitType);
    }
    if (const auto* order = std::get_if<Payload::Cancellation>(&payload)) {
        const Queue* queue = queues_.Find(building->Key);
        return queue && FindCancelled(*queue, *order) ? SafeRefusal::None : SafeRefusal::ProducerUnavailable;
    }
    return building->IsBuilt ? SafeRefusal::None : SafeRefusal::ProducerUnavailable;
}

void ProductionRules::Commit(const CommandExecution& execution) {
    const CommandPayload& payload = execution.Request.Payload;
    if (const auto* order = std::get_if<Payload::Production>(&payload)) {
        Enqueue(execution.Actor->Owner(), *order);
    } else if (const auto* cancellation = std::get_if<Payload::Cancellation>(&payload)) {
        Cancel(execution.Actor->Owner(), *cancellation);
    } else {
        const auto& rally = std::get<Payload::BuildingAt>(payload);
        rallyPoints_[rally.Building] = rally.Position;
    }
}

SafeRefusal ProductionRules::CheckProduce(std::int64_t owner, const BuildingSnapshot& producer,
                                          std::string_view unitType) const {
    const UnitDefinition* unit = FactionCatalog::TryUnitFor(authority_.State(), owner, unitType);
    if (!producer.IsBuilt || !unit || !unit->IsProducedAt(producer.DefinitionId)) {
        return SafeRefusal::ProducerUnavailable;
    }
    if (!HasTechFor(owner, *unit)) {
        return SafeRefusal::MissingPrerequisites;
    }
    if (!HasRoomForUnits(1) || (unit->MaxPerOwner > 0 && CountOwn(owner, unitType) >= unit->MaxPerOwner)) {
        return SafeRefusal::UnitLimit;
    }
    return economy_.HasCredits(owner, unit->Cost) ? SafeRefusal::None : SafeRefusal::InsufficientCredits;
}

bool ProductionRules::HasTechFor(std::int64_t owner, const UnitDefinition& unit) const {
    const auto has = [&](std::string_view building) { return buildings_.HasFinished(owner, building); };
    return buildings_.HasTechUnlockFor(owner) || (has(unit.ProducedAt) && std::ranges::all_of(unit.Prerequisites, has));
}

int ProductionRules::CountUnits() const {
    const auto entities = authority_.State().SnapshotEntities();
    const auto isUnit = [](const EntityState& entity) {
        return entity.Key.Kind == EntityKind::Unit && entity.IsAlive();
    };
    return static_cast<int>(std::ranges::count_if(*entities, isUnit)) + transports_.Count();
}

bool ProductionRules::HasRoomForUnits(int more) const {
    return !options_.UnitLimit || CountUnits() + more <= *options_.UnitLimit;
}

int ProductionRules::CountOwn(std::int64_t owner, std::string_view unitType) const {
    const MatchState& state = authority_.State();
    const auto entities = state.SnapshotEntities();
    auto count = std::ranges::count_if(*entities, [&](const EntityState& entity) {
        return entity.Key.Kind == EntityKind::Unit && entity.IsAlive() && entity.Owner == owner &&
               entity.DefinitionId == unitType;
    });
    for (const auto& [building, queue] : queues_) {
        const auto producer = state.TryGetEntity(building);
        if (producer && producer->Owner == owner) {
            count += std::ranges::count_if(queue, [&](const Item& item) { return item.UnitType == unitType; });
        }
    }
    return static_cast<int>(count);
}

std::optional<std::size_t> ProductionRules::FindCancelled(const Queue& queue,
                                                          const Payload::Cancellation& cancellation) {
    if (!cancellation.QueueIndex || cancellation.UnitType.empty()) {
        return queue.size() - 1;
    }
    // The queue may have moved on since the player saw it: the item of that type nearest to where it was.
    const std::int64_t wanted = *cancellation.QueueIndex - 1;
    std::optional<std::size_t> nearest;
    for (std::size_t place = 0; place < queue.size(); ++place) {
        const auto distance = [&](std::size_t at) { return std::abs(static_cast<std::int64_t>(at) - wanted); };
        if (queue[place].UnitType == cancellation.UnitType && (!nearest || distance(place) < distance(*nearest))) {
            nearest = place;
        }
    }
    return nearest;
}

void ProductionRules::Enqueue(std::int64_t owner, const Payload::Production& order) {
    const UnitDefinition& unit = *FactionCatalog::TryUnitFor(authority_.State(), owner, order.UnitType);
    economy_.RemoveCredits(owner, unit.Cost);
    double seconds = unit.BuildTime / options_.ProductionSpeedMultiplier;
    const AIHandicap* handicap = GameDefinition::Default.TryHandicap(options_.AiDifficulty);
    if (handicap && authority_.State().FindPlayer(owner)->Namespace == ActorNamespace::Ai) {
        seconds *= handicap->BuildTimeMultiplier;
    }
    Queue* queue = queues_.Find(order.Building);
    (queue ? *queue : queues_.Set(order.Building, {})).push_back({unit.Id, seconds, seconds});
}

void ProductionRules::Cancel(std::int64_t owner, const Payload::Cancellation& cancellation) {
    Queue& queue = *queues_.Find(cancellation.Building);
    const auto place = queue.begin() + static_cast<std::ptrdiff_t>(*FindCancelled(queue, cancellation));
    const Item item = *place;
    queue.erase(place);
    if (queue.empty()) {
        queues_.Remove(cancellation.Building);
    }
    const bool isFullyRefunded = item.TotalTime <= 0 || (item.BlockedByCapacity && options_.IsSandbox);
    const double share = isFullyRefunded ? 1 : item.TimeRemaining / item.TotalTime;
    economy_.Refund(owner,
                    std::floor(FactionCatalog::TryUnitFor(authority_.State(), owner, item.UnitType)->Cost * share));
}

void ProductionRules::Tick(double dt) {
    Reconcile();
    UnitExits exits(authority_.State(), economy_, buildings_.SnapshotBuildings());
    SpawnCompanions(exits);
    for (const EntityKey& building : queues_.Keys()) {
        Advance(building, dt, exits);
    }
}

void ProductionRules::SpawnCompanions(UnitExits& exits) {
    for (const BuildingSnapshot& building : buildings_.TakeCompleted()) {
        if (!BuildingDefinitions::Get(building.DefinitionId).SpawnsUnit.Empty()) {
            companionsDue_.push_back(building.Key);
        }
    }
    std::erase_if(companionsDue_, [&](const EntityKey& key) {
        const auto building = buildings_.TryGetBuildingSnapshot(key);
        if (!building) {
            return true;
        }
        const Name companion = BuildingDefinitions::Get(building->DefinitionId).SpawnsUnit;
        const auto unit = TrySpawn(*building, companion, exits);
        if (unit) {
            Announce(*unit, *building, companion, exits);
        }
        return unit.has_value();
    });
}

void ProductionRules::Advance(const EntityKey& building, double dt, UnitExits& exits) {
    const auto producer = buildings_.TryGetBuildingSnapshot(building);
    Queue* queue = queues_.Find(building);
    if (!producer || !queue) {
        return;
    }
    const double power = economy_.GetEnergyMultiplier(producer->Owner);
    const bool isInstant = buildings_.IsInstantFor(producer->Owner);
    if (isInstant && power <= 0) {
        return;
    }
    // What the front item doesn't need goes to the next ones.
    double time = isInstant ? std::numeric_limits<double>::infinity() : power * dt;
    for (Item& item : *queue) {
        const double spent = std::min(item.TimeRemaining, time);
        item.TimeRemaining -= spent;
        time -= spent;
    }
    for (int spawned = 0; spawned < MaxSpawnsPerStep && SpawnFront(*producer, exits); ++spawned) {
    }
}

bool ProductionRules::SpawnFront(const BuildingSnapshot& producer, UnitExits& exits) {
    Queue* queue = queues_.Find(producer.Key);
    if (!queue || queue->front().TimeRemaining > 0) {
        return false;
    }
    const Name unitType = queue->front().UnitType;
    const auto unit = TrySpawn(producer, unitType, exits);
    if (!unit) {
        queue->front().BlockedByCapacity = true;
        return false;
    }
    queue->erase(queue->begin());
    if (queue->empty()) {
        queues_.Remove(producer.Key);
    }
    Announce(*unit, producer, unitType, exits);
    return true;
}

std::optional<EntityKey> ProductionRules::TrySpawn(const BuildingSnapshot& producer, Name unitType, UnitExits& exits) {
    if (!HasRoomForUnits(1)) {
        return std::nullopt;
    }
    const UnitDefinition& unit = *FactionCatalog::TryUnitFor(authority_.State(), producer.Owner, unitType);
    const WorldPosition exit = exits.ExitOf(producer, unit);
    const auto key = authority_.TryAddEntity(EntityKind::Unit, unitType, producer.Owner, exit, unit.Hp, unit.Hp);
    if (key) {
        exits.Add(unit, exit);
    }
    return key;
}

void ProductionRules::Announce(const EntityKey& unit, const BuildingSnapshot& producer, Name unitType,
                               const UnitExits& exits) {
    const auto rallyPoint = rallyPoints_.find(producer.Key);
    spawnSink_.OnUnitSpawned(
        unit, producer.Key,
        exits.GatheringPlace(producer, UnitDefinitions::Get(unitType),
                             authority_.State().TryGetEntity(unit).value().Position,
                             rallyPoint == rallyPoints_.end() ? std::nullopt : std::optional(rallyPoint->second)));
}

void ProductionRules::Reconcile() {
    for (const EntityKey& building : queues_.Keys()) {
        if (!buildings_.TryGetBuildingSnapshot(building)) {
            queues_.Remove(building);
        }
    }
}

void ProductionRules::Forget(const EntityKey& building) {
    queues_.Remove(building);
    rallyPoints_.erase(building);
}

std::optional<ProductionQueueSnapshot> ProductionRules::TryGetSnapshot(const EntityKey& building) const {
    const auto producer = buildings_.TryGetBuildingSnapshot(building);
    return producer && producer->IsBuilt ? std::optional(Describe(building)) : std::nullopt;
}

std::vector<ProductionQueueSnapshot> ProductionRules::SnapshotAll() const {
    std::vector<ProductionQueueSnapshot> snapshots;
    for (const BuildingSnapshot& building : buildings_.SnapshotBuildings()) {
        if (building.IsBuilt) {
            snapshots.push_back(Describe(building.Key));
        }
    }
    return snapshots;
}

ProductionQueueSnapshot ProductionRules::Describe(const EntityKey& building) const {
    ProductionQueueSnapshot snapshot{.BuildingKey = building};
    if (const auto rallyPoint = rallyPoints_.find(building); rallyPoint != rallyPoints_.end()) {
        snapshot.RallyPoint = rallyPoint->second;
    }
    if (const Queue* queue = queues_.Find(building)) {
        for (const Item& item : *queue) {
            const double progress = item.TotalTime <= 0 ? 1 : 1 - item.TimeRemaining / item.TotalTime;
            snapshot.Items.push_back(
                {item.UnitType, item.TimeRemaining, item.TotalTime, progress, item.BlockedByCapacity});
        }
    }
    return snapshot;
}

}  // namespace Ordovan::Rules
