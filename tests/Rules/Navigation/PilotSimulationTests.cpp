/*
 * Checks how the pilot simulation turns elapsed time into fixed steps, and how its tank uses those
 * steps to drive to a target. Time is handed in through Advance, which returns the number of steps
 * it ran.
 */
#include <cmath>
#include <gtest/gtest.h>
#include <limits>

#include "Rules/Navigation/PilotSimulation.h"

namespace Ordovan::Rules {
namespace {

TEST(PilotSimulation, RunsAtMostTwoStepsAndCountsTheRest) {
    PilotSimulation simulation;
    EXPECT_EQ(simulation.Advance(0.55), 2);
    // Steps last 0.1 seconds, so 0.55 holds five: two are run, three are dropped, and the
    // remaining 0.05 is kept for the next call.
    EXPECT_EQ(simulation.TotalDroppedSteps(), 3);
    EXPECT_EQ(simulation.Advance(0.05), 1) << "what was left over counts";
    EXPECT_EQ(simulation.Advance(0.05), 0);
    for (const double refused : {-1.0, 86400.5, std::numeric_limits<double>::quiet_NaN()}) {
        EXPECT_EQ(simulation.Advance(refused), 0);
    }
    EXPECT_EQ(simulation.ExecutedSteps(), 3);
    EXPECT_EQ(PilotSimulation().Advance(0.3), 2);
    EXPECT_EQ(PilotSimulation::RunDiagnosticProbe(),
              "[PilotSimulation Probe] Advance(0.55) -> executed 2 steps (expected 2), dropped 0.300s (expected "
              "0.300s)");
}

TEST(PilotSimulation, DrivesToItsTargetAndStopsShortOfTheBarracks) {
    PilotSimulation simulation;
    for (const auto& [x, z] : {std::pair(210.0, 195.0), {769.0, 10.0}, {-1.0, 10.0}}) {
        EXPECT_FALSE(simulation.SetMoveTarget(x, z));
    }
    ASSERT_TRUE(simulation.SetMoveTarget(180, 184));
    simulation.Advance(0.2);
    EXPECT_TRUE(simulation.GetTankSnapshot().IsMoving);
    simulation.Advance(0.1);
    EXPECT_EQ(simulation.GetTankSnapshot(), (PilotTankSnapshot{180, 184, 0, false}));

    ASSERT_TRUE(simulation.SetMoveTarget(240, 184));
    // One step per call, because a single call with four seconds would drop all but two.
    for (int i = 0; i < 40; ++i) {
        simulation.Advance(0.1);
    }
    EXPECT_NEAR(simulation.GetTankSnapshot().X, 193.33333333333334 - 0.0001, 1e-9);
    EXPECT_FALSE(simulation.GetTankSnapshot().IsMoving);
    // Being stopped does not clear the target.
    EXPECT_EQ(simulation.TargetX(), 240);
}

}  // namespace
}  // namespace Ordovan::Rules
