#include "Rules/Battlefield/Spoils/ReclaimRules.h"

#include <algorithm>

#include "Match/Economy/SpoilsConfig.h"

namespace Ordovan::Rules {
namespace {

/// Progress is a sum of many small steps.
constexpr double Tolerance = 1e-9;

}  // namespace

ReclaimRules::ReclaimRules(EconomyRules& economy, WreckRules& wrecks)
    : authority_(economy.Authority()), economy_(economy), wrecks_(wrecks) {}

std::vector<EntityKey> ReclaimRules::EngineersOf(const CommandExecution& execution) const {
    std::vector<EntityKey> engineers;
    std::ranges::copy_if(execution.OwnedSelection, std::back_inserter(engineers), [&](const EntityKey& key) {
        const auto unit = authority_.State().TryGetLiving(key);
        return unit && UnitDefinitions::Has(unit->DefinitionId, &UnitDefinition::IsEngineer);
    });
    return engineers;
}

SafeRefusal ReclaimRules::Validate(const CommandExecution& execution) {
    const std::vector<EntityKey> engineers = EngineersOf(execution);
    if (engineers.empty()) {
        return SafeRefusal::MissingPrerequisites;
    }
    const bool begins = std::ranges::any_of(engineers, [this](const EntityKey& key) { return !IsArmed(key); });
    return begins && !economy_.HasCredits(execution.Actor->Owner(), SpoilsConfig::ReclaimMinArmCredits)
               ? SafeRefusal::InsufficientCredits
               : SafeRefusal::None;
}

void ReclaimRules::Commit(const CommandExecution& execution) {
    const std::vector<EntityKey> engineers = EngineersOf(execution);
    const std::size_t before = armed_.size();
    armed_.insert(engineers.begin(), engineers.end());
    if (armed_.size() == before) {
        for (const EntityKey& engineer : engineers) {
            armed_.erase(engineer);
        }
        LetGoOfWrecks();
    }
}

void ReclaimRules::Tick(double dt) {
    std::erase_if(armed_, [this](const EntityKey& key) { return !authority_.State().TryGetLiving(key); });
    LetGoOfWrecks();
    for (const EntityKey& key : Armed()) {
        const EntityState engineer = *authority_.State().TryGetLiving(key);
        Wreck* wreck = FindWork(engineer);
        if (!wreck) {
            continue;
        }
        wreck->Engineer = key;
        wreck->State.ReclaimProgress = std::min(1.0, wreck->State.ReclaimProgress + dt / SpoilsConfig::ReclaimSeconds);
        if (wreck->State.ReclaimProgress >= 1 - Tolerance) {
            const SafeRefusal reason = Finish(*wreck, engineer);
            armed_.erase(key);
            LetGoOfWrecks();
            Ended.Raise({key, engineer.Owner, reason});
        }
    }
}

/// Whoever has gone away or stopped has to begin anew.
void ReclaimRules::LetGoOfWrecks() {
    for (Wreck& wreck : wrecks_.All()) {
        const auto engineer = IsArmed(wreck.Engineer) ? authority_.State().TryGetLiving(wreck.Engineer) : std::nullopt;
        if (!engineer || !wrecks_.IsInReach(wreck, engineer->Position)) {
            wreck.Engineer = {};
            wreck.State.ReclaimProgress = 0;
        }
    }
}

Wreck* ReclaimRules::FindWork(const EntityState& engineer) {
    Wreck* nearest = nullptr;
    double nearestDistance = 0;
    for (Wreck& wreck : wrecks_.All()) {
        if (wreck.Engineer == engineer.Key) {
            return &wreck;
        }
        const double distance = GroundDistance(wreck.State.Position, engineer.Position);
        if (!wreck.IsReclaimed() && !UnitDefinitions::Has(wreck.State.DefinitionId, &UnitDefinition::IsMcv) &&
            wrecks_.IsInReach(wreck, engineer.Position) && (!nearest || distance < nearestDistance)) {
            nearest = &wreck;
            nearestDistance = distance;
        }
    }
    return nearest;
}

SafeRefusal ReclaimRules::Finish(Wreck& wreck, const EntityState& engineer) {
    const WreckSnapshot state = wreck.State;
    const double cost = SpoilsConfig::ReclaimCost(UnitDefinitions::Get(state.DefinitionId));
    if (!economy_.HasCredits(engineer.Owner, cost)) {
        return SafeRefusal::InsufficientCredits;
    }
    wrecks_.Unblock(wreck);
    const auto key = TrySpawn ? TrySpawn(engineer.Owner, state.DefinitionId, state.Position) : std::nullopt;
    if (!key) {
        return SafeRefusal::InvalidPlacement;
    }
    economy_.RemoveCredits(engineer.Owner, cost);
    EntityState vehicle = authority_.State().TryGetEntity(*key).value();
    vehicle.HeadingRadians = state.Heading;
    vehicle.HitPoints = Max(1, vehicle.MaxHitPoints * SpoilsConfig::ReclaimHpFraction);
    authority_.TryUpdateEntity(vehicle);
    authority_.RemoveEntity(engineer.Key);
    wrecks_.Remove(state.Id);
    return SafeRefusal::None;
}

}  // namespace Ordovan::Rules
