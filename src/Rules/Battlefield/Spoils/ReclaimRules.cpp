#include "Rules/Battlefield/Spoils/ReclaimRules.h"

#include <algorithm>

#include "Match/Economy/SpoilsConfig.h"

namespace Ordovan::Rules {
namespace {

/// Progress is a sum of many small steps.
constexpr double Tolerance = 1e-9;

}  // namespace

void ReclaimRules::Tick(const std::vector<Reclaimer>& reclaimers, double dt) {
    std::vector<std::int64_t> done;
    for (Wreck& wreck : wrecks_.All()) {
        const EntityKey worker = FindWorker(wreck, reclaimers);
        const double before = worker == wreck.Engineer ? wreck.State.ReclaimProgress : 0;
        wreck.Engineer = worker;
        wreck.State.ReclaimProgress =
            wreck.IsReclaimed() ? std::min(1.0, before + dt / SpoilsConfig::ReclaimSeconds) : 0;
        if (wreck.State.ReclaimProgress >= 1 - Tolerance) {
            done.push_back(wreck.State.Id);
        }
    }
    for (const std::int64_t id : done) {
        Wreck& wreck = *wrecks_.Find(id);
        const EntityState engineer = authority_.State().TryGetLiving(wreck.Engineer).value();
        Ended.Raise(Finish(wreck, engineer));
    }
}

EntityKey ReclaimRules::FindWorker(const Wreck& wreck, const std::vector<Reclaimer>& reclaimers) const {
    EntityKey worker;
    for (const Reclaimer& reclaimer : reclaimers) {
        const auto engineer =
            reclaimer.Wreck == wreck.State.Id ? authority_.State().TryGetLiving(reclaimer.Engineer) : std::nullopt;
        if (engineer && wrecks_.IsInReach(wreck, engineer->Position) &&
            (!worker.IsValid() || engineer->Key == wreck.Engineer)) {
            worker = engineer->Key;
        }
    }
    return worker;
}

WreckReclaim ReclaimRules::Finish(Wreck& wreck, const EntityState& engineer) {
    const WreckSnapshot state = wreck.State;
    const double cost = SpoilsConfig::ReclaimCost(UnitDefinitions::Get(state.DefinitionId));
    if (!economy_.HasCredits(engineer.Owner, cost)) {
        return {engineer.Key, engineer.Owner, SafeRefusal::InsufficientCredits};
    }
    wrecks_.Unblock(wreck);
    const auto key = TrySpawn ? TrySpawn(engineer.Owner, state.DefinitionId, state.Position) : std::nullopt;
    if (!key) {
        return {engineer.Key, engineer.Owner, SafeRefusal::InvalidPlacement};
    }
    economy_.RemoveCredits(engineer.Owner, cost);
    EntityState vehicle = authority_.State().TryGetEntity(*key).value();
    vehicle.HeadingRadians = state.Heading;
    vehicle.HitPoints = Max(1, vehicle.MaxHitPoints * SpoilsConfig::ReclaimHpFraction);
    authority_.TryUpdateEntity(vehicle);
    authority_.RemoveEntity(engineer.Key);
    wrecks_.Remove(state.Id);
    return {engineer.Key, engineer.Owner, SafeRefusal::None, *key};
}

}  // namespace Ordovan::Rules
