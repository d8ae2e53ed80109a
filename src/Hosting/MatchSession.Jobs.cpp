// When each rule has its turn. The scheduler decides which job is due; its steps run in the order written here, and an
// error in one of them costs the match only that step.

#include "Hosting/MatchSession.h"

#include "Match/Map/DayNightCycle.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

/// One truck may set off the next.
void ExplodeTrucks(MatchRules& rules) {
    // Asks again after each blast, so one that is set off by the damage just dealt is spent in the
    // same step. A chain of three trucks takes three rounds.
    while (const auto blast = rules.Supply.TryTakeBlast()) {
        rules.Combat.ApplySupplyBlast(blast->Owner, blast->Center, blast->Radius, blast->Damage,
                                      SupplyConfig::BlastEdgeFactor);
    }
}

void Storm(MatchRules& rules) {
    rules.Storms.Tick();
    // Read after the tick, so a storm that has just begun or passed counts at once. Both settings
    // are written either way, which is what brings sight back to 1 and clears AirGrounded
    // afterwards.
    const bool isActive = rules.Storms.IsActive();
    rules.Visibility.SetVisionMultiplier(isActive ? IonStormRules::VisionMultiplier : 1);
    rules.Orders.Movement.AirGrounded = isActive;
}

}  // namespace

void MatchSession::Run(SimulationJob job, double dt) {
    MatchRules& rules = rules_;
    // The watch lives until the guarded work is done, so the time is noted for the whole step. The
    // same name marks the step in the times and in the faults.
    const auto step = [&](std::string_view rule, auto&& work) {
        const auto watched = times_.Watch(rule);
        rules.Faults.Guard(rule, work);
    };

    switch (job) {
        case SimulationJob::Navigation:
            // Only a set amount of path work is done in one turn; dt plays no part in it.
            step("paths", [&] { rules.Navigation.ProcessWork(rules.Setup.Options.NavigationWorkPerFrame); });
            break;

        case SimulationJob::Construction:
            step("construction", [&] { rules.Buildings.ConstructionTick(dt); });
            break;

        case SimulationJob::Movement:
            step("movement", [&] { rules.Orders.Movement.Tick(dt); });
            // Comes after movement, to judge units by where they stand now.
            step("crushing", [&] { rules.Crushing.Tick(); });
            step("blue crystal", [&] { rules.BlueCrystal.Tick(); });
            break;

        case SimulationJob::Fights:
            // Each turn handles one share of the fights. With four shares the number goes 1, 2, 3,
            // 0, so four turns reach them all. It moves on outside the step, so an error in one
            // share does not hold up the next.
            fightShare_ = (fightShare_ + 1) % FightShares;
            step("fights", [&] {
                rules.Orders.Combat.Tick(rules.Buildings.SnapshotBuildings(), {fightShare_, FightShares});
            });
            break;

        case SimulationJob::Combat:
            step("supplies", [&] { rules.Supply.Tick(dt); });
            step("exploding trucks", [&] { ExplodeTrucks(rules); });
            step("poisoned ground", [&] { rules.ToxicZones.Tick(dt); });
            step("toxicity", [&] { rules.Toxicity.Tick(dt); });
            step("storms", [&] { Storm(rules); });
            step("garrisons", [&] { rules.Garrisons.Tick(); });
            step("reclaiming", [&] { rules.Reclaiming.Tick(dt); });
            step("salvage", [&] { rules.Salvage.Tick(dt); });
            step("wrecks", [&] { rules.Wrecks.Tick(); });
            step("bridges", [&] { rules.Bridges.Tick(); });
            step("control points", [&] { rules.ControlPoints.Tick(dt); });
            break;

        case SimulationJob::Landings:
            // Strikes have their turn in two jobs: they land here, and their Tick runs under
            // Charging.
            step("landings", [&] { rules.Strikes.Land(); });
            break;

        case SimulationJob::Crates:
            // The same condition guards the first drop in Start, so lessons and sandboxes get no
            // crates from either.
            if (IsContest(rules.Setup.Kind)) {
                step("crates", [&] { rules.Crates.Tick(dt); });
            }
            break;

        case SimulationJob::Fog:
            // Set ahead of the refresh, which then works with the sight for this time of day. In
            // lessons and sandboxes the hour leaves sight as it is.
            if (IsContest(rules.Setup.Kind)) {
                rules.Visibility.SetUnitVisionMultiplier(DayNightCycle::UnitSightMultiplier(rules.Clock.Now));
            }
            step("fog", [&] { rules.RefreshFog(); });
            break;

        case SimulationJob::Harvester:
            step("harvesters", [&] { rules.Harvesters.Tick(dt); });
            break;

        case SimulationJob::Support:
            step("support", [&] { rules.Support.Tick(dt); });
            break;

        case SimulationJob::Training:
            // There is a coach only when the rules have a training part.
            if (coach_) {
                step("training", [&] { coach_->Tick(); });
            }
            break;

        case SimulationJob::EconomyIncludingProduction:
            // The economy goes first, so production in the same turn works with its outcome.
            step("economy", [&] { rules.Economy.EconomyTick(dt, rules.Buildings.SnapshotBuildings()); });
            step("production", [&] { rules.Production.Tick(dt); });
            break;

        case SimulationJob::Ai:
            step("computer players", [&] { computers_.Tick(dt); });
            break;

        case SimulationJob::GameFlow:
            // Called without a step, so it is neither timed nor guarded here. The reason is the
            // default one, "bases".
            referee_.Tick();
            break;

        case SimulationJob::Charging:
            step("strikes", [&] { rules.Strikes.Tick(dt); });
            step("abilities", [&] { rules.UnitAbilities.Tick(); });
            break;
    }
}

}  // namespace Ordovan::Hosting
