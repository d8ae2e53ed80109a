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

SalvageRules::SalvageRules(EconomyRules& economy, WreckRules& wrecks, const ReclaimRules& reclaiming)
    : authority_(economy.Authority()), economy_(economy), wrecks_(wrecks), reclaiming_(reclaiming) {}

void SalvageRules::Tick(double dt) {
    if (wrecks_.All().empty()) {
        return;
    }
    const Workers workers = FindWorkers();
    std::map<std::int64_t, WreckRecycle> recycled;
    for (Wreck& wreck : wrecks_.All()) {
        if (const EntityState* recycler = Work(wreck, workers, dt)) {
            recycled[wreck.State.Id] = {recycler->Key, recycler->Owner, RewardFor(wreck, *recycler)};
        }
    }
    for (const auto& [wreck, recycle] : recycled) {
        wrecks_.Remove(wreck);
        economy_.AddCredits(recycle.Owner, recycle.Credits);
        Recycled.Raise(recycle);
    }
}

SalvageRules::Workers SalvageRules::FindWorkers() const {
    Workers workers;
    const auto entities = authority_.State().SnapshotEntities();
    for (const EntityState& entity : *entities) {
        if (entity.Key.Kind != EntityKind::Unit || !entity.IsAlive() || authority_.State().TeamOf(entity.Owner) == 0) {
            continue;
        }
        if (UnitDefinitions::Has(entity.DefinitionId, &UnitDefinition::IsEngineer)) {
            if (!reclaiming_.IsArmed(entity.Key)) {
                workers.Engineers.push_back(entity);
            }
        } else if (UnitDefinitions::Has(entity.DefinitionId, &UnitDefinition::IsHarvester)) {
            workers.Harvesters.push_back(entity);
        }
    }
    return workers;
}

const EntityState* SalvageRules::Work(Wreck& wreck, const Workers& workers, double dt) const {
    const auto before = std::exchange(wreck.HarvestSeconds, {});
    if (wreck.IsReclaimed()) {
        return nullptr;
    }
    const auto isThere = [&](const EntityState& unit) { return wrecks_.IsInReach(wreck, unit.Position); };
    const auto engineer = std::ranges::find_if(workers.Engineers, isThere);
    if (engineer != workers.Engineers.end()) {
        return &*engineer;
    }
    const EntityState* first = nullptr;
    for (const EntityState& harvester : workers.Harvesters) {
        // Two of the same player are no faster than one.
        if (!isThere(harvester) || wreck.HarvestSeconds.contains(harvester.Owner)) {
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
    return !UnitDefinitions::Has(recycler.DefinitionId, &UnitDefinition::IsEngineer) &&
           FactionCatalog::FactionOf(authority_.State(), recycler.Owner) == Faction::Syndicate;
}

double SalvageRules::RewardFor(const Wreck& wreck, const EntityState& recycler) const {
    const double reward = SpoilsConfig::SalvageReward(UnitDefinitions::Get(wreck.State.DefinitionId));
    return IsScavenger(recycler) ? RoundHalfToEven(reward * SpoilsConfig::ScavengerSalvageMultiplier) : reward;
}

}  // namespace Ordovan::Rules
