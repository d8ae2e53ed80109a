/*
 * Drives one frame of a match. Step checks the elapsed time and the clock, drains commands, then
 * hands `dt` to tracks whose clocks decide how often their jobs run. Every job goes through Call,
 * which asks again whether the match still runs, so a job that ends or restarts it stops the match
 * jobs behind it. The flow, charge and replication tracks also run outside a running match.
 */
#include "Core/Match/SimulationScheduler.h"

#include <array>
#include <string_view>

#include "Base/Errors.h"
#include "Base/ScopedFlag.h"

namespace Ordovan::Core {
namespace {

constexpr double MaxStepSeconds = 86'400;
/// Ten years.
constexpr double MaxLifetimeSeconds = 315'360'000;

// Indexed by the value of SimulationJob, so the order must follow that enum: Movement is 1 and
// finds "Movement".
constexpr std::array<std::string_view, 16> JobNames{
    "Navigation", "Movement", "Construction",      "SpatialSync", "Combat", "Fog",
    "Harvester",  "Support",  "Training",          "Sandbox",     "Crates", "EconomyIncludingProduction",
    "Ai",         "GameFlow", "SuperweaponStatus", "Replication"};

constexpr bool NeedsRunningMatch(SimulationJob job) {
    return job != SimulationJob::GameFlow && job != SimulationJob::SuperweaponStatus &&
           job != SimulationJob::Replication;
}

}  // namespace

// The phases keep jobs of the same period out of the same frame.
CoreSimulationScheduler::CoreSimulationScheduler(MatchAuthority& authority, CommandRouter& commands,
                                                 ISimulationJobs& jobs)
    : authority_(authority),
      commands_(commands),
      jobs_(jobs),
      movement_{TickScheduler(0.1, 0, 2), {SimulationJob::Movement, SimulationJob::Construction}},
      battle_{{TickScheduler(0.5, 0.025, 2), {SimulationJob::Combat, SimulationJob::Fog}},
              {TickScheduler(0.5, 0.15), {SimulationJob::Harvester}},
              {TickScheduler(0.5, 0.25), {SimulationJob::Support, SimulationJob::Training, SimulationJob::Sandbox}},
              {TickScheduler(0.1, 0.05), {SimulationJob::Crates}},
              {TickScheduler(1, 0.3), {SimulationJob::EconomyIncludingProduction}},
              {TickScheduler(1, 0.65), {SimulationJob::Ai}}},
      flow_{TickScheduler(1, 0.3), {SimulationJob::GameFlow}},
      charge_{TickScheduler(0.5, 0.35), {SimulationJob::SuperweaponStatus}},
      replication_{TickScheduler(0.1), {SimulationJob::Replication}} {
    if (!commands.BelongsTo(authority)) {
        throw ArgumentError("Router must belong to this match.", "commands");
    }
}

FrameResult CoreSimulationScheduler::Step(double dt) {
    if (stepping_) {
        return {FrameStatus::Reentrant, {}};
    }
    // Written as a negated whole so that NaN, which fails each comparison, is refused too. With
    // 315'359'999 seconds accepted, a `dt` of 2 is refused, because the limit less 2 is
    // 315'359'998.
    if (!(dt >= 0 && dt <= MaxStepSeconds && acceptedSeconds_ <= MaxLifetimeSeconds - dt)) {
        return {FrameStatus::InvalidElapsedTime, {}};
    }
    const auto now = authority_.TryNow();
    if (!now) {
        return {FrameStatus::ClockFailure, {}};
    }
    // Comes before the drain, so that commands which waited past the deadline meet a match that
    // has already ended.
    authority_.CheckDeadline(*now);

    const ScopedFlag stepping(stepping_);
    FrameResult frame{FrameStatus::Advanced, {}};
    acceptedSeconds_ += dt;
    commands_.Drain(CoreLimits::MaxDrain);

    const MatchState& state = authority_.State();
    // Read after the drain, since a command may have started, ended or restarted the match in this
    // very frame.
    const bool isRunning = state.Phase() == MatchPhase::Running;
    if (!isRunning || state.Stamp() != stamp_) {
        RestartMatchClocks();
    }
    // From here on IsStillCurrent measures against this stamp, so it must be set before StepMatch.
    stamp_ = state.Stamp();
    if (isRunning) {
        StepMatch(dt, frame);
    }
    Run(flow_, dt, frame);
    Run(charge_, dt, frame);
    Run(replication_, dt, frame);
    return frame;
}

void CoreSimulationScheduler::StepMatch(double dt, FrameResult& frame) {
    // Navigation and SpatialSync have no track: they run each frame with the full `dt`, around
    // movement that may not be due.
    Call(SimulationJob::Navigation, dt, frame);
    Run(movement_, dt, frame);
    Call(SimulationJob::SpatialSync, dt, frame);
    // The status is tested first so that a clock that failed earlier in the frame isn't asked
    // again.
    if (frame.Status == FrameStatus::Advanced && IsStillCurrent(frame)) {
        authority_.DrainScheduled(CoreLimits::MaxDrain);
    }
    for (Track& track : battle_) {
        Run(track, dt, frame);
    }
}

void CoreSimulationScheduler::Run(Track& track, double dt, FrameResult& frame) {
    // The clock advances even if Call then turns the jobs away. A count of 2 on the movement track
    // gives Movement, Construction, Movement, Construction, each with the step's own length.
    const TickAdvance advance = track.Clock.Advance(dt);
    for (int run = 0; run < advance.Count; ++run) {
        for (const SimulationJob job : track.Jobs) {
            Call(job, advance.StepSeconds, frame);
        }
    }
}

void CoreSimulationScheduler::Call(SimulationJob job, double elapsedSeconds, FrameResult& frame) {
    // After a clock failure nothing more runs in this frame, not even replication. Jobs that don't
    // need a running match skip the clock reading.
    if (frame.Status == FrameStatus::ClockFailure || (NeedsRunningMatch(job) && !IsStillCurrent(frame)) ||
        (job == SimulationJob::Crates && !IsContest(authority_.State().Kind()))) {
        return;
    }
    if (!faults_.Guard(JobNames[static_cast<std::size_t>(job)], [&] { jobs_.Run(job, elapsedSeconds); })) {
        frame.FailedJobs.push_back(job);
    }
}

// More than a question: it may end the match at its deadline or mark the frame as a clock failure.
bool CoreSimulationScheduler::IsStillCurrent(FrameResult& frame) {
    const auto now = authority_.TryNow();
    if (!now) {
        frame.Status = FrameStatus::ClockFailure;
        return false;
    }
    authority_.CheckDeadline(*now);
    return authority_.IsCurrent(stamp_);
}

// Called on each frame without a running match and on a new stamp. The flow and replication clocks
// are left alone and keep their pace across matches.
void CoreSimulationScheduler::RestartMatchClocks() {
    movement_.Clock.Reset();
    for (Track& track : battle_) {
        track.Clock.Reset();
    }
    charge_.Clock.ClearElapsed();
}

}  // namespace Ordovan::Core
