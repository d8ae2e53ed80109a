#pragma once

// Lets every rule of a running match have its turn, each at its own pace.
//
//     SimulationScheduler scheduler(authority.State(), jobs);
//     scheduler.Step(secondsSinceLastFrame);

#include <cstdint>
#include <vector>

#include "Rules/State/MatchState.h"
#include "Rules/Time/TickScheduler.h"

namespace Ordovan::Rules {

using namespace Match;

enum class SimulationJob : std::int32_t {
    Navigation,
    Movement,
    Construction,
    /// Strikes that were called down land.
    Landings,
    /// A fifth of all fighters.
    Fights,
    Combat,
    Fog,
    Harvester,
    Support,
    Training,
    Crates,
    EconomyIncludingProduction,
    Ai,
    GameFlow,
    /// Strikes and the abilities of units charge.
    Charging
};

/// Every fighter has a turn in one of so many.
inline constexpr int FightShares = 5;

/// What the scheduler calls; the match session hands each job to its rules.
class ISimulationJobs {
public:
    virtual ~ISimulationJobs() = default;
    /// `elapsedSeconds` is the time that this run covers.
    virtual void Run(SimulationJob job, double elapsedSeconds) = 0;
};

class SimulationScheduler {
public:
    SimulationScheduler(const MatchState& match, ISimulationJobs& jobs);

    /// `dt` is finite and not negative. Does nothing unless the match runs, and no more once a job has ended it.
    void Step(double dt);

private:
    /// Jobs that run together, one after the other, whenever their clock strikes.
    struct Track {
        TickScheduler Clock;
        std::vector<SimulationJob> Jobs;
    };

    void Run(Track& track, double dt);
    void Call(SimulationJob job, double elapsedSeconds);

    const MatchState& match_;
    ISimulationJobs& jobs_;
    Track movement_;
    /// All other jobs, in the order in which they have their turn within a frame.
    std::vector<Track> tracks_;
};

}  // namespace Ordovan::Rules
