#include "Rules/Battlefield/Spoils/SalvageRules.h"

#include <algorithm>
#include <map>

#include "Match/Economy/SpoilsConfig.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
namespace {

/// The time is a sum of many small steps.
constexpr double Tolerance = 1e-9;
constexpr double ScavengerSeconds = SpoilsConfig::HarvesterRecycleSeconds / 2;

}  // namespace

SalvageRules::SalvageRules(EconomyRules& economy, WreckRules& wrecks)
    : authority_(economy.Authority()), economy_(economy), wrecks_(wrecks) {}

void SalvageRules::Tick(double dt) {
    if (wrecks_.All().empty()) {
        return;
    }
    const std::vector<EntityState> harvesters = FindHarvesters();
    std::map<std::int64_t, WreckRecycle> recycled;
    for (Wreck& wreck : wrecks_.All()) {
        if (const EntityState* recycler = Work(wreck, harvesters, dt)) {
            recycled[wreck.State.Id] = {recycler->Owner, RewardFor(wreck, *recycler)};
        }
    }
    for (const auto& [wreck, recycle] : recycled) {
        wrecks_.Remove(wreck);
        economy_.AddCredits(recycle.Owner, recycle.Credits);
        Recycled.Raise(recycle);
    }
}

std::vector<EntityState> SalvageRules::FindHarvesters() const {
    std::vector<EntityState> harvesters;
    const auto entities = authority_.State().SnapshotEntities();
    std::ranges::copy_if(*entities, std::back_inserter(harvesters), [this](const EntityState& entity) {
        return entity.Key.Kind == EntityKind::Unit && entity.IsAlive() &&
               authority_.State().TeamOf(entity.Owner) != 0 &&
               UnitDefinitions::Has(entity.DefinitionId, &UnitDefinition::IsHarvester);
    });
    return harvesters;
}

const EntityState* SalvageRules::Work(Wreck& wreck, const std::vector<EntityState>& harvesters, double dt) const {
    const auto before = std::exchange(wreck.HarvestSeconds, {});
    if (wreck.IsReclaimed()) {
        return nullptr;
    }
    const EntityState* first = nullptr;
    for (const EntityState& harvester : harvesters) {
        // Two of the same player are no faster than one.
        if (!wrecks_.IsInReach(wreck, harvester.Position) || wreck.HarvestSeconds.contains(harvester.Owner)) {
            continue;
        }
        const auto known = before.find(harvester.Owner);
        const double seconds = (known == before.end() ? 0 : known->second) + dt;
        wreck.HarvestSeconds[harvester.Owner] = seconds;
        const double needed = IsScavenger(harvester) ? ScavengerSeconds : SpoilsConfig::HarvesterRecycleSeconds;
        if (seconds >= needed - Tolerance && (!first || harvester.Owner < first->Owner)) {
            first = &harvester;
        }
    }
    return first;
}

bool SalvageRules::IsScavenger(const EntityState& recycler) const {
    return FactionCatalog::FactionOf(authority_.State(), recycler.Owner) == Faction::Syndicate;
}

double SalvageRules::RewardFor(const Wreck& wreck, const EntityState& recycler) const {
    const double reward = SpoilsConfig::SalvageReward(UnitDefinitions::Get(wreck.State.DefinitionId));
    return IsScavenger(recycler) ? RoundHalfToEven(reward * SpoilsConfig::ScavengerSalvageMultiplier) : reward;
}

}  // namespace Ordovan::Rules
