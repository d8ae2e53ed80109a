/*
 * Steps the scheduler by chosen frame lengths and checks which jobs run, in which order and with
 * how much elapsed time. The recorder stands in for the real jobs, and its hook lets a test throw,
 * restart the match or break the clock in the middle of a frame. The step helper moves the clock
 * and the scheduler together; tests that call the scheduler directly leave the clock where it is.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <limits>

#include "Base/Errors.h"
#include "Core/Match/SimulationScheduler.h"
#include "Core/MatchFixture.h"

namespace Ordovan::Core {
namespace {

class JobRecorder final : public ISimulationJobs {
public:
    void Run(SimulationJob job, double elapsedSeconds) override {
        // Recorded before the hook is called, so a job that throws or ends the match still counts
        // as run.
        Runs.push_back({job, elapsedSeconds});
        if (OnRun) {
            OnRun(job);
        }
    }
    // Lists the elapsed time of each run of one job, in the order of the runs; it is empty if the
    // job did not run.
    std::vector<double> RunsOf(SimulationJob job) const {
        std::vector<double> seconds;
        for (const auto& run : Runs) {
            if (run.first == job) {
                seconds.push_back(run.second);
            }
        }
        return seconds;
    }
    bool Ran(SimulationJob job) const { return !RunsOf(job).empty(); }

    std::vector<std::pair<SimulationJob, double>> Runs;
    std::function<void(SimulationJob)> OnRun;
};

struct SchedulerMatch : MatchFixture {
    using MatchFixture::MatchFixture;
    FrameResult Step(double dt) {
        // Forgets the former frame, so the records describe this one alone. The clock moves before
        // the scheduler reads it.
        Jobs.Runs.clear();
        Clock.Now += dt;
        return Scheduler.Step(dt);
    }
    /// The first step of this length in which the job runs.
    int FirstRun(SimulationJob job, double dt) {
        // Goes on from the present phase of the scheduler, not from its beginning. Gives 0 if 999
        // steps pass without the job.
        for (int step = 1; step < 1000; ++step) {
            Step(dt);
            if (Jobs.Ran(job)) {
                return step;
            }
        }
        return 0;
    }

    // Stands before the scheduler that is given a reference to it: members are destroyed in
    // reverse order, so the recorder outlives it.
    JobRecorder Jobs;
    CoreSimulationScheduler Scheduler{Authority, Router, Jobs};
};

class SimulationSchedulerTests : public ::testing::Test, protected SchedulerMatch {};

TEST_F(SimulationSchedulerTests, EachJobHasItsPace) {
    constexpr double Frame = 1.0 / 60;
    // Six frames of a sixtieth make 0.1 seconds. The second call goes on where the first stopped
    // and needs six again, so the pace holds after the first run.
    EXPECT_EQ(FirstRun(SimulationJob::Movement, Frame), 6);
    EXPECT_EQ(FirstRun(SimulationJob::Movement, Frame), 6);
    // 32 frames are about 0.533 seconds, so the first combat comes a little later than the 0.5
    // seconds it is given per run.
    EXPECT_EQ(SchedulerMatch().FirstRun(SimulationJob::Combat, Frame), 32);
    SchedulerMatch harvest;
    EXPECT_EQ(harvest.FirstRun(SimulationJob::Harvester, Frame), 39);
    // 39 frames of a sixtieth are 0.65 seconds, and the job is given all of the time that has
    // passed.
    EXPECT_NEAR(harvest.Jobs.RunsOf(SimulationJob::Harvester).at(0), 0.65, 1e-9);
    // Thirteen tenths fall short of 1.3 by a rounding error.
    EXPECT_EQ(SchedulerMatch().FirstRun(SimulationJob::EconomyIncludingProduction, 0.1), 13);
    EXPECT_EQ(SchedulerMatch().FirstRun(SimulationJob::Ai, 0.1), 17);
}

TEST_F(SimulationSchedulerTests, RunsAllJobsOfALongFrameInOrder) {
    Step(2);
    using enum SimulationJob;
    // Movement and combat run in fixed slices, at most twice a frame here, each followed by its
    // partner: construction after movement, fog after combat. The other jobs run once and receive
    // the whole 2 seconds.
    const std::vector<std::pair<SimulationJob, double>> expected{{Navigation, 2},
                                                                 {Movement, 0.1},
                                                                 {Construction, 0.1},
                                                                 {Movement, 0.1},
                                                                 {Construction, 0.1},
                                                                 {SpatialSync, 2},
                                                                 {Combat, 0.5},
                                                                 {Fog, 0.5},
                                                                 {Combat, 0.5},
                                                                 {Fog, 0.5},
                                                                 {Harvester, 2},
                                                                 {Support, 2},
                                                                 {Training, 2},
                                                                 {Sandbox, 2},
                                                                 {Crates, 2},
                                                                 {EconomyIncludingProduction, 2},
                                                                 {Ai, 2},
                                                                 {GameFlow, 2},
                                                                 {SuperweaponStatus, 2},
                                                                 {Replication, 2}};
    EXPECT_EQ(Jobs.Runs, expected);
}

TEST_F(SimulationSchedulerTests, DropsMovementThatASlowFrameMissed) {
    Step(0.35);
    EXPECT_EQ(Jobs.RunsOf(SimulationJob::Movement), (std::vector{0.1, 0.1}));
    // Of 0.35 seconds two slices of 0.1 run, one is dropped, and the remaining 0.05 is kept.
    // Adding 0.04 gives 0.09, which is too little; another 0.01 completes the next slice.
    EXPECT_NEAR(Scheduler.MovementDroppedSeconds(), 0.1, 1e-9);
    Step(0.04);
    EXPECT_FALSE(Jobs.Ran(SimulationJob::Movement));
    Step(0.01);
    EXPECT_TRUE(Jobs.Ran(SimulationJob::Movement));
}

TEST_F(SimulationSchedulerTests, RefusesImpossibleTimes) {
    for (const double dt : {-0.1, 86400.5, std::numeric_limits<double>::quiet_NaN()}) {
        // Calls the scheduler directly, so the fixture's clock stays sound and the refusal is due
        // to the elapsed time alone.
        EXPECT_EQ(Scheduler.Step(dt).Status, FrameStatus::InvalidElapsedTime) << dt;
    }
    EXPECT_TRUE(Jobs.Runs.empty());
    // Ten years are the limit of its life.
    for (int day = 0; day < 3650; ++day) {
        ASSERT_EQ(Step(86400).Status, FrameStatus::Advanced);
    }
    EXPECT_EQ(Step(0.1).Status, FrameStatus::InvalidElapsedTime);
    // A frame without length adds nothing to the total, so it is still accepted at the limit.
    EXPECT_EQ(Step(0).Status, FrameStatus::Advanced);
}

TEST_F(SimulationSchedulerTests, OnlyTheFrameOfTheGameGoesOnInTheLobby) {
    Authority.RestartToLobby();
    Step(2);
    using enum SimulationJob;
    EXPECT_EQ(Jobs.Runs,
              (std::vector<std::pair<SimulationJob, double>>{{GameFlow, 2}, {SuperweaponStatus, 2}, {Replication, 2}}));
    Authority.Start();
    // The 2 seconds spent in the lobby do not count: combat still needs six steps of 0.1 after the
    // start.
    EXPECT_EQ(FirstRun(Combat, 0.1), 6) << "the match begins with its phases";
}

TEST(SimulationScheduler, TrainingAndSandboxHaveNoCrates) {
    for (const auto kind : {MatchKind::Normal, MatchKind::Training, MatchKind::Sandbox, MatchKind::Blitz}) {
        SchedulerMatch match(kind);
        match.Step(1);
        EXPECT_EQ(match.Jobs.Ran(SimulationJob::Crates), kind == MatchKind::Normal || kind == MatchKind::Blitz);
    }
}

TEST_F(SimulationSchedulerTests, AJobThatFailsHoldsNothingUp) {
    Jobs.OnRun = [](SimulationJob job) {
        if (job == SimulationJob::Combat) {
            throw InvalidOperationError("Jammed.");
        }
    };
    const FrameResult frame = Step(2);
    EXPECT_EQ(frame.Status, FrameStatus::Advanced);
    // Combat has two slices in these 2 seconds and fails in both. The list names a job once for
    // each failure, and the second slice is tried despite the first.
    EXPECT_EQ(frame.FailedJobs, (std::vector{SimulationJob::Combat, SimulationJob::Combat}));
    EXPECT_TRUE(Jobs.Ran(SimulationJob::Ai));
}

TEST_F(SimulationSchedulerTests, AJobThatEndsTheMatchStopsTheRest) {
    Jobs.OnRun = [&](SimulationJob job) {
        if (job == SimulationJob::Combat) {
            // Another match is running by the time the job returns. The scheduler must notice the
            // change of match, not merely whether one is running, or the remaining jobs would act
            // on the wrong one.
            Authority.RestartToLobby();
            Authority.Start();
        }
        // Runs inside every job, including those after the restart, so a nested step is refused
        // throughout the frame.
        EXPECT_EQ(Scheduler.Step(1).Status, FrameStatus::Reentrant);
    };
    Step(2);
    EXPECT_EQ(Jobs.RunsOf(SimulationJob::Combat).size(), 1u);
    EXPECT_FALSE(Jobs.Ran(SimulationJob::Fog));
    EXPECT_FALSE(Jobs.Ran(SimulationJob::Ai));
    EXPECT_TRUE(Jobs.Ran(SimulationJob::GameFlow));
}

TEST_F(SimulationSchedulerTests, AClockThatFailsStopsEverything) {
    Jobs.OnRun = [&](SimulationJob job) {
        if (job == SimulationJob::Combat) {
            Clock.Now = -1;
        }
    };
    EXPECT_EQ(Step(2).Status, FrameStatus::ClockFailure);
    // The clock is read again after a job, so the failure shows at once and nothing follows
    // combat, not even the jobs that go on in the lobby.
    EXPECT_EQ(Jobs.Runs.back().first, SimulationJob::Combat);
    Jobs.Runs.clear();
    // The clock still stands at -1 because this call does not move it, so the next frame fails
    // before its first job.
    EXPECT_EQ(Scheduler.Step(1).Status, FrameStatus::ClockFailure);
    EXPECT_TRUE(Jobs.Runs.empty());
}

TEST_F(SimulationSchedulerTests, BelongsToOneMatch) {
    MatchFixture other;
    // The router comes from a second fixture, and the scheduler refuses to join parts of two
    // matches.
    EXPECT_THROW(CoreSimulationScheduler(Authority, other.Router, Jobs), ArgumentError);
}

}  // namespace
}  // namespace Ordovan::Core
