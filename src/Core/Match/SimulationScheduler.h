#pragma once

// Advances a match by one frame: commands first, then every job whose time has come, each at its own pace.
//
//     CoreSimulationScheduler scheduler(authority, router, jobs);
//     const FrameResult frame = scheduler.Step(secondsSinceLastFrame);

#include <cstdint>
#include <vector>

#include "Core/Match/CommandRouter.h"
#include "Core/Match/MatchAuthority.h"
#include "Core/Match/TickScheduler.h"

namespace Ordovan::Core {

enum class SimulationJob : std::int32_t {
    Navigation,
    Movement,
    Construction,
    SpatialSync,
    Combat,
    Fog,
    Harvester,
    Support,
    Training,
    Sandbox,
    Crates,
    EconomyIncludingProduction,
    Ai,
    GameFlow,
    SuperweaponStatus,
    Replication
};

/// What the scheduler calls; the match session hands each job to its rules.
class ISimulationJobs {
public:
    virtual ~ISimulationJobs() = default;
    /// `elapsedSeconds` is the time that this run covers. May throw: the step goes on with the next job.
    virtual void Run(SimulationJob job, double elapsedSeconds) = 0;
};

enum class FrameStatus : std::int32_t { Advanced, InvalidElapsedTime, ClockFailure, Reentrant };

struct FrameResult {
    FrameStatus Status{};
    /// One entry for each call that threw, in the order of the calls.
    std::vector<SimulationJob> FailedJobs;
};

class CoreSimulationScheduler {
public:
    /// Throws ArgumentError for the router of another match.
    CoreSimulationScheduler(MatchAuthority& authority, CommandRouter& commands, ISimulationJobs& jobs);

    /// `dt` is at most a day.
    FrameResult Step(double dt);

    /// Time that movement skipped because frames took too long.
    double MovementDroppedSeconds() const { return movement_.Clock.DroppedSeconds(); }

private:
    /// Jobs that run together, one after the other, whenever their clock strikes.
    struct Track {
        TickScheduler Clock;
        std::vector<SimulationJob> Jobs;
    };

    void StepMatch(double dt, FrameResult& frame);
    void Run(Track& track, double dt, FrameResult& frame);
    void Call(SimulationJob job, double elapsedSeconds, FrameResult& frame);
    /// The match still runs under the stamp with which this step began.
    bool IsStillCurrent(FrameResult& frame);
    void RestartMatchClocks();

    MatchAuthority& authority_;
    CommandRouter& commands_;
    ISimulationJobs& jobs_;
    Track movement_;
    std::vector<Track> battle_;
    Track flow_;
    Track charge_;
    Track replication_;
    MatchStamp stamp_;
    double acceptedSeconds_ = 0;
    bool stepping_ = false;
    Faults faults_{"OV Jobs"};
};

}  // namespace Ordovan::Core
