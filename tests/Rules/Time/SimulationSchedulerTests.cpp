#include <algorithm>
#include <gtest/gtest.h>

#include "Rules/MatchFixture.h"
#include "Rules/Time/SimulationScheduler.h"

namespace Ordovan::Rules {
namespace {

class JobRecorder final : public ISimulationJobs {
public:
    void Run(SimulationJob job, double elapsedSeconds) override {
        Runs.push_back({job, elapsedSeconds});
        if (OnRun) {
            OnRun(job);
        }
    }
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
    void Step(double dt) {
        Jobs.Runs.clear();
        Scheduler.Step(dt);
    }
    /// The first step of this length in which the job runs.
    int FirstRun(SimulationJob job, double dt) {
        for (int step = 1; step < 1000; ++step) {
            Step(dt);
            if (Jobs.Ran(job)) {
                return step;
            }
        }
        return 0;
    }

    JobRecorder Jobs;
    SimulationScheduler Scheduler{Authority.State(), Jobs};
};

class SimulationSchedulerTests : public ::testing::Test, protected SchedulerMatch {};

TEST_F(SimulationSchedulerTests, EachJobHasItsPace) {
    constexpr double Frame = 1.0 / 60;
    EXPECT_EQ(FirstRun(SimulationJob::Movement, Frame), 6);
    EXPECT_EQ(FirstRun(SimulationJob::Movement, Frame), 6);
    EXPECT_EQ(SchedulerMatch().FirstRun(SimulationJob::Combat, Frame), 32);
    SchedulerMatch harvest;
    EXPECT_EQ(harvest.FirstRun(SimulationJob::Harvester, Frame), 39);
    EXPECT_NEAR(harvest.Jobs.RunsOf(SimulationJob::Harvester).at(0), 0.65, 1e-9);
    // Thirteen tenths fall short of 1.3 by a rounding error.
    EXPECT_EQ(SchedulerMatch().FirstRun(SimulationJob::EconomyIncludingProduction, 0.1), 13);
    EXPECT_EQ(SchedulerMatch().FirstRun(SimulationJob::Ai, 0.1), 17);
}

TEST_F(SimulationSchedulerTests, RunsAllJobsOfALongFrameInOrder) {
    Step(2);
    using enum SimulationJob;
    const std::vector<std::pair<SimulationJob, double>> expected{
        {Navigation, 2}, {Movement, 0.1}, {Construction, 0.1}, {Movement, 0.1}, {Construction, 0.1},
        {Landings, 2},   {Fights, 0.1},   {Fights, 0.1},       {Fights, 0.1},   {Fights, 0.1},
        {Fights, 0.1},   {Combat, 0.5},   {Fog, 0.5},          {Combat, 0.5},   {Fog, 0.5},
        {Harvester, 2},  {Support, 2},    {Training, 2},       {Crates, 2},     {EconomyIncludingProduction, 2},
        {Ai, 2},         {GameFlow, 2},   {Charging, 2}};
    EXPECT_EQ(Jobs.Runs, expected);
}

TEST_F(SimulationSchedulerTests, DropsMovementThatASlowFrameMissed) {
    Step(0.35);
    EXPECT_EQ(Jobs.RunsOf(SimulationJob::Movement), (std::vector{0.1, 0.1}));
    Step(0.04);
    EXPECT_FALSE(Jobs.Ran(SimulationJob::Movement));
    Step(0.01);
    EXPECT_TRUE(Jobs.Ran(SimulationJob::Movement));
}

TEST_F(SimulationSchedulerTests, NothingHappensOnceTheMatchIsOver) {
    Authority.End();
    Step(2);
    EXPECT_TRUE(Jobs.Runs.empty());
}

TEST_F(SimulationSchedulerTests, AJobThatEndsTheMatchStopsTheRest) {
    Jobs.OnRun = [&](SimulationJob job) {
        if (job == SimulationJob::Combat) {
            Authority.End();
        }
    };
    Step(2);
    EXPECT_EQ(Jobs.Runs.back().first, SimulationJob::Combat);
}

}  // namespace
}  // namespace Ordovan::Rules
