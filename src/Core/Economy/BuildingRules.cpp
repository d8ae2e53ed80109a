/*
 * Keeps the buildings of a match in step with its entities and lets them grow. An entity holds
 * owner and life, tracked_ adds type, footprint and progress, and snapshots join the two.
 * ConstructionTick first drops what is gone, then adds progress and queues finished keys in
 * completions_, which DrainCompletions turns into records. When the match binding is invalidated,
 * both stores are emptied.
 */
#include "Core/Economy/BuildingRules.h"

#include <algorithm>
#include <cmath>

#include "Base/Errors.h"
#include "Base/Text.h"
#include "Core/Economy/FactionCatalog.h"
#include "Definitions/ModeDefinitions.h"

namespace Ordovan::Core {

// Only Sandbox gets a building limit and only Blitz another speed; other kinds keep no limit and
// speed 1.
BuildingRulesOptions BuildingRulesOptions::FromMode(MatchKind kind, std::optional<std::int64_t> sandboxOwner) {
    BuildingRulesOptions options{.Privileges = BuildPrivileges::FromMode(kind, sandboxOwner)};
    if (kind == MatchKind::Sandbox) {
        options.BuildingLimit = ModeDefinitions::Sandbox.BuildingLimit;
    } else if (kind == MatchKind::Blitz) {
        options.ConstructionSpeedMultiplier = ModeDefinitions::Blitz.ConstructionSpeed;
    }
    return options;
}

void BuildingRulesOptions::Check() const {
    // Negated so that NaN fails as well; infinity is kept out by the upper bound.
    if (!(ConstructionSpeedMultiplier >= 0 && ConstructionSpeedMultiplier <= 1000)) {
        throw ArgumentRangeError("Construction speed multiplier must be finite, non-negative, and bounded.",
                                 "constructionSpeedMultiplier");
    }
    if (BuildingLimit && (*BuildingLimit < 1 || *BuildingLimit > CoreLimits::MaxEntities)) {
        throw ArgumentRangeError(
            FormatText("Building limit must be between 1 and {0}.", {ToText(CoreLimits::MaxEntities)}),
            "buildingLimit");
    }
    Privileges.Check();
}

BuildingRules::BuildingRules(MatchAuthority& authority, OccupancyGrid& occupancy, IBuildingBudget& budget,
                             const BuildingRulesOptions& options, CrystalTest isResourceCell)
    : match_(authority, [this] { Invalidate(); }),
      occupancy_(occupancy),
      budget_(budget),
      options_(options),
      isResourceCell_(std::move(isResourceCell)) {
    options_.Check();
    // Footprints are cells of this grid and positions belong to the match, so both must share
    // stamp, size and scale.
    RequireSameMatch(Stamp(), occupancy.Stamp(), "OccupancyGrid", "occupancy");
    const MatchState& state = match_.State();
    if (state.MapWidth() != occupancy.MapWidth() || state.MapHeight() != occupancy.MapHeight() ||
        state.GridSize() != occupancy.GridSize()) {
        throw ArgumentError("OccupancyGrid dimensions must match MatchState map dimensions.", "occupancy");
    }
}

bool BuildingRules::IsValid() const {
    return match_.IsValid() && occupancy_.IsValid();
}

bool BuildingRules::CanSetSandboxPolicy(const MatchStamp& expected, std::int64_t owner) const {
    return IsValid() && match_.CanSetSandboxPolicy(expected, options_.Privileges.SandboxOwner, owner);
}

bool BuildingRules::TrySetSandboxPolicy(const MatchStamp& expected, std::int64_t owner, bool unlockTech, bool instant) {
    if (!CanSetSandboxPolicy(expected, owner)) {
        return false;
    }
    // ConstructionTick asks IsInstantFor anew, so a change can also reach buildings already begun.
    options_.Privileges.UnlockAllTech = unlockTech;
    options_.Privileges.InstantBuild = instant;
    return true;
}

// The owner comes from the entity, so a transfer shows without touching tracked_.
BuildingSnapshot BuildingRules::Describe(const EntityState& entity, const TrackedBuilding& building) const {
    return {.Key = entity.Key,
            .DefinitionId = building.DefinitionId,
            .Owner = entity.Owner,
            .Team = match_.State().TeamOf(entity.Owner),
            .Footprint = building.Footprint,
            .IsBuilt = building.IsBuilt(),
            .BuildProgress = building.BuildProgress,
            .Stamp = Stamp()};
}

std::vector<BuildingSnapshot> BuildingRules::SnapshotBuildings() const {
    std::vector<BuildingSnapshot> snapshots;
    if (!IsValid()) {
        return snapshots;
    }
    snapshots.reserve(tracked_.Size());
    for (const auto& [key, building] : tracked_) {
        if (const auto entity = match_.State().TryGetLiving(key)) {
            snapshots.push_back(Describe(*entity, building));
        }
    }
    std::ranges::sort(snapshots, {}, [](const BuildingSnapshot& snapshot) { return snapshot.Key.Id; });
    return snapshots;
}

std::optional<BuildingSnapshot> BuildingRules::TryGetBuildingSnapshot(const EntityKey& key) const {
    const TrackedBuilding* building = IsValid() ? tracked_.Find(key) : nullptr;
    const auto entity = building ? match_.State().TryGetLiving(key) : std::nullopt;
    return entity ? std::optional(Describe(*entity, *building)) : std::nullopt;
}

bool BuildingRules::ConstructionTick(double dt) {
    if (!match_.CanStep(dt) || !IsValid()) {
        return false;
    }
    const auto change = match_.Change();
    // Has to come first: the loop below uses TryGetEntity without a check, which holds because
    // only living buildings are left. A dt of 0 does no more than this.
    Reconcile();
    if (dt == 0) {
        return true;
    }
    for (auto& [key, building] : tracked_) {
        if (building.IsBuilt()) {
            continue;
        }
        const std::int64_t owner = match_.State().TryGetEntity(key)->Owner;
        // Looked up by the present owner's faction, so a transfer may change the build time.
        const BuildingDefinition& definition =
            FactionDefinitions::Building(FactionCatalog::FactionOf(match_.State(), owner), building.DefinitionId);
        const bool isInstant = IsInstantFor(owner) || definition.BuildTime <= 0;
        // BuildTime is above 0 wherever it divides, as other buildings are instant. With BuildTime
        // 10, speed 2 and dt 0.1 a tick adds 0.02, which makes 50 ticks.
        building.BuildProgress += isInstant ? 1 : options_.ConstructionSpeedMultiplier * dt / definition.BuildTime;
        // Many small steps don't add up to exactly 1.
        if (building.BuildProgress >= 0.999999999) {
            // IsBuilt compares with 1, so the exact value keeps later ticks from counting and
            // queueing it again.
            building.BuildProgress = 1;
            completions_.push_back(key);
        }
    }
    return true;
}

int BuildingRules::Reconcile() {
    if (!IsValid()) {
        return 0;
    }
    // Collected first, since Forget removes from tracked_, which the loop is walking.
    std::vector<EntityKey> gone;
    for (const auto& [key, building] : tracked_) {
        if (!match_.State().TryGetLiving(key)) {
            gone.push_back(key);
        }
    }
    for (const EntityKey& key : gone) {
        Forget(key);
    }
    return static_cast<int>(gone.size());
}

// The key must be tracked. The footprint is released before the entry that holds it is removed,
// and a completion not yet drained is dropped, so a lost building yields no record.
void BuildingRules::Forget(const EntityKey& key) {
    occupancy_.TryReleaseFootprint(Stamp(), tracked_.Find(key)->Footprint, key.Id);
    tracked_.Remove(key);
    std::erase(completions_, key);
}

bool BuildingRules::TryTransferOwnership(const MatchStamp& expected, const EntityKey& key, std::int64_t expectedOwner,
                                         std::int64_t newOwner) {
    if (match_.IsChanging() || !IsValid() || !match_.IsCurrent() || expected != Stamp() ||
        match_.State().TeamOf(newOwner) == 0 || expectedOwner == newOwner || !tracked_.Contains(key)) {
        return false;
    }
    // Changes only the entity's owner; progress and a queued completion stay, and DrainCompletions
    // will name the new owner.
    auto entity = match_.State().TryGetLiving(key);
    if (!entity || entity->Owner != expectedOwner) {
        return false;
    }
    entity->Owner = newOwner;
    return Authority().TryUpdateEntity(*entity);
}

bool BuildingRules::DestroyBuilding(const EntityKey& key) {
    if (match_.IsChanging() || !IsValid() || !tracked_.Contains(key)) {
        return false;
    }
    Forget(key);
    Authority().RemoveEntity(key);
    return true;
}

std::vector<BuildingCompletionRecord> BuildingRules::DrainCompletions(int budget) {
    if (budget < 1 || budget > CoreLimits::MaxDrain) {
        throw ArgumentRangeError("budget");
    }
    std::vector<BuildingCompletionRecord> records;
    // The budget counts queue entries, not records: with 3 keys, one of them dead, a budget of 3
    // returns 2 records and empties the queue.
    for (; budget > 0 && !completions_.empty(); --budget) {
        if (const auto building = TryGetBuildingSnapshot(completions_.front())) {
            records.push_back({building->Key, building->DefinitionId, building->Owner, building->Team, Stamp()});
        }
        completions_.pop_front();
    }
    return records;
}

// Clears only what is kept here; the grid is not touched.
void BuildingRules::Invalidate() {
    if (match_.Invalidate()) {
        tracked_.Clear();
        completions_.clear();
    }
}

}  // namespace Ordovan::Core
