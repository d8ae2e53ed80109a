#pragma once

// One tank that drives around one barracks, without a match: for looking at a unit's picture while it is made. It
// keeps the clock as a match does: fixed steps, at most two at a time, the rest dropped and counted.

#include <cstdint>
#include <string>

namespace Ordovan::Rules {

struct PilotTankSnapshot {
    double X = 0;
    double Z = 0;
    /// 0 faces +Z and grows toward +X: this tank's own way, not that of units in a match.
    double HeadingRadians = 0;
    bool IsMoving = false;

    bool operator==(const PilotTankSnapshot&) const = default;
};

class PilotSimulation {
public:
    /// Runs the steps that are due and answers how many ran: 0 to 2. Refuses more than a day at once.
    int Advance(double seconds);
    /// False, and nothing changes, off the map or too near the barracks.
    bool SetMoveTarget(double x, double z);

    const PilotTankSnapshot& GetTankSnapshot() const { return tank_; }
    double TargetX() const { return targetX_; }
    double TargetZ() const { return targetZ_; }
    double StartingCredits() const;
    std::int64_t ExecutedSteps() const { return executedSteps_; }
    std::int64_t TotalDroppedSteps() const { return droppedSteps_; }
    double DroppedTime() const { return droppedTime_; }

    /// Tries the clock out on a simulation of its own and says in one line what came of it.
    static std::string RunDiagnosticProbe();

private:
    void Step();

    PilotTankSnapshot tank_{180, 180};
    double targetX_ = tank_.X;
    double targetZ_ = tank_.Z;
    /// Time that has not filled a step yet.
    double accumulator_ = 0;
    std::int64_t executedSteps_ = 0;
    std::int64_t droppedSteps_ = 0;
    double droppedTime_ = 0;
};

}  // namespace Ordovan::Rules
