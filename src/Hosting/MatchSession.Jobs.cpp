// When each rule has its turn. The scheduler decides which job is due; its steps run in the order written here, and an
// error in one of them costs the match only that step.

#include "Hosting/MatchSession.h"

namespace Ordovan::Hosting {
namespace {

/// One truck may set off the next.
void ExplodeTrucks(MatchRules& rules) {
    while (const auto blast = rules.Supply.TryTakeBlast()) {
        rules.Combat.ApplySupplyBlastHost(rules.Stamp(), blast->Owner, blast->Center, blast->Radius, blast->Damage,
                                          SupplyConfig::BlastEdgeFactor);
    }
}

}  // namespace

void MatchSession::Run(SimulationJob job, double dt) {
    MatchRules& rules = rules_;
    const auto step = [&](std::string_view name, auto&& work) { rules.Faults.Guard(name, work); };

    switch (job) {
        case SimulationJob::Navigation:
            step("paths", [&] { rules.Navigation.ProcessWork(rules.Setup.Options.NavigationWorkPerFrame); });
            break;

        case SimulationJob::Construction:
            step("construction", [&] { rules.Buildings.ConstructionTick(dt); });
            break;

        case SimulationJob::Movement:
            step("movement", [&] { rules.Orders.Movement.Tick(dt); });
            break;

        case SimulationJob::Combat:
            step("fights", [&] { rules.Orders.Combat.Tick(rules.Buildings.SnapshotBuildings()); });
            step("supplies", [&] { rules.Supply.Tick(dt); });
            step("exploding trucks", [&] { ExplodeTrucks(rules); });
            step("poisoned ground", [&] { rules.ToxicZones.Tick(dt); });
            step("garrisons", [&] { rules.Garrisons.Tick(); });
            step("bridges", [&] { rules.Bridges.Tick(); });
            step("control points", [&] { rules.ControlPoints.Tick(dt); });
            referee_.CheckIntegrity();
            break;

        case SimulationJob::Fog:
            rules.RefreshFog();
            break;

        case SimulationJob::Harvester:
            step("harvesters", [&] { rules.Harvesters.Tick(dt); });
            break;

        case SimulationJob::Support:
            step("support", [&] { rules.Support.Tick(dt); });
            referee_.CheckIntegrity();
            break;

        case SimulationJob::Training:
            if (training_) {
                step("training", [&] { training_->Tick(); });
            }
            break;

        case SimulationJob::Sandbox:
            if (rules.Sandbox) {
                step("sandbox", [&] { rules.Sandbox->Tick(); });
            }
            break;

        case SimulationJob::EconomyIncludingProduction:
            step("economy", [&] { rules.Economy.EconomyTick(dt); });
            step("production", [&] { rules.Production.Tick(dt); });
            break;

        case SimulationJob::Ai:
            computers_.Tick(dt);
            break;

        case SimulationJob::GameFlow:
            referee_.Tick();
            break;

        case SimulationJob::SuperweaponStatus:
            step("strikes", [&] { rules.Strikes.Tick(dt); });
            step("abilities", [&] { rules.UnitAbilities.Tick(); });
            break;

        default:
            break;
    }
}

}  // namespace Ordovan::Hosting
