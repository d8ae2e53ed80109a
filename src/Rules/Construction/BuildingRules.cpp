/*
 * Tracks each building's type, footprint and progress, while its owner and life stay in the match
 * state. ConstructionTick first drops the dead, then lets the rest grow and notes those that
 * finish; TakeCompleted hands these out once. Between ticks a dead building may still be tracked
 * and hold its ground, so snapshots also ask the state whether it lives.
 */
#include "Rules/Construction/BuildingRules.h"

#include <algorithm>
#include <utility>

#include "Definitions/ModeDefinitions.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {

BuildingRulesOptions BuildingRulesOptions::FromMode(MatchKind kind, std::optional<std::int64_t> sandboxOwner) {
    BuildingRulesOptions options{.Privileges = BuildPrivileges::FromMode(kind, sandboxOwner)};
    if (kind == MatchKind::Sandbox) {
        options.BuildingLimit = ModeDefinitions::Sandbox.BuildingLimit;
    } else if (kind == MatchKind::Blitz) {
        options.ConstructionSpeedMultiplier = ModeDefinitions::Blitz.ConstructionSpeed;
    }
    return options;
}

BuildingRules::BuildingRules(EconomyRules& economy, const BuildingRulesOptions& options)
    : economy_(economy), authority_(economy.Authority()), grid_(economy.Occupancy()), options_(options) {}

void BuildingRules::SetPrivileges(bool unlockTech, bool instant) {
    // SandboxOwner stays as it was, so the new privileges go to the same player as before, or to
    // everybody if there is none.
    options_.Privileges.UnlockAllTech = unlockTech;
    options_.Privileges.InstantBuild = instant;
}

BuildingSnapshot BuildingRules::Describe(const EntityState& entity, const TrackedBuilding& building) const {
    return {.Key = entity.Key,
            .DefinitionId = building.DefinitionId,
            .Owner = entity.Owner,
            .Team = authority_.State().TeamOf(entity.Owner),
            .Footprint = building.Footprint,
            .IsBuilt = building.IsBuilt(),
            .BuildProgress = building.BuildProgress};
}

bool BuildingRules::IsFinished(const EntityKey& key) const {
    const TrackedBuilding* building = tracked_.Find(key);
    return building && building->IsBuilt() && authority_.State().TryGetLiving(key);
}

std::vector<BuildingSnapshot> BuildingRules::SnapshotBuildings() const {
    std::vector<BuildingSnapshot> snapshots;
    snapshots.reserve(tracked_.Size());
    for (const auto& [key, building] : tracked_) {
        if (const auto entity = authority_.State().TryGetLiving(key)) {
            snapshots.push_back(Describe(*entity, building));
        }
    }
    // The order matters to callers: AiWorldView takes the first fitting building that it meets.
    std::ranges::sort(snapshots, {}, [](const BuildingSnapshot& snapshot) { return snapshot.Key.Id; });
    return snapshots;
}

std::optional<BuildingSnapshot> BuildingRules::TryGetBuildingSnapshot(const EntityKey& key) const {
    const TrackedBuilding* building = tracked_.Find(key);
    const auto entity = building ? authority_.State().TryGetLiving(key) : std::nullopt;
    return entity ? std::optional(Describe(*entity, *building)) : std::nullopt;
}

void BuildingRules::ConstructionTick(double dt) {
    // Must come first: the loop dereferences the entity of each unfinished building without a
    // check.
    Reconcile();
    for (auto& [key, building] : tracked_) {
        if (building.IsBuilt()) {
            continue;
        }
        const std::int64_t owner = authority_.State().TryGetEntity(key)->Owner;
        const BuildingDefinition& definition =
            FactionDefinitions::Building(FactionCatalog::FactionOf(authority_.State(), owner), building.DefinitionId);
        const bool isInstant = IsInstantFor(owner) || definition.BuildTime <= 0;
        // Progress is a share of the whole: with a BuildTime of 10, a multiplier of 2 and a dt of
        // 0.1, each tick adds 0.02, so 50 ticks finish it. Instant ones avoid the division, which
        // a BuildTime of 0 would break.
        building.BuildProgress += isInstant ? 1 : options_.ConstructionSpeedMultiplier * dt / definition.BuildTime;
        // Many small steps don't add up to exactly 1.
        if (building.BuildProgress >= 0.999999999) {
            building.BuildProgress = 1;
            completed_.push_back(key);
        }
    }
}

void BuildingRules::Reconcile() {
    for (const EntityKey& key : tracked_.Keys()) {
        if (!authority_.State().TryGetLiving(key)) {
            Forget(key);
        }
    }
}

void BuildingRules::Forget(const EntityKey& key) {
    // The footprint is read from the record, so the ground is released before the record goes. The
    // key must be tracked.
    grid_.TryReleaseFootprint(tracked_.Find(key)->Footprint, key.Id);
    tracked_.Remove(key);
}

// Only the entity changes, as the tracked record holds no owner. An unfinished building goes on
// growing under the new owner's privileges and faction.
void BuildingRules::TransferOwnership(const EntityKey& building, std::int64_t newOwner) {
    EntityState entity = authority_.State().TryGetEntity(building).value();
    entity.Owner = newOwner;
    authority_.TryUpdateEntity(entity);
}

bool BuildingRules::DestroyBuilding(const EntityKey& building) {
    if (!tracked_.Contains(building)) {
        return false;
    }
    Forget(building);
    authority_.RemoveEntity(building);
    return true;
}

std::vector<BuildingSnapshot> BuildingRules::TakeCompleted() {
    std::vector<BuildingSnapshot> buildings;
    // Takes the list and leaves it empty. A building that died since it was finished is left out,
    // and a captured one is reported with its new owner.
    for (const EntityKey& key : std::exchange(completed_, {})) {
        if (const auto building = TryGetBuildingSnapshot(key)) {
            buildings.push_back(*building);
        }
    }
    return buildings;
}

}  // namespace Ordovan::Rules
