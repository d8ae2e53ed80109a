#include "Rules/Time/SimulationScheduler.h"

namespace Ordovan::Rules {

// The phases keep jobs of the same period out of the same frame.
SimulationScheduler::SimulationScheduler(const MatchState& match, ISimulationJobs& jobs)
    : match_(match),
      jobs_(jobs),
      movement_{TickScheduler(0.1, 0, 2), {SimulationJob::Movement, SimulationJob::Construction}},
      tracks_{{TickScheduler(0.1, 0.05, FightShares), {SimulationJob::Fights}},
              {TickScheduler(0.5, 0.025, 2), {SimulationJob::Combat, SimulationJob::Fog}},
              {TickScheduler(0.5, 0.15), {SimulationJob::Harvester}},
              {TickScheduler(0.5, 0.25), {SimulationJob::Support, SimulationJob::Training}},
              {TickScheduler(0.1, 0.05), {SimulationJob::Crates}},
              {TickScheduler(1, 0.3), {SimulationJob::EconomyIncludingProduction}},
              {TickScheduler(1, 0.65), {SimulationJob::Ai}},
              {TickScheduler(1, 0.3), {SimulationJob::GameFlow}},
              {TickScheduler(0.5, 0.35), {SimulationJob::Charging}}} {}

void SimulationScheduler::Step(double dt) {
    if (!match_.IsRunning()) {
        return;
    }
    Call(SimulationJob::Navigation, dt);
    Run(movement_, dt);
    Call(SimulationJob::Landings, dt);
    for (Track& track : tracks_) {
        Run(track, dt);
    }
}

void SimulationScheduler::Run(Track& track, double dt) {
    const TickAdvance advance = track.Clock.Advance(dt);
    for (int run = 0; run < advance.Count; ++run) {
        for (const SimulationJob job : track.Jobs) {
            Call(job, advance.StepSeconds);
        }
    }
}

void SimulationScheduler::Call(SimulationJob job, double elapsedSeconds) {
    if (match_.IsRunning()) {
        jobs_.Run(job, elapsedSeconds);
    }
}

}  // namespace Ordovan::Rules
